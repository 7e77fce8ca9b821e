import { type Chain } from "../../async/chain";
import { type SharedDeps } from "../base/contracts";
import { type DutyStore } from "../base/duty-store";
import { type TrackingOperations } from "../base/operations";
import { type Authority } from "./authority";
import { type Recording } from "./recording/create";
import { type Safety } from "./safety/create";
import { type Upload } from "./upload/create";

/**
 * What several files of the runtime share; it ends with the process. What only one of them needs stays inside
 * that one: timers, running uploads, the times of the last ones.
 */
export interface TrackingState {
  readonly loadedAt: number;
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
  recording: Recording;
  upload: Upload;
}

/** The few operations that parts of the runtime call although they are made after them. */
export type LaterOps = Pick<TrackingOperations, "reconcileTrackingState">;
