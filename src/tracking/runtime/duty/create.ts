/*
 * Builds the parts that track a shift and joins them into one object. Store, timer and beginning
 * are made once and shared, since the parts work on the same state: reconciling schedules the
 * timer that an ending cancels, and an ending makes the beginning forget the duty that reconciling
 * may have taken over. Each part needs those before it, which fixes the order.
 */
import { type SharedDeps } from "../../base/contracts";
import { createDutyStore } from "../../base/duty-store";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type Safety } from "../safety/create";
import { type Upload } from "../upload/create";
import { createDutyBeginning } from "./begin";
import { createDutyEndings } from "./endings";
import { createFinishTrip } from "./finish-trip";
import { createDutyFixes } from "./fixes";
import { createFoundStorage } from "./motion-found";
import { createNoticeAllows } from "./notice-allows";
import { createDutyReconcile } from "./reconcile";
import { createDutyTimer } from "./timer";
import { createTrack } from "./track";

export type Duties = ReturnType<typeof createDuties>;

/** Keeps a driver's shift tracked from its beginning to its end. */
export function createDuties(
  deps: SharedDeps,
  authority: Authority,
  safety: Safety,
  recording: Recording,
  upload: Upload,
) {
  const store = createDutyStore(deps.random, deps.recordTime);
  const timer = createDutyTimer(deps.clock);
  const beginning = createDutyBeginning(deps, store);
  const endings = createDutyEndings(deps, recording, upload, store, timer, beginning);
  const noticeAllows = createNoticeAllows(deps, authority, recording);
  const track = createTrack({ deps, authority, safety, recording, store, timer, endings });
  const reconcile = createDutyReconcile({
    deps,
    authority,
    recording,
    store,
    timer,
    beginning,
    endings,
    noticeAllows,
    track,
  });
  // Comes after `reconcile`, because findings that may not be stored can lead to the duty being
  // reconciled.
  safety.drive.onMotionFound(createFoundStorage(deps, authority, safety, recording, reconcile));
  // The spread hands out `close`, `switchOff` and `interrupt`.
  return {
    begin: beginning.begin,
    finishTrip: createFinishTrip(deps, recording, store, reconcile),
    ...endings,
    reconcile,
    noticeAllows,
    timer,
    fixes: createDutyFixes(deps, recording, store),
  };
}
