export { Home as default } from "../screens/shell/redirects";
