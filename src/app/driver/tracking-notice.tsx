export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { TrackingNotice as default } from "../../screens/driver/tracking-notice";
