/*
 * Wires the senders together and returns the duty sender by itself beside the pass over
 * everything. Both use the same duty sender, so its pause and batch sizes, kept in memory, hold
 * for direct calls and for full passes.
 */
import { type SharedDeps } from "../../base/contracts";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type Safety } from "../safety/create";
import { createSenderOfAll } from "./all";
import { createDutySender } from "./duty";
import { createTripSender } from "./trip";

export type Upload = ReturnType<typeof createUpload>;

/** Sends to the platform what position sharing has queued. */
export function createUpload(deps: SharedDeps, authority: Authority, safety: Safety, recording: Recording) {
  const duty = createDutySender(deps, authority, safety);
  const sendTrips = createTripSender(deps, recording.grant);
  return { duty, all: createSenderOfAll(deps, authority, safety, duty, sendTrips) };
}
