import { type Statements } from "../../device/database";
import { blockAutomaticStartsThrough } from "../base/automatic-start";
import { deadline, type DutyRecord } from "../base/duty-record";
import { type CloseCause } from "../base/duty-trace";
import { readGrant } from "../base/grant";
import { type DutyTimerOps } from "./duty-timer";
import { type Runtime } from "./runtime";

export interface DutyCloseOps {
  /** `within` joins the closing transaction. */
  closeDuty(
    duty: DutyRecord,
    cause?: CloseCause,
    at?: number,
    within?: (tx: Statements) => Promise<void>,
  ): Promise<void>;
  /** Notes that the duty is no longer tracked and, unless told to leave it, stops what records for it. */
  switchDutyOff(duty: DutyRecord, stop: "end" | "interruption" | "leave"): Promise<void>;
}

type Needs = Pick<DutyTimerOps, "cancelDutyTimer">;

/** Ends a duty, or only its tracking. */
export function dutyCloseOps(rt: Runtime, ops: Needs): DutyCloseOps {
  const { deps, state } = rt;

  function stopCollection(): void {
    ops.cancelDutyTimer();
    state.retryingDutyId = null;
    rt.recording.sensors.stop();
  }

  const closeDuty: DutyCloseOps["closeDuty"] = async (
    duty,
    cause = "cutoff",
    at = deps.clock.now(),
    within,
  ) => {
    const { id, subject } = duty;
    if (!within) stopCollection();
    try {
      const db = await deps.getDb();
      await db.exclusive(async (tx) => {
        await within?.(tx);
        const end = Math.min(at, deadline(duty));
        await blockAutomaticStartsThrough(tx, subject, cause === "cutoff" ? end : at);
        await rt.duty.endDuty(tx, duty, end, cause);
        const grant = await readGrant(tx);
        const isOurs = grant?.subject === subject && grant.dutyId === id;
        const consentId = (isOurs && grant.consentId) || null;
        await rt.recording.watchdog.rememberEnded(tx, { subject, dutyId: id, consentId });
      });
    } finally {
      if (within) stopCollection();
      state.restoredDutyId = null;
      const stopped = rt.recording.grant.stop({ subject });
      // What was stored with the end is stored, also when the phone can't stop recording at once.
      await (within ? stopped.catch(() => undefined) : stopped);
    }
    if (cause === "cutoff") rt.upload.all(subject).catch(() => undefined);
  };

  return {
    closeDuty,
    switchDutyOff: async (duty, stop) => {
      rt.recording.sensors.stop();
      const db = await deps.getDb();
      await db.exclusive((tx) => rt.duty.markTracking(tx, duty, false, deps.clock.now()));
      if (stop !== "leave") await rt.recording.grant.stop({ subject: duty.subject }, stop);
    },
  };
}
