export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { LoadScreen as default } from "../../screens/driver/load/load";
