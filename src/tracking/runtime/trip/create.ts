import { type SharedDeps } from "../../base/contracts";
import { type Authority } from "../authority";
import { type Duties } from "../duty/create";
import { type Recording } from "../recording/create";
import { createCohort } from "./cohort";
import { createTripFixes } from "./fixes";
import { createTripReconciling } from "./reconcile";
import { createTripSharing } from "./share";

export type Trips = ReturnType<typeof createTrips>;

/** Shares the position of drivers who share trip by trip, and knows who they are. */
export function createTrips(deps: SharedDeps, authority: Authority, recording: Recording, duties: Duties) {
  const cohort = createCohort(deps, authority, recording, duties);
  return {
    cohort,
    share: createTripSharing(deps, authority, recording, cohort),
    reconcile: createTripReconciling(deps, authority, recording, cohort),
    fixes: createTripFixes(deps, recording),
  };
}
