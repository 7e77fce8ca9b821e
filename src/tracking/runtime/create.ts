import { createChain } from "../../async/chain";
import { type TrackingDeps } from "../base/contracts";
import { type TrackingOperations } from "../base/operations";
import { createAuthority } from "./authority";
import { createCapture } from "./capture";
import { createDuties } from "./duty/create";
import { listenToPhone } from "./location-task";
import { createRecording } from "./recording/create";
import { createRequests } from "./requests/create";
import { createSafety } from "./safety/create";
import { createTrips } from "./trip/create";
import { createUpload } from "./upload/create";

/**
 * One process of position sharing. To be made while the app loads, since from then on it takes the phone's positions.
 * Tests make a second one over the same phone to restart the app.
 */
export function createTrackingRuntime(outside: TrackingDeps): TrackingOperations {
  const deps = { ...outside, serialize: createChain() };
  const authority = createAuthority(deps);
  const safety = createSafety(deps, authority);
  const recording = createRecording(deps, authority, safety);
  const upload = createUpload(deps, authority, safety, recording);
  const duties = createDuties(deps, authority, safety, recording, upload);
  const trips = createTrips(deps, authority, recording, duties);
  const parts = { deps, authority, safety, recording, upload, duties, trips };
  listenToPhone(parts, createCapture(parts));
  return createRequests(parts);
}
