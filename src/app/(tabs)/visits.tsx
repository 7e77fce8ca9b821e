export { TodayScreen as default } from "../../screens/employee/visits/visits";
