import { type TripEvent, type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { every } from "../async/every";
import { fallBackTo, ignore } from "../async/ignore";
import { driverDays } from "../i18n/saudi-time";
import { type Services } from "../services/create";
import { createDriverApi } from "../services/platform/driver-api";
import { type EventAnswer } from "../services/platform/outcomes";
import { boundTokenSource, identity } from "../services/sign-in/identity";
import { DAMAGE_KEY } from "../services/sql/damaged-file";
import { clearOtherTrips } from "../tracking/base/trips-cache";
import { pendingEvents, tripInProgress } from "./days";
import { createDayFetching, type DriverTracking } from "./fetch-days";
import { followShift } from "./follow-shift";
import { createHoldWatch } from "./hold-watch";
import { createOperations } from "./operations";
import { type PhotoFiles } from "./photo-files";
import {
  createDriverQueue,
  type DriverQueue,
  type DriverStorage,
  driverStorage,
  type OutboxViews,
} from "./queue";
import { createSending, type DriverTurns } from "./sending";
import { createServerClock } from "./server-clock";
import { createSnapshotStore, keepSame } from "./snapshot";
import { dateDeparture, type RecordTime } from "./steps";
import { sweepPhotos, tidyDrafts } from "./tidy-up";
import { orderOf } from "./trips";
import { type TripsClearing } from "./trips-clearing";

const TICK_MS = 30_000;
/** While a trip is under way, the days are loaded again this often. */
const RELOAD_MS = 300_000;
const READ_ORDER_KEY = "driver:readOrder";

export interface DriverRuntimeDeps extends Pick<
  Services,
  "phone" | "config" | "getDb" | "accessToken" | "secure" | "setServerOffset"
> {
  tracking: DriverTracking;
  photoFiles: PhotoFiles;
  recordTime: RecordTime;
  storedTrips: TripsClearing;
}

/** "signed out": the trips are forgotten, and the same driver may come back. "stopped" is for good. */
type Life = "running" | "signed out" | "stopped";

export type DriverRuntime = ReturnType<typeof createDriverRuntime>;

/** One driver's delivery day. It works without a network: steps are stored first and sent as soon as possible. */
export function createDriverRuntime(subject: string, deps: DriverRuntimeDeps, turns: DriverTurns) {
  const { phone, config, tracking, photoFiles: files, storedTrips } = deps;
  const { clock, network, appState, random } = phone;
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

  let opened: { storage: DriverStorage; queue: DriverQueue } | null = null;
  let opening: Promise<boolean> | null = null;
  let life: Life = "running";
  let swept = false;
  /** While one change of the network waits for its turn, others need none: on the road many come in a row. */
  let isNetworkChangeWaiting = false;
  let wasOffline = false;
  const subscriptions: (() => void)[] = [];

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
    storage: () => opened?.storage ?? null,
    storedTrips,
    isOver,
    retry: () => unawaited(refresh()),
  });
  const sending = createSending({
    turns,
    snapshot,
    queue: () => opened?.queue ?? null,
    updateSnapshot,
    loadDueTrips,
    isOver,
  });
  const holds = createHoldWatch(clock, {
    countdown: () => snapshot.set({ clock: clock.now() }),
    end: () => unawaited(sync()),
  });
  const operations = createOperations({
    subject,
    now: clock.now,
    recordTime: deps.recordTime,
    serverNow: serverClock.known,
    opened: () => opened,
    cacheDays: days.cacheDays,
    recorded: (steps) => void followShift(subject, steps, tracking),
    reloadOutbox,
    // A step must leave at once if the phone was put away while it was being stored.
    send: ({ force }) => unawaited(appState.isActive() ? sync(force) : leaveForeground()),
  });

  function openStorage(): Promise<boolean> {
    if (opened) return Promise.resolve(true);
    opening ??= tryOpening().finally(() => (opening = null));
    return opening;
  }

  async function tryOpening(): Promise<boolean> {
    try {
      const storage = await driverStorage(deps.getDb);
      const queue = createDriverQueue({
        ...storage,
        subject,
        api,
        apiBaseUrl: config.apiBaseUrl,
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
      // Read and shown in this order: without the waiting steps the trips would show work as undone.
      const [views, saved, online, readOrder] = await Promise.all([
        queue.views(),
        days.readSaved(storage),
        isOnline(),
        storage.kv.get(READ_ORDER_KEY),
      ]);
      opened = { storage, queue };
      showOutbox(views);
      days.showSaved(saved);
      snapshot.set({ ready: true, storageOk: true, online, readOrder });
      clearOtherTrips(storage.sql, subject).catch(ignore);
      unawaited(showLastSync());
      unawaited(storage.kv.get(DAMAGE_KEY).then((damage) => snapshot.set({ damaged: damage === "new" })));
      return true;
    } catch (error) {
      ignore(error);
      snapshot.set({ ready: true, storageOk: false });
      return false;
    }
  }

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
      clock: clock.now(),
    });
    if (!isStopped()) holds.follow(pending);
  }

  async function showLastSync(): Promise<void> {
    if (opened) snapshot.set({ lastSyncAt: await opened.queue.lastSyncAt() });
  }

  async function reloadOutbox(): Promise<void> {
    const views = await opened?.queue.views().catch(fallBackTo(null));
    if (views) showOutbox(views);
  }

  /**
   * Tries again after any change that leaves a connection, not only after a time without one, since Android often keeps
   * the connection in a dead zone.
   */
  function followNetwork(online: boolean): void {
    snapshot.set({ online });
    wasOffline ||= !online;
    if (!online || isNetworkChangeWaiting) return;
    isNetworkChangeWaiting = true;
    unawaited(
      inOrder(() => {
        isNetworkChangeWaiting = false;
        // Asked only now, since a load that was under way at the change may have failed in the dead zone.
        const isLoadDue = wasOffline || snapshot.get().loadError !== null;
        wasOffline = false;
        return isLoadDue ? refreshNow(true) : syncNow(true);
      }),
    );
  }

  async function updateSnapshot(): Promise<void> {
    await reloadOutbox();
    await showLastSync().catch(ignore);
    const online = await isOnline();
    if (online !== snapshot.get().online) followNetwork(online);
  }

  /** Returns how many steps have left. */
  async function sendSteps(force: boolean): Promise<number> {
    if (!opened) return 0;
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
    if (!opened) return;
    const belongings = { storage: opened.storage, files, phoneNow: clock.now() };
    const serverNow = serverClock.known();
    if (serverNow !== null) await tidyDrafts(snapshot.get(), subject, { ...belongings, serverNow });
    if (swept) return;
    swept = true;
    await sweepPhotos(belongings);
  }

  async function syncNow(force: boolean): Promise<void> {
    if (!isStopped() && (await sendSteps(force)) > 0) await loadDueTrips();
  }

  async function refreshNow(force: boolean): Promise<void> {
    if (isStopped() || !(await openStorage())) return;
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

  /**
   * Sends the steps that are due; `force` also sends what waits after a failure. Held steps never go. Photos follow,
   * but nobody waits for them.
   */
  function sync(force = false): Promise<void> {
    return inOrder(() => syncNow(force));
  }

  /** Sends what is due, then loads the three days. */
  function refresh(force = false): Promise<void> {
    return inOrder(() => refreshNow(force));
  }

  /** Loads one day again, since somebody waits for the server to change it. */
  function refreshDay(date: string): Promise<void> {
    return inOrder(async () => {
      if (isOver() || !opened) return;
      days.expectChange(date);
      await loadDays("changed");
    });
  }

  async function tick(): Promise<void> {
    const { today, days: shown, pending, loadError, authRequired, storageOk, refreshing } = snapshot.get();
    // With the phone put away only what waits is sent, since nobody sees the days.
    if (!appState.isActive()) return pending.length > 0 ? sync() : undefined;
    const isMoving = tripInProgress(shown, pendingEvents(pending));
    const isNewDay = !refreshing && driverDays(serverClock.now())[1] !== today;
    const hasNoTrips = loadError !== null && !shown[today];
    // Also while the sign-in is refused, since it may be valid again and only an answer tells.
    if (!storageOk || isNewDay || authRequired || hasNoTrips) return refresh();
    if (isMoving && days.isOlderThan(RELOAD_MS)) return refresh();
    if (isMoving || pending.length > 0) return sync();
    if (loadError !== null) return refresh();
  }

  /** Sends the steps that wait, then the departure. Null when the driver has signed out meanwhile. */
  async function askToLeave(departure: TripEvent): Promise<EventAnswer | null> {
    await sendSteps(true);
    if (isOver()) return null;
    const waiting = pendingEvents((await opened?.queue.pending()) ?? []);
    if (waiting.some(({ tripId }) => tripId === departure.tripId)) {
      throw new Error("Earlier steps of the trip have not been sent");
    }
    return api.postEvent(departure);
  }

  /**
   * Sends everything at once, held steps too, since nobody can take them back any more and the system may end the app
   * at any moment.
   */
  async function leaveForeground(): Promise<void> {
    if (!opened || isStopped()) return;
    await opened.queue.releaseHolds();
    await reloadOutbox();
    await sync(true);
  }

  return {
    subject,
    subscribe: snapshot.subscribe,
    getSnapshot: snapshot.get,
    newId: random.uuid,
    ...operations,
    sync,
    refresh,
    refreshDay,

    /** To be called once. */
    async start(): Promise<void> {
      await openStorage();
      if (isStopped()) return;
      subscriptions.push(
        appState.onChange((active) => unawaited(active ? refresh(true) : leaveForeground())),
        every(clock, TICK_MS, () => unawaited(tick())),
      );
      try {
        subscriptions.push(network.onChange(followNetwork));
      } catch (error) {
        // Changes show even so, because every pass looks at the network's state.
        ignore(error);
      }
      unawaited(refresh(true));
    },

    /** The driver has read that saved work was damaged. */
    async closeDamage(): Promise<void> {
      snapshot.set({ damaged: false });
      await opened?.storage.kv.set(DAMAGE_KEY, "told").catch(ignore);
    },

    /** The driver has read that a trip's stops have another order. Until they change again, no page says it again. */
    async closeOrder(trip: TripDetail): Promise<void> {
      const readOrder = orderOf(trip);
      snapshot.set({ readOrder });
      await opened?.storage.kv.set(READ_ORDER_KEY, readOrder).catch(ignore);
    },

    /** For good. What is under way ends without changing anything. */
    stop(): void {
      life = "stopped";
      for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
      holds.stop();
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
        unawaited(isConfirmed ? inOrder(loadDueTrips) : refresh(true));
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
      unawaited(refresh(true));
    },
  };
}

/** Lets work go on without waiting for it. If it fails, the snapshot shows that or the next tick tries again. */
function unawaited(work: Promise<unknown>): void {
  work.catch(ignore);
}
