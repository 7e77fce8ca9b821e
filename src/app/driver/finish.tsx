export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { FinishScreen as default } from "../../screens/driver/finish/finish";
