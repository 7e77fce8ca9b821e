export { MyDayRoute as default } from "../../screens/employee/my-day";
