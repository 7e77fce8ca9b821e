export { NativePolicySettings as default } from "../screens/employee/policy-gate";
