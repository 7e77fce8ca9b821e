export { MyDayRoute } from "./my-day";
export { NativePolicyGate, NativePolicySettings } from "./policy-gate";
export { TodayScreen } from "./visits";
