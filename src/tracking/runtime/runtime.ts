import { type Chain } from "../../async/chain";
import { type SharedDeps } from "../base/contracts";
import { type Authority } from "./authority";
import { type Duties } from "./duty/create";
import { type Recording } from "./recording/create";
import { type Safety } from "./safety/create";
import { type Trips } from "./trip/create";
import { type Upload } from "./upload/create";

/**
 * What several files of the runtime share; it ends with the process. What only one of them needs stays inside
 * that one: timers, running uploads, the times of the last ones.
 */
export interface TrackingState {
  readonly loadedAt: number;
}

export function createTrackingState(loadedAt: number): TrackingState {
  return {
    loadedAt,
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
  safety: Safety;
  recording: Recording;
  upload: Upload;
  duties: Duties;
  trips: Trips;
}
