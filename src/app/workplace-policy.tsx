export { NativePolicySettings as default } from "../screens/employee/terms/policy-gate";
