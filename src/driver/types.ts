import { type TripEvent } from "@tarvo/domain/delivery/events";
import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { type SyncOp } from "../services/sql/outbox";
import { type QueuedPhoto } from "./photos";
import { type ReadOrders } from "./read-orders";

/** One row of the driver's outbox that could be read. */
export type DriverOp = DriverEventOp | DriverPhotoOp;

interface DriverOpState extends Omit<SyncOp, "kind" | "payload"> {
  /** The time until which the driver can take the step back, and before which it isn't sent; epoch milliseconds. */
  holdUntil: number | null;
}

export interface DriverEventOp extends DriverOpState {
  kind: "event";
  event: TripEvent;
}

export interface DriverPhotoOp extends DriverOpState {
  kind: "photo";
  photo: QueuedPhoto;
}

/** The server's answer for one date, with the steps it has settled since. */
export interface DriverDay {
  /** When the answer arrived; epoch milliseconds. */
  savedAt: number;
  data: DriverTrips;
  /** Whether the day was loaded from the server since the app started, not read from the cache. */
  fresh: boolean;
}

/** By date, YYYY-MM-DD. */
export type DriverDays = Readonly<Record<string, DriverDay>>;

/** What the driver's screens show. Every change makes a new record; what did not change stays the same object. */
export interface DriverSnapshot {
  /** Whether the phone's database has been opened, or has failed to open. */
  readonly ready: boolean;
  readonly storageOk: boolean;
  /** Whether saved work was damaged and the driver has not read of that yet. */
  readonly damaged: boolean;
  readonly readOrders: ReadOrders;
  /** The Riyadh business day in the middle of the three that are kept. */
  readonly today: string;
  readonly days: DriverDays;
  readonly refreshing: boolean;
  /** Why today's trips could not be loaded last time. */
  readonly loadError: "offline" | "waking" | "error" | null;
  readonly forbidden: boolean;
  readonly online: boolean;
  /** Steps or photos are on their way. */
  readonly syncing: boolean;
  readonly syncFailed: boolean;
  /** Events first, then photos, each by the time they were queued. */
  readonly pending: readonly DriverOp[];
  readonly rejected: readonly DriverOp[];
  /** This driver's rows that can't be read any more, so they are in neither list. Above 0, not everything is sent. */
  readonly unreadable: number;
  /** Rows of other drivers on this phone. */
  readonly others: number;
  readonly lastSyncAt: string | null;
  /** The time that countdowns of held steps go by; epoch milliseconds. */
  readonly clock: number;
  readonly clockWrong: boolean;
}
