export { FirstPage as default } from "../screens/shell/first-page";
