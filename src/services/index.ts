import { config } from "../config";
import { phone } from "../device/phone";
import { createServices } from "./create";

/** The app's one set of services. */
export const services = createServices(phone, config);

export const { accessToken, apiClient, getDb, scopedApi, secure } = services;
