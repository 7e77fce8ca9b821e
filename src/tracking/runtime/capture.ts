import { isDue } from "../../async/backoff";
import { type Statements } from "../../device/database";
import { type LocationFix } from "../../device/location";
import { receiptPilot } from "../base/cohort";
import { deadline, isGranted, saveDuty } from "../base/duty-record";
import { heartbeatTime } from "../base/fixes";
import { readStoredEntries, type StoredEntries } from "../base/stored-entries";
import { type Parts } from "./parts";
import { type StopReason } from "./recording/stop-reason";

const UPLOAD_EVERY_MS = 15_000;

interface Batch extends StoredEntries {
  fixes: readonly LocationFix[];
  signals: StopSignals;
  /** The person who is signed in; null if nobody is or that can't be told, which doesn't end a recording. */
  driver: { subject: string | null } | null;
}

/** Whether there has been a stop since the positions came. */
interface StopSignals {
  isGrantStopped: () => boolean;
  isDutyStopped: () => boolean;
}

/** Whether to keep a batch. If not, its recording is stopped, unless the batch is merely to be ignored. */
type Verdict = "keep" | "ignore" | StopReason;

/** Reasons for which a trip that is shared alone keeps its grant, so that its recording can go on later. */
const PAUSES: readonly StopReason[] = ["cohort unknown", "phone restarted", "not permitted"];

interface Findings {
  /** The driver whose queues may be sent. */
  sendFor: string | null;
  /** The driver whose drive is watched. */
  watched: string | null;
  crashIds: string[];
  hasEvents: boolean;
}

const NOTHING: Findings = { sendFor: null, watched: null, crashIds: [], hasEvents: false };

const isOutdated = ({ isGrantStopped, isDutyStopped }: StopSignals) => isGrantStopped() || isDutyStopped();

export type Capture = ReturnType<typeof createCapture>;

/** Takes positions from the phone's location service, and stores what is to be kept of them in the queues. */
export function createCapture({ deps, authority, safety, recording, upload, duties, trips }: Parts) {
  const { clock } = deps;
  let nextUploadAt = 0;

  /** The phone may hand over dozens of batches at once: those that wait for their turn are taken as one. */
  let waiting: { fixes: LocationFix[]; signals: StopSignals; done: Promise<void> } | null = null;

  function capture(locations: readonly LocationFix[]): Promise<void> {
    if (waiting && !isOutdated(waiting.signals)) {
      waiting.fixes.push(...locations);
      return waiting.done;
    }
    const fixes = [...locations];
    const signals: StopSignals = {
      isGrantStopped: authority.grantStopSignal.watch(),
      isDutyStopped: authority.dutyStopSignal.watch(),
    };
    const taken = deps.serialize(() => {
      if (waiting?.fixes === fixes) waiting = null;
      return take(fixes, signals);
    });
    waiting = { fixes, signals, done: taken.then(followUp) };
    return waiting.done;
  }

  async function take(fixes: readonly LocationFix[], signals: StopSignals): Promise<Findings> {
    // Skips positions from before a stop, since the stop must not wait for batches that have piled up.
    if (isOutdated(signals)) return NOTHING;
    const db = await deps.getDb();
    await recording.watchdog.cleanUpEnded(db);
    const driver = await deps.storedDriver();
    const stored = await readStoredEntries(db);
    if (signals.isGrantStopped()) return NOTHING;
    if (!stored) {
      await recording.grant.stopIfMissing(db);
      return NOTHING;
    }
    const batch: Batch = { ...stored, fixes, signals, driver };
    const verdict = await judge(batch);
    if (verdict === "keep") return keep(batch);
    if (verdict !== "ignore") await turnOff(verdict, batch);
    return NOTHING;
  }

  const isCurrent = ({ signals, grant }: Batch) =>
    !isOutdated(signals) && authority.sessionGoesOn(grant.subject);

  async function judge(batch: Batch): Promise<Verdict> {
    const { grant, duty, driver } = batch;
    const { subject, dutyId } = grant;
    const hasEnded = () => batch.sessionEnded === "1" || !authority.sessionGoesOn(subject);
    if (dutyId !== undefined) {
      if (batch.signals.isDutyStopped() || authority.isSigningOut()) return "ignore";
      if (hasEnded() || !(await mayServeDuty(batch))) return "shift not open";
    }

    const isForeign = driver !== null && driver.subject !== subject;
    if (authority.isRevoked(grant) || clock.now() >= grant.expiresAt || isForeign) return "no longer allowed";
    if (!(await authority.hasConsentMarker(grant))) return "no consent";
    if (!(await deps.location.servicesEnabled())) return "location off";

    if (dutyId === undefined) {
      const allowed = duty ? false : await trips.cohort.allowsTrip(grant, batch.cohortEntry);
      if (allowed === null) return "cohort unknown";
      if (!allowed || hasEnded()) return "no longer allowed";
    }
    if (!(await recording.watchdog.wasOpenedSinceRestart(grant))) return "phone restarted";
    if (!(await recording.phone.mayRecord(grant))) return "not permitted";
    return isCurrent(batch) ? "keep" : "ignore";
  }

  async function mayServeDuty({ grant, duty, cohortEntry, notice }: Batch): Promise<boolean> {
    const isOpen = duty?.tracking && isGranted(duty, grant) && clock.now() < deadline(duty);
    if (!isOpen || receiptPilot(cohortEntry) === false) return false;
    return duties.noticeAllows(duty, grant, notice);
  }

  async function keep(batch: Batch): Promise<Findings> {
    const { grant, duty, fixes, driver } = batch;
    if (duty && recording.clockCheck.correctTimes(duty)) await saveDuty(await deps.getDb(), duty);
    recording.clockCheck.follow(grant, duty);
    const since = recording.phone.recordsSince(grant);
    const heartbeatAt = heartbeatTime(fixes, since, clock.now());
    const isWatched = grant.safetyVersion === 1 && duty?.trip === grant.tripId;
    const queue = (tx: Statements) => queueFixes(tx, batch);
    let found: Pick<Findings, "crashIds" | "hasEvents"> = NOTHING;
    try {
      if (isWatched) found = await safety.drive.record(grant, fixes, since, queue);
      else await (await deps.getDb()).exclusive(queue);
    } catch (error) {
      recording.movement.forget();
      throw error;
    }
    if (heartbeatAt !== null && isCurrent(batch)) recording.watchdog.sendHeartbeat(grant, heartbeatAt);
    const { crashIds, hasEvents } = found;
    const watched = isWatched ? grant.subject : null;
    return { sendFor: driver?.subject ?? null, watched, crashIds, hasEvents };
  }

  /** Returns true if it has written positions or changes of a duty. */
  async function queueFixes(tx: Statements, batch: Batch): Promise<boolean> {
    const { grant, duty, fixes, signals } = batch;
    if (!isCurrent(batch)) return false;
    if (grant.dutyId !== undefined)
      return duty !== null && duties.fixes.keep(tx, duty, grant, fixes, signals.isDutyStopped);
    await trips.fixes.keep(tx, grant, fixes, () => isCurrent(batch));
    return false;
  }

  async function followUp({ sendFor, watched, crashIds, hasEvents }: Findings): Promise<void> {
    const now = clock.now();
    const isUploadDue = sendFor !== null && (hasEvents || isDue(nextUploadAt, now, UPLOAD_EVERY_MS));
    if (isUploadDue) nextUploadAt = now + UPLOAD_EVERY_MS;
    // Awaited, since in the background the phone is sure to stay awake only as long as this task runs.
    await Promise.allSettled([
      ...crashIds.map((id) => safety.crashWatch.askAbout(id, watched)),
      watched !== null && safety.crashWatch.follow(watched),
      isUploadDue && upload.all(sendFor),
    ]);
  }

  async function turnOff(why: StopReason, { grant, duty, driver }: Batch): Promise<void> {
    if (grant.dutyId !== undefined && duty) return duties.interrupt(duty, driver, why);
    const pauses = PAUSES.includes(why);
    if (!pauses && why !== "location off") return recording.grant.stop(grant, why);
    if (why === "cohort unknown") {
      recording.grant.stopAtExpiry(grant);
      await recording.watchdog.disarm();
    } else if (driver?.subject) {
      await recording.watchdog.inspect(driver.subject);
    }
    await (pauses ? recording.phone.suspend(why) : recording.grant.stop(grant, why, "interruption"));
  }

  return capture;
}
