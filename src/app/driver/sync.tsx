export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { SyncScreen as default } from "../../screens/driver/sync/sync";
