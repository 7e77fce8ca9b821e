import { services } from "../services";
import { tracking } from "../tracking";
import { createDriver } from "./create";

/** The app's one delivery day. */
export const driver = createDriver(services, tracking);

export const { driverRuntime, retainDriverRuntime } = driver;
