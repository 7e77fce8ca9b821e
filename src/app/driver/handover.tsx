export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { HandoverScreen as default } from "../../screens/driver/handover/handover";
