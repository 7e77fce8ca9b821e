export { MyDayRoute as default } from "../../screens/employee/tasks/my-day";
