export { ReturnToFieldEntry as default } from "../../screens/shell/redirects";
