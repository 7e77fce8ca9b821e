import { services } from "../services";
import { tracking } from "../tracking";
import { createDriver } from "./create";

/** The app's one delivery day. */
export const { driverRuntime, retainDriverRuntime, forgetDriverTrips } = createDriver(services, tracking);
