export { NotBuiltYet as default } from "../../screens/shell/not-built-yet";
