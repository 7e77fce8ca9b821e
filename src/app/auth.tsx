export { AuthRedirect as default } from "../screens/shell/redirects";
