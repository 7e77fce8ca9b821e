export { DriverErrorBoundary as ErrorBoundary } from "../../screens/driver/error-boundary";
export { TripScreen as default } from "../../screens/driver/trip/trip";
