/*
 * Decides what becomes of each record a driver's phone sends about a shift, stores the good ones
 * and answers with a receipt. takeDutyBatch finds or opens the duty, then settles the transitions
 * before the positions, because a position is judged by the tracking state and the shift's end
 * that the transitions set. Each stored record changes the duty that the next one is judged
 * against. Stored and retired records are remembered in the duty, so sending them again gives the
 * same answer, while held ones are judged afresh.
 */
import {
  type DriverDutyAck,
  type DriverDutyBatch,
  type DutyDispositionReason,
  type DutyPosition,
  type DutyTransition,
} from "@tarvo/domain/delivery/duty";
import {
  dutyLimit,
  dutySampleDue,
  dutyTrackingAt,
  dutyTripEnd,
  type DutyTripSpan,
} from "@tarvo/domain/delivery/duty-timeline";
import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";
import { type PlatformData, type StoredDuty } from "./platform-data";
import { type LiveTrip } from "./trip-record";

/** What becomes of one record: stored, settled without being stored, or to be sent again. */
type Verdict = { kind: "recorded" } | { kind: "retired" | "held"; reason: DutyDispositionReason };

const recorded: Verdict = { kind: "recorded" };
const retired = (reason: DutyDispositionReason): Verdict => ({ kind: "retired", reason });
const held = (reason: DutyDispositionReason): Verdict => ({ kind: "held", reason });

/** Stores a batch and writes its receipt. Records sent before keep their first verdict. */
export function takeDutyBatch(
  data: PlatformData,
  driver: string,
  batch: DriverDutyBatch,
  now: number,
): DriverDutyAck {
  const duty = dutyOf(data, driver, batch);
  const trips = data.tripsOf(driver);
  const verdicts = new Map<string, Verdict>();
  const stored = { transitions: 0, positions: 0 };

  // Gives a client id its verdict and applies it. The checks run from the general to the
  // particular, so judge and keep are called only for a duty that exists and belongs to this
  // driver.
  const settle = (
    clientId: string,
    judge: (duty: StoredDuty) => Verdict,
    keep: (duty: StoredDuty) => void,
  ) => {
    // An id that occurs twice in one batch counts once; the earliest of its kind decides.
    if (verdicts.has(clientId)) return;
    if (!duty) return verdicts.set(clientId, held("duty_pending"));
    if (duty.driver !== driver) return verdicts.set(clientId, retired("not_driver"));
    const earlier = earlierVerdict(duty, clientId);
    const verdict = earlier ?? judge(duty);
    verdicts.set(clientId, verdict);
    // A repeated record gets its old verdict but is not stored or counted again. A held one leaves
    // no trace in the duty, so it can still be recorded later.
    if (earlier) return;
    if (verdict.kind === "recorded") keep(duty);
    if (verdict.kind === "retired") duty.retired.set(clientId, verdict.reason);
  };

  // Sorts a copy, so the caller's batch keeps its order. Going by time lets each record see the
  // earlier ones of the batch as already stored.
  for (const transition of [...batch.transitions].sort(byTime)) {
    const judge = (known: StoredDuty) => judgeTransition(known, trips, transition, now);
    settle(transition.clientId, judge, ({ transitions }) => {
      transitions.push(transition);
      transitions.sort(byTime);
      stored.transitions += 1;
    });
  }
  for (const position of [...batch.positions].sort(byTime)) {
    const judge = (known: StoredDuty) => judgePosition(known, trips, position, now);
    settle(position.clientId, judge, ({ positions }) => {
      positions.push(position);
      // A late batch may bring samples older than the stored ones. judgePosition takes the last
      // entry as the newest, so the order has to be restored after each push.
      positions.sort(byTime);
      stored.positions += 1;
    });
  }
  return receipt(verdicts, stored, trips);
}

/** The stored duty of a batch; null while nobody has said that this duty started. */
function dutyOf(data: PlatformData, driver: string, batch: DriverDutyBatch): StoredDuty | null {
  const known = data.duties.get(batch.dutyId);
  if (known) return known;
  // Without a start the duty stays unknown and every record is held as duty_pending, to be sent
  // again once the start has come.
  if (!batch.transitions.some(({ kind }) => kind === "start")) return null;
  const { startedAt } = batch;
  const duty: StoredDuty = { driver, startedAt, transitions: [], positions: [], retired: new Map() };
  data.duties.set(batch.dutyId, duty);
  return duty;
}

/**
 * Looks among the retired ids first, then the stored records. Null means the id is new or was only
 * held before.
 */
function earlierVerdict(duty: StoredDuty, clientId: string): Verdict | null {
  const reason = duty.retired.get(clientId);
  if (reason) return retired(reason);
  const isStored = [...duty.transitions, ...duty.positions].some((record) => record.clientId === clientId);
  return isStored ? recorded : null;
}

function judgeTransition(
  duty: StoredDuty,
  trips: readonly LiveTrip[],
  transition: DutyTransition,
  now: number,
): Verdict {
  const { kind, tripId } = transition;
  const time = timeOf(transition);
  // A phone's clock may run ahead by up to CLOCK_SKEW_MS before its record counts as future.
  if (time > now + CLOCK_SKEW_MS) return retired("future");
  const happensOnce = kind === "start" || kind === "end";
  if (happensOnce && duty.transitions.some((earlier) => earlier.kind === kind)) {
    return retired("invalid_transition");
  }
  const end = duty.transitions.find((earlier) => earlier.kind === "end");
  // Both ends belong to the shift: a record at exactly startedAt or at the end's own time passes.
  if (time < Date.parse(duty.startedAt) || (end && time > timeOf(end))) return retired("outside_shift");
  return happensOnce || tripId === null ? recorded : judgeTrip(trips, tripId);
}

function judgePosition(
  duty: StoredDuty,
  trips: readonly LiveTrip[],
  position: DutyPosition,
  now: number,
): Verdict {
  const time = timeOf(position);
  if (time > now + CLOCK_SKEW_MS) return retired("future");
  const start = Date.parse(duty.startedAt);
  if (time < start || time > dutyLimit(start, spansOf(trips), duty.transitions))
    return retired("outside_shift");
  // Tracking is looked up for the moment of the sample, not for now, so a sample that arrives late
  // is judged by the state at its own time.
  if (dutyTrackingAt(start, duty.transitions, time).tracking === "off") return retired("tracking_off");
  if (position.tripId !== null) {
    const verdict = judgeTrip(trips, position.tripId, time);
    if (verdict.kind !== "recorded") return verdict;
  }
  // Compares only with samples at or before this one. With 07:01:00 stored, one at 07:01:05 is
  // retired for cadence, and a second one at 07:01:00 would be a duplicate.
  const earlier = duty.positions.filter((sample) => timeOf(sample) <= time);
  const newest = earlier.at(-1);
  if (newest && timeOf(newest) === time) return retired("duplicate");
  return dutySampleDue(earlier, position) ? recorded : retired("cadence");
}

/** A departure may still be on its way, so what belongs to a planned trip waits for it. */
function judgeTrip(trips: readonly LiveTrip[], tripId: string, time?: number): Verdict {
  const trip = trips.find(({ id }) => id === tripId);
  if (trip?.status === "planned") return held("trip_mismatch");
  // A trip that is unknown or has no startedAt yields no span and ends as trip_mismatch.
  // Transitions pass no time, so for them it is enough that the trip has started; a position must
  // also lie within the span.
  const span = trip && spansOf([trip])[0];
  const ran = span && (time === undefined || (span.start <= time && time <= dutyTripEnd(span)));
  return ran ? recorded : retired("trip_mismatch");
}

function spansOf(trips: readonly LiveTrip[]): DutyTripSpan[] {
  return trips
    .flatMap(({ startedAt, completedAt }) =>
      startedAt
        ? [{ start: Date.parse(startedAt), finish: completedAt ? Date.parse(completedAt) : null }]
        : [],
    )
    .sort((one, other) => one.start - other.start);
}

/**
 * Sorts the verdicts into the receipt's lists. A map keeps the order of insertion, so each list
 * has transitions before positions, both by time.
 */
function receipt(
  verdicts: ReadonlyMap<string, Verdict>,
  stored: { transitions: number; positions: number },
  trips: readonly LiveTrip[],
): DriverDutyAck {
  const idsOf = (kind: Verdict["kind"]) =>
    [...verdicts].filter(([, verdict]) => verdict.kind === kind).map(([clientId]) => clientId);
  const reasonsOf = (asked: Verdict["kind"]) =>
    [...verdicts].flatMap(([clientId, verdict]) =>
      verdict.kind === asked && verdict.kind !== "recorded" ? [{ clientId, reason: verdict.reason }] : [],
    );
  const discarded = reasonsOf("retired");
  const dropped: DriverDutyAck["dropped"] = {};
  // Counts the discarded by reason: two tracking_off and one cadence give { tracking_off: 2,
  // cadence: 1 }.
  for (const { reason } of discarded) dropped[reason] = (dropped[reason] ?? 0) + 1;
  // accepted joins what was stored with what was retired, since neither needs sending again.
  // stored counts only this batch's new records, so it can be lower than the length of recorded.
  return {
    accepted: [...idsOf("recorded"), ...idsOf("retired")],
    recorded: idsOf("recorded"),
    retired: idsOf("retired"),
    held: idsOf("held"),
    stored,
    discarded,
    deferred: reasonsOf("held"),
    dropped,
    serverTripId: trips.find(({ status }) => status === "in_progress")?.id ?? null,
  };
}

const timeOf = ({ recordedAt }: { recordedAt: string }) => Date.parse(recordedAt);
const byTime = (one: { recordedAt: string }, other: { recordedAt: string }) => timeOf(one) - timeOf(other);
