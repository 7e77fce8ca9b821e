export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { TodayScreen as default } from "../../screens/driver/today/today";
