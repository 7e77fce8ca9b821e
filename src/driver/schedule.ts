import { isDue } from "../async/backoff";
import { type Chain } from "../async/chain";
import { every } from "../async/every";
import { ignore } from "../async/ignore";
import { type Phone } from "../device/phone";
import { driverDays } from "../i18n/saudi-time";
import { findTrip, pendingEvents, tripsInProgress } from "./days";
import { type DayFetching } from "./fetch-days";
import { createHoldWatch } from "./hold-watch";
import { isFailedStep } from "./sending";
import { type ServerClock } from "./server-clock";
import { type SnapshotStore } from "./snapshot";

const TICK_MS = 30_000;
/** While a trip is under way, the days are loaded again this often. */
const RELOAD_MS = 300_000;

export interface ScheduleOptions {
  phone: Pick<Phone, "clock" | "network" | "appState">;
  inOrder: Chain;
  snapshot: SnapshotStore;
  serverClock: ServerClock;
  days: DayFetching;
  /** Sends the steps that are due; `force` also sends what waits after a failure. Held steps never go. */
  send: (force: boolean) => Promise<void>;
  /** Sends what is due, then loads the three days. */
  sendAndLoad: (force: boolean) => Promise<void>;
  /** Loads today and this day, in a turn of its own. */
  refreshDay: (date: string) => Promise<void>;
  /** The trip for which the driver is recorded; null if there is none. */
  recordedTrip: () => Promise<string | null>;
  /** Lets held steps go with the next pass. */
  releaseHolds: () => Promise<void>;
}

export type Schedule = ReturnType<typeof createSchedule>;

/**
 * Knows when a driver's steps are to be sent and the trips to be loaded, and has that done one pass after another. Only
 * two things are timed elsewhere: retries while the server's database wakes (`fetch-days.ts`), and what goes between two
 * photos (`sending.ts`).
 */
export function createSchedule(options: ScheduleOptions) {
  const { phone, inOrder, snapshot, serverClock, days } = options;
  const { send, sendAndLoad, refreshDay, recordedTrip, releaseHolds } = options;
  const { clock, network, appState } = phone;
  /** While one change of the network waits for its turn, others need none: on the road many come in a row. */
  let isNetworkChangeWaiting = false;
  let wasOffline = false;
  let nextLookAt = clock.now() + RELOAD_MS;
  const subscriptions: (() => void)[] = [];
  const holds = createHoldWatch(clock, {
    countdown: () => snapshot.set({ clock: clock.now() }),
    end: () => void sync().catch(ignore),
  });

  /** Sends what is due, in a turn of its own. So a turn that waits for this, or for `refresh`, never ends. */
  function sync(force = false): Promise<void> {
    return inOrder(() => send(force));
  }

  function refresh(force = false): Promise<void> {
    return inOrder(() => sendAndLoad(force));
  }

  async function tick(): Promise<void> {
    const { today, days: shown, pending, loadError, forbidden, storageOk, refreshing } = snapshot.get();
    const isMoving = tripsInProgress(shown, pendingEvents(pending)).length > 0;
    const isNewDay = !refreshing && driverDays(serverClock.now())[1] !== today;
    const hasNoTrips = loadError !== null && !shown[today];
    // Once the office or the platform has put right why the trips were refused, only another answer tells.
    const isRefused = forbidden || loadError === "error";
    if (!storageOk || isNewDay || isRefused || hasNoTrips) return refresh();
    if (isMoving && days.isOlderThan(RELOAD_MS)) return refresh();
    if (isMoving) return sync();
    if (loadError !== null && pending.length === 0) return refresh();
    return sendAndWatch();
  }

  async function sendAndWatch(): Promise<void> {
    if (snapshot.get().pending.length > 0) sync().catch(ignore);
    await watchRecordedTrip();
  }

  /**
   * Every five minutes loads the day of the trip for which the driver is recorded, whatever his pages show of it, since
   * he is recorded until the phone hears that the office has ended that trip. The loads have no timer of their own: on
   * the phone of a parked truck, which sleeps between two positions, one of five minutes may take an hour.
   */
  async function watchRecordedTrip(): Promise<void> {
    if (!isDue(nextLookAt, clock.now(), RELOAD_MS)) return;
    nextLookAt = clock.now() + RELOAD_MS;
    // A load without an answer would delay the next try of a step that has failed.
    if (snapshot.get().pending.some(isFailedStep)) return;
    const tripId = await recordedTrip();
    if (tripId === null) return;
    const { today, days: shown } = snapshot.get();
    await refreshDay(findTrip(shown, [], tripId)?.date ?? today);
  }

  /** Tries again after each change that leaves the phone connected: of a dead zone Android often reports no loss. */
  function followNetwork(online: boolean): void {
    snapshot.set({ online });
    wasOffline ||= !online;
    if (!online || isNetworkChangeWaiting) return;
    isNetworkChangeWaiting = true;
    inOrder(() => {
      isNetworkChangeWaiting = false;
      // Asked only now, since a load that was under way at the change may have failed in the dead zone.
      const isLoadDue = wasOffline || snapshot.get().loadError !== null;
      wasOffline = false;
      return isLoadDue ? sendAndLoad(true) : send(true);
    }).catch(ignore);
  }

  /**
   * Sends everything at once, held steps too, since nobody can take them back any more and the system may end the app
   * at any moment.
   */
  async function leaveForeground(): Promise<void> {
    if (!snapshot.isOpen()) return;
    await releaseHolds();
    await sync(true);
  }

  return {
    sync,
    refresh,
    followNetwork,
    followHolds: holds.follow,

    /** Sends what was just stored, without waiting for it. */
    sendStored({ force }: { force: boolean }): void {
      // It must leave at once if the phone was put away while it was being stored.
      (appState.isActive() ? sync(force) : leaveForeground()).catch(ignore);
    },

    /** To be called once. */
    start(): void {
      subscriptions.push(
        appState.onChange((active) => void (active ? refresh(true) : leaveForeground()).catch(ignore)),
        every(clock, TICK_MS, () => void (appState.isActive() ? tick() : sendAndWatch()).catch(ignore)),
      );
      try {
        subscriptions.push(network.onChange(followNetwork));
      } catch (error) {
        // Changes show even so, because every pass looks at the network's state.
        ignore(error);
      }
      refresh(true).catch(ignore);
    },

    stop(): void {
      for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
      holds.stop();
    },
  };
}
