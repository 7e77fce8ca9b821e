export { SignInScreen as default } from "../screens/shell/sign-in";
