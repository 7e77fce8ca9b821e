import { type createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { type createDutyMovement } from "@tarvo/domain/delivery/duty-movement";
import { type Chain } from "../../async/chain";
import { type SharedDeps } from "../base/contracts";
import { type DutyStore } from "../base/duty-store";
import { type EndedWatchdogs } from "../base/ended-watchdog";
import { type GrantFilter } from "../base/grant";
import { type TrackingOperations } from "../base/operations";
import { type Authority } from "./authority";
import { type Safety } from "./safety/create";

/** How the truck of the current duty grant moves. */
export interface MovementState {
  consentId: string;
  evidence: ReturnType<typeof createDutyMovement>;
  parked: boolean;
  nativeParked: boolean;
}

/**
 * What several files of the runtime share; it ends with the process. What only one of them needs stays inside
 * that one: timers, running uploads, the times of the last ones.
 */
export interface TrackingState {
  readonly loadedAt: number;
  /** The start of trip tracking that is under way; a start compares it with its own to see if it still counts. */
  pendingStart: Required<GrantFilter> | null;
  /** Older fixes come from an earlier start and are ignored. */
  lastNativeStart: number;
  /** Before this, capture sends the watchdog no sign of life. */
  nextHeartbeatAt: number;
  /** The watchdog could not be armed and waits for `retryAt`. */
  armFailure: { subject: string; dutyId: string | undefined; retryAt: number } | null;
  movementState: MovementState | null;
  /** The driver whose duty the timer watches. */
  dutyTimerSubject: string | null;
  /** The duty that this process is trying to get tracked again. */
  retryingDutyId: string | null;
  /** The duty whose start or restoration this process has noted. */
  restoredDutyId: string | null;
}

export function createTrackingState(loadedAt: number): TrackingState {
  return {
    loadedAt,
    pendingStart: null,
    lastNativeStart: 0,
    nextHeartbeatAt: 0,
    armFailure: null,
    movementState: null,
    dutyTimerSubject: null,
    retryingDutyId: null,
    restoredDutyId: null,
  };
}

/** What all parts of one process of tracking share. */
export interface Runtime {
  deps: SharedDeps;
  authority: Authority;
  state: TrackingState;
  /**
   * Changes of grant and duty run here, one after another. A step never waits for another step of the chain,
   * nor for what may wait for one: uploads, the crash watch, the sensor report.
   */
  serialize: Chain;
  duty: DutyStore;
  safety: Safety;
  endedWatchdogs: EndedWatchdogs;
  /** What the truck did since the last duty position. */
  intervalMotion: ReturnType<typeof createDutyMotionAccumulator>;
}

/** "orphan": the phone records without a stored grant. */
export type StopMode = "end" | "interruption" | "orphan";

/** The few operations that parts of the runtime call although they are made after them. */
export interface LaterOps extends Pick<TrackingOperations, "flushTripPositions" | "reconcileTrackingState"> {
  /** Stops recording and takes back the consent marker and the watchdog. */
  stopNative(subject?: string, mode?: StopMode): Promise<void>;
}
