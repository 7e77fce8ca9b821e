import { type NotificationsPort } from "./notifications";
import { simulated } from "./simulated/browser";

export const notifications: NotificationsPort = simulated.notifications;
