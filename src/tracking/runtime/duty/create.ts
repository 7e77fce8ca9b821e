import { type SharedDeps } from "../../base/contracts";
import { createDutyStore } from "../../base/duty-store";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type Safety } from "../safety/create";
import { type Upload } from "../upload/create";
import { createDutyBeginning } from "./begin";
import { createDutyClosing } from "./close";
import { createTripFinishing } from "./finish-trip";
import { createDutyFixes } from "./fixes";
import { createFoundStorage } from "./found";
import { createNoticeCheck } from "./notice";
import { createDutyReconciling } from "./reconcile";
import { createDutyTimer } from "./timer";
import { createDutyTracking } from "./track";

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
  const closing = createDutyClosing(deps, recording, upload, store, timer, beginning);
  const noticeAllows = createNoticeCheck(deps, authority, recording);
  const track = createDutyTracking({ deps, authority, safety, recording, store, timer, closing });
  const reconcile = createDutyReconciling({
    deps,
    authority,
    recording,
    store,
    timer,
    beginning,
    closing,
    noticeAllows,
    track,
  });
  safety.drive.onMotionFound(createFoundStorage(deps, authority, safety, recording, reconcile));
  return {
    begin: beginning.begin,
    finishTrip: createTripFinishing(deps, recording, store, reconcile),
    close: closing.close,
    switchOff: closing.switchOff,
    interrupt: closing.interrupt,
    reconcile,
    noticeAllows,
    timer,
    keepFixes: createDutyFixes(deps, recording, store),
  };
}
