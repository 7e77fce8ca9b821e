import { type TripEvent } from "@tarvo/domain/delivery/events";
import { riyadhMidnight } from "@tarvo/domain/foundation/riyadh-time";
import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { driverDays, shiftDate } from "../i18n/saudi-time";
import { type DriverApi } from "../services/platform/driver-api";
import { DriverApiError, type EventAnswer } from "../services/platform/outcomes";
import { clearOwnTrips, readTripsSince, writeTrips } from "../services/platform/trips-cache";
import { type TrackingOperations } from "../tracking";
import { hasBegunTrip, lastStart, pendingEvents, settleDays } from "./days";
import { type DriverStorage } from "./queue";
import { type ServerClock } from "./server-clock";
import { type SnapshotStore } from "./snapshot";
import { type TripsClearing } from "./trips-clearing";
import { type DriverDay, type DriverDays, type DriverSnapshot } from "./types";

/** How many retries are timed in a row while the server's database is starting. */
const WAKING_RETRIES = 8;
const WAKING_RETRY_MS = 5_000;

/** What the delivery day asks of position sharing. */
export type DriverTracking = Pick<
  TrackingOperations,
  | "revokeUnavailableServerTrip"
  | "endDriverDutySession"
  | "allowDriverDutySession"
  | "stopTripTracking"
  | "flushDutyNoticeChoices"
  | "startDriverDuty"
  | "finishDriverDutyTrip"
  | "recordedTrip"
>;

/** "stopped": the answer came too late to matter. */
type LoadOutcome = "ok" | "forbidden" | "waking" | "error" | "offline" | "stopped";

interface LoadResult {
  outcome: LoadOutcome;
  retryAfterMs: number | null;
}

export interface DayFetchingOptions {
  subject: string;
  api: Pick<DriverApi, "trips">;
  tracking: DriverTracking;
  snapshot: SnapshotStore;
  clock: Clock;
  serverClock: Pick<ServerClock, "now" | "judge" | "setEarliest">;
  storage: DriverStorage;
  storedTrips: Pick<TripsClearing, "finish">;
  /** Whether the runtime has stopped or the driver has signed out, so that answers change nothing any more. */
  isOver: () => boolean;
  /** Called when the server's database may have started, to load the days again. */
  retry: () => void;
}

type SavedTrips = Awaited<ReturnType<typeof readTripsSince>>;

export type DayFetching = ReturnType<typeof createDayFetching>;

/** Keeps the trips of yesterday, today and tomorrow, here and in the trips cache. */
export function createDayFetching(options: DayFetchingOptions) {
  const { subject, api, tracking, snapshot, clock, serverClock, storage, storedTrips, isOver, retry } =
    options;
  /** Days that a sent step has changed, so the server's own view of them is due. */
  const changedDays = new Set<string>();
  const uncached = new Set<string>();
  let loadedAt: number | null = null;
  let wakingRetries = 0;
  /** Whether the driver may still be kept from shifts by a refusal, perhaps one that an earlier runtime has met. */
  let mayBeLockedOut = true;
  let cancelRetry = () => {};

  /**
   * Moves the window of three days to the server's today, drops the days outside and adds what the phone has saved of
   * the new ones.
   */
  function moveWindow(saved: DriverDays = {}): string {
    const [first, today, last] = driverDays(serverClock.now());
    const isInside = (date: string) => date >= first && date <= last;
    const { days } = snapshot.get();
    const inside = Object.entries({ ...saved, ...days }).filter(([date]) => isInside(date));
    const isSame = inside.length === Object.keys(days).length && inside.every(([date]) => date in days);
    snapshot.set({ today, days: isSame ? days : Object.fromEntries(inside) });
    for (const date of changedDays) if (!isInside(date)) changedDays.delete(date);
    return today;
  }

  /** The saved trips; none while those of a driver who has signed out are still to be deleted. */
  async function readSaved(): Promise<SavedTrips> {
    const mayRead = await storedTrips.finish().then(
      () => true,
      () => false,
    );
    const [first] = driverDays(serverClock.now());
    return mayRead ? readTripsSince(storage.sql, subject, first, clock.now()) : [];
  }

  function showSaved(saved: SavedTrips): void {
    if (isOver()) return;
    const now = serverClock.now();
    const [, , last] = driverDays(now);
    const steps = pendingEvents(snapshot.get().pending);
    const days = saved.map(([date, entry]): [string, DriverDay] => [date, { ...entry, fresh: false }]);
    // A trip from beyond tomorrow that has begun proves the phone's clock wrong, as after a flat battery.
    const begun = days.findLast(([date, day]) => date > last && hasBegunTrip(day, steps));
    const proofs = days.map(([date, day]) => lastStart(date, day, steps));
    if (begun) proofs.push(riyadhMidnight(begun[0]).getTime());
    const earliest = Math.max(...proofs);
    if (earliest > now) serverClock.setEarliest(earliest);
    moveWindow(Object.fromEntries(days));
  }

  /** Moves the window after midnight or a change of the phone's clock, and reads what is saved of the new days. */
  async function followClock(): Promise<void> {
    serverClock.judge();
    const { today } = snapshot.get();
    if (moveWindow() !== today) showSaved(await readSaved());
  }

  function keepDay(date: string, day: DriverDay): Promise<void> {
    snapshot.set({ days: { ...snapshot.get().days, [date]: day } });
    uncached.add(date);
    return cacheDays();
  }

  /** Stores what isn't in the trips cache yet. Never fails, since a full disk must not stop the driver's work. */
  async function cacheDays(): Promise<void> {
    try {
      await storedTrips.finish();
      for (const date of [...uncached]) {
        const day = snapshot.get().days[date];
        if (day) await writeTrips(storage.kv, subject, date, day.data, day.savedAt);
        if (snapshot.get().days[date] === day) uncached.delete(date);
      }
    } catch (error) {
      // A failure is ignored, since the next step or answer tries again.
      ignore(error);
    }
  }

  async function loadDay(date: string): Promise<LoadResult> {
    try {
      const data = await api.trips(date);
      if (isOver()) return STOPPED;
      tracking.revokeUnavailableServerTrip(subject, data).catch(ignore);
      changedDays.delete(date);
      await keepDay(date, { savedAt: clock.now(), data, fresh: true });
      return { outcome: "ok", retryAfterMs: null };
    } catch (error) {
      ignore(error);
      return isOver() ? STOPPED : failedLoad(error);
    }
  }

  async function loadToday(): Promise<LoadResult> {
    const today = moveWindow();
    const result = await loadDay(today);
    // Loads once more if the day isn't today any more: midnight has passed, or the answer has told the server's time
    // for the first time.
    const isOutdated = result.outcome !== "stopped" && driverDays(serverClock.now())[1] !== today;
    return isOutdated ? loadDay(moveWindow()) : result;
  }

  async function loadOthers(which: "neighbours" | "changed"): Promise<void> {
    const { today } = snapshot.get();
    const dates = which === "neighbours" ? [shiftDate(today, -1), shiftDate(today, 1)] : [...changedDays];
    for (const date of dates) {
      if (date !== today && (await loadDay(date)).outcome !== "ok") return;
    }
  }

  async function lockOut(): Promise<void> {
    mayBeLockedOut = true;
    // Not awaited: a location service that hangs would keep all steps on the phone.
    void endTracking();
    await clearOwnTrips(storage.sql, subject).catch(ignore);
    snapshot.set({ days: {} });
  }

  /** Lets a driver begin shifts again whose account the office has put right. */
  function letIn(): void {
    if (mayBeLockedOut) tracking.allowDriverDutySession(subject).catch(ignore);
    mayBeLockedOut = false;
  }

  async function endTracking(): Promise<void> {
    await tracking.endDriverDutySession(subject).catch(ignore);
    await tracking.stopTripTracking(subject).catch(ignore);
  }

  function retryWhileWaking({ outcome, retryAfterMs }: LoadResult): void {
    cancelRetry();
    if (outcome !== "waking") wakingRetries = 0;
    else if (wakingRetries < WAKING_RETRIES) {
      wakingRetries += 1;
      cancelRetry = clock.after(retryAfterMs ?? WAKING_RETRY_MS, retry);
    }
  }

  return {
    /** Loads today, and then the other days if that has worked. */
    async load(others: "neighbours" | "changed"): Promise<LoadOutcome> {
      const result = await loadToday();
      const { outcome } = result;
      if (outcome === "stopped") return outcome;
      if (outcome === "ok") {
        letIn();
        await loadOthers(others);
        loadedAt = clock.now();
      }
      if (outcome === "forbidden") await lockOut();
      snapshot.set({
        forbidden: outcome === "forbidden",
        loadError: LOAD_ERRORS.find((error) => error === outcome) ?? null,
      });
      if (!isOver()) retryWhileWaking(result);
      return outcome;
    },

    /** Calls off the next retry. */
    stop: () => cancelRetry(),

    /** Takes the server's answer to a step into the day that it belongs to. */
    async settle(event: TripEvent, answer: EventAnswer): Promise<void> {
      const settled = isOver() ? null : settleDays(snapshot.get().days, event, answer);
      if (!settled) return;
      changedDays.add(settled.date);
      await keepDay(settled.date, settled.day);
    },

    readSaved,
    showSaved,
    followClock,
    cacheDays,
    hasChangedDays: () => changedDays.size > 0,
    /** Has the next load include a day that the server is about to change. */
    expectChange: (date: string) => void changedDays.add(date),

    /** Whether the last good load lies further back than this, or ahead since the clock was set back. */
    isOlderThan(ms: number): boolean {
      const age = loadedAt === null ? Infinity : clock.now() - loadedAt;
      return age > ms || age < 0;
    },
  };
}

const STOPPED: LoadResult = { outcome: "stopped", retryAfterMs: null };
const LOAD_ERRORS = ["offline", "waking", "error"] as const satisfies DriverSnapshot["loadError"][];

function failedLoad(error: unknown): LoadResult {
  if (!(error instanceof DriverApiError)) return { outcome: "error", retryAfterMs: null };
  const { outcome, status, forbidden } = error;
  if (outcome.kind !== "retry") return { outcome: "error", retryAfterMs: null };
  const { retryAfterMs, waking } = outcome;
  if (forbidden) return { outcome: "forbidden", retryAfterMs };
  if (waking) return { outcome: "waking", retryAfterMs };
  return { outcome: status === null ? "offline" : "error", retryAfterMs };
}
