import { type TripEvent, type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { fallBackTo, ignore } from "../async/ignore";
import { createSingleFlight } from "../async/single-flight";
import { type Services } from "../services/create";
import { createDriverApi } from "../services/platform/driver-api";
import { type EventAnswer } from "../services/platform/outcomes";
import { clearOtherTrips } from "../services/platform/trips-cache";
import { boundTokenSource, identity } from "../services/sign-in/identity";
import { DAMAGE_KEY } from "../services/sql/damaged-file";
import { pendingEvents } from "./days";
import { createDayFetching, type DriverTracking } from "./fetch-days";
import { followShift } from "./follow-shift";
import { createOperations } from "./operations";
import { type PhotoFiles } from "./photo-files";
import { type PhotoRests } from "./photo-rests";
import { createDriverQueue, type DriverQueue, driverStorage, type OutboxViews } from "./queue";
import { loadReadOrders, saveReadOrders, withReadOrder } from "./read-orders";
import { createSchedule } from "./schedule";
import { createSending, type DriverTurns } from "./sending";
import { createServerClock } from "./server-clock";
import { createSnapshotStore, keepSame } from "./snapshot";
import { dateDeparture, type RecordTime } from "./steps";
import { sweepPhotos, tidyDrafts } from "./tidy-up";
import { type TripsClearing } from "./trips-clearing";

export interface DriverRuntimeDeps extends Pick<
  Services,
  "phone" | "config" | "getDb" | "accessToken" | "secure" | "setServerOffset"
> {
  tracking: DriverTracking;
  photoFiles: PhotoFiles;
  /** Shared by all runtimes, so that leaving the pages and returning to them ends no rest. */
  photoRests: PhotoRests;
  recordTime: RecordTime;
  storedTrips: TripsClearing;
}

/** "signed out": the trips are forgotten, and the same driver may come back. "stopped" is for good. */
type Life = "running" | "signed out" | "stopped";

export type DriverRuntime = ReturnType<typeof createDriverRuntime>;

/** One driver's delivery day. It works without a network: steps are stored first and sent as soon as possible. */
export function createDriverRuntime(subject: string, deps: DriverRuntimeDeps, turns: DriverTurns) {
  const { phone, config, tracking, photoFiles: files, photoRests, storedTrips } = deps;
  const { clock, network, random } = phone;
  const snapshot = createSnapshotStore(clock.now());
  const serverClock = createServerClock(clock, (clockWrong) => snapshot.set({ clockWrong }));
  const api = createDriverApi({
    baseUrl: config.apiBaseUrl,
    getToken: boundTokenSource(subject, deps.accessToken),
    clock,
    fetchImpl: phone.fetch,
    onServerOffset: (ms) => {
      serverClock.setOffset(ms);
      deps.setServerOffset(ms);
    },
  });
  const storage = driverStorage(deps.getDb);

  let life: Life = "running";
  let swept = false;

  const { inOrder } = turns;
  const isStopped = () => life === "stopped";
  const isOver = () => life === "signed out" || isStopped();
  const isOnline = () => network.isOnline().catch(fallBackTo(true));
  const days = createDayFetching({
    subject,
    api,
    tracking,
    snapshot,
    clock,
    serverClock,
    storage,
    storedTrips,
    isOver,
    retry: () => void schedule.refresh().catch(ignore),
  });
  const queue: DriverQueue = createDriverQueue({
    ...storage,
    subject,
    api,
    apiBaseUrl: config.apiBaseUrl,
    photoRests,
    files: { ...files, upload: (...file) => sending.upload(() => files.upload(...file)) },
    currentIdentity,
    isOnline,
    newId: random.uuid,
    now: clock.now,
    onEventSent: async (event, answer) => {
      await settle(event, answer);
      // The stored days lack the answer, so the step stays in the outbox, from which the next runtime shows it.
      if (isStopped() && Object.keys(snapshot.get().days).length > 0) return "unseen";
    },
  });
  const sending = createSending({ turns, snapshot, queue, updateSnapshot, loadDueTrips, isOver });
  const schedule = createSchedule({
    phone,
    inOrder,
    snapshot,
    serverClock,
    days,
    send,
    sendAndLoad,
    refreshDay,
    recordedTrip: () => tracking.recordedTrip(subject),
    releaseHolds,
  });
  const operations = createOperations({
    subject,
    clock,
    recordTime: deps.recordTime,
    serverClock,
    storage,
    queue,
    snapshot,
    days,
    schedule,
    tracking,
    reloadOutbox,
  });

  /** Opens the database and shows what is stored. Returns whether that has worked, now or before. */
  const open = createSingleFlight<void, boolean>(async () => {
    if (snapshot.isOpen()) return true;
    try {
      // Opened first, since the network may change while that takes long.
      await deps.getDb();
      // Read and shown in this order: without the waiting steps the trips would show work as undone.
      const [views, saved, online, readOrders] = await Promise.all([
        queue.views(),
        days.readSaved(),
        isOnline(),
        loadReadOrders(storage.kv),
      ]);
      showOutbox(views);
      days.showSaved(saved);
      snapshot.set({ ready: true, storageOk: true, online, readOrders });
      clearOtherTrips(storage.sql, subject).catch(ignore);
      showLastSync().catch(ignore);
      showDamage().catch(ignore);
      return true;
    } catch (error) {
      ignore(error);
      snapshot.set({ ready: true, storageOk: false });
      return false;
    }
  });

  async function currentIdentity(): Promise<string | null> {
    const tokens = await deps.secure.readTokens();
    // Ends the pass of a stopped runtime at its next row; the next runtime goes on from there.
    return isStopped() || !tokens ? null : identity(tokens.accessToken);
  }

  async function settle(event: TripEvent, answer: EventAnswer): Promise<void> {
    serverClock.setReported(answer.clockSkew);
    await days.settle(event, answer);
  }

  function showOutbox({ pending, rejected, ...counts }: OutboxViews): void {
    const former = snapshot.get();
    snapshot.set({
      ...counts,
      pending: keepSame(former.pending, pending),
      rejected: keepSame(former.rejected, rejected),
      // Only the countdowns of waiting steps go by it, and each new time draws the pages again.
      ...(pending.length > 0 && { clock: clock.now() }),
    });
    if (!isStopped()) schedule.followHolds(pending);
  }

  async function showLastSync(): Promise<void> {
    snapshot.set({ lastSyncAt: await queue.lastSyncAt() });
  }

  async function showDamage(): Promise<void> {
    snapshot.set({ damaged: (await storage.kv.get(DAMAGE_KEY)) === "new" });
  }

  async function reloadOutbox(): Promise<void> {
    const views = await queue.views().catch(fallBackTo(null));
    if (views) showOutbox(views);
  }

  async function updateSnapshot(): Promise<void> {
    await reloadOutbox();
    await showLastSync().catch(ignore);
    const online = await isOnline();
    if (online !== snapshot.get().online) schedule.followNetwork(online);
  }

  /** Returns how many steps have left. */
  async function sendSteps(force: boolean): Promise<number> {
    if (!snapshot.isOpen()) return 0;
    // A full disk may have kept days from being stored.
    await days.cacheDays();
    tracking.flushDutyNoticeChoices(subject).catch(ignore);
    return (await sending.sendSteps(force))?.sent ?? 0;
  }

  async function loadDays(others: "neighbours" | "changed"): Promise<void> {
    if ((await days.load(others)) === "ok") await tidyUp().catch(ignore);
  }

  /** Loads the trips again if that has failed or steps have changed them. */
  async function loadDueTrips(): Promise<void> {
    if (snapshot.get().loadError !== null) await loadDays("neighbours");
    else if (days.hasChangedDays()) await loadDays("changed");
  }

  async function tidyUp(): Promise<void> {
    const belongings = { storage, files, phoneNow: clock.now() };
    const serverNow = serverClock.known();
    if (serverNow !== null) await tidyDrafts(snapshot.get(), subject, { ...belongings, serverNow });
    if (swept) return;
    swept = true;
    await sweepPhotos(belongings);
  }

  async function send(force: boolean): Promise<void> {
    if (!isStopped() && (await sendSteps(force)) > 0) await loadDueTrips();
  }

  async function sendAndLoad(force: boolean): Promise<void> {
    if (isStopped() || !(await open())) return;
    // The day moves on before anything is sent, since that may take long and yesterday would pass for today.
    await days.followClock();
    snapshot.set({ refreshing: true });
    try {
      await sendSteps(force);
      await loadDays("neighbours");
    } finally {
      snapshot.set({ refreshing: false });
    }
  }

  /** Loads today and this day again, since the server may have changed them. */
  function refreshDay(date: string): Promise<void> {
    return inOrder(async () => {
      if (isOver() || !snapshot.isOpen()) return;
      days.expectChange(date);
      await loadDays("changed");
    });
  }

  /** Sends the steps that wait, then the departure. Null when the driver has signed out meanwhile. */
  async function askToLeave(departure: TripEvent): Promise<EventAnswer | null> {
    await sendSteps(true);
    if (isOver()) return null;
    const waiting = pendingEvents(await queue.pending());
    if (waiting.some(({ tripId }) => tripId === departure.tripId)) {
      throw new Error("Earlier steps of the trip have not been sent");
    }
    return api.postEvent(departure);
  }

  /** Lets held steps go with the next pass, and shows that nobody can take them back any more. */
  async function releaseHolds(): Promise<void> {
    if (isStopped()) return;
    await queue.releaseHolds();
    await reloadOutbox();
  }

  return {
    subject,
    subscribe: snapshot.subscribe,
    getSnapshot: snapshot.get,
    newId: random.uuid,
    ...operations,
    sync: schedule.sync,
    refresh: schedule.refresh,
    refreshDay,

    /** To be called once. */
    async start(): Promise<void> {
      await open();
      if (!isStopped()) schedule.start();
    },

    /** The driver has read that saved work was damaged. */
    async closeDamage(): Promise<void> {
      snapshot.set({ damaged: false });
      await storage.kv.set(DAMAGE_KEY, "told").catch(ignore);
    },

    /** The driver has read that a trip's stops have another order. Until they change again, no page says it again. */
    async closeOrder(trip: TripDetail): Promise<void> {
      const readOrders = withReadOrder(snapshot.get().readOrders, trip);
      snapshot.set({ readOrders });
      await saveReadOrders(storage.kv, readOrders).catch(ignore);
    },

    /** For good. What is under way ends without changing anything. */
    stop(): void {
      life = "stopped";
      schedule.stop();
      days.stop();
    },

    /**
     * Tells the server of a departure that it must confirm before the driver leaves. Fails when it could not be
     * asked, or while steps of the trip have not reached it.
     */
    async confirmDeparture(departure: TripEventInput): Promise<boolean> {
      const event = TripEventSchema.parse(await dateDeparture(departure, deps.recordTime));
      if (event.type !== "trip.started" || isOver()) return false;
      return inOrder(async () => {
        const answer = await askToLeave(event);
        if (!answer) return false;
        await settle(event, answer);
        const { applied, reason, tripStatus } = answer;
        const isConfirmed = tripStatus === "in_progress" && (applied || reason === "already_started");
        if (isConfirmed) void followShift(subject, [departure], tracking);
        // Not awaited, since this turn would wait for a later one.
        (isConfirmed ? inOrder(loadDueTrips) : schedule.refresh(true)).catch(ignore);
        return isConfirmed;
      });
    },

    /** The driver has signed out: nothing of the trips stays on the phone. Waiting steps do. */
    async forgetTrips(): Promise<void> {
      if (!isStopped()) life = "signed out";
      snapshot.set({ days: {} });
      await storedTrips.clear().catch(ignore);
    },

    /** The same driver is back. */
    resume(): void {
      if (life !== "signed out") return;
      life = "running";
      schedule.refresh(true).catch(ignore);
    },
  };
}
