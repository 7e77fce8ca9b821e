import { type DispatchContact } from "@tarvo/domain/delivery/desk";
import { type Clock, pause } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "../device/app-state";
import { type DriverApi } from "../services/platform/driver-api";
import { DriverApiError } from "../services/platform/outcomes";
import { identity } from "../services/sign-in/identity";
import { type Secure } from "../services/sign-in/secure";
import {
  type DispatchContactEntry,
  dispatchEntry,
  dispatchEntryEnd,
  offlineDispatchEntry,
  validDispatchEntry,
} from "./dispatch-entry";

export interface DispatchContactsDeps {
  clock: Clock;
  appState: AppStatePort;
  secure: Pick<Secure, "readSecure" | "storeDispatchContact" | "dispatchContactGeneration">;
  /** Sends only while this driver is signed in. */
  scopedApi: (subject: string) => Pick<DriverApi, "dispatchContact">;
}

/** The longest that a call waits for the platform's answer when a contact is known already. */
const CALL_WAIT_MS = 3_000;

/** Who is on duty for the driver's trip: one answer for all screens, and the last one for when there is no network. */
export function createDispatchContacts({ clock, appState, secure, scopedApi }: DispatchContactsDeps) {
  /** One function of each open screen, called with every answer. */
  const shared = new Set<(subject: string, trip: string, entry: DispatchContactEntry | null) => void>();
  /** What was told last: a page that opens has it in its first frame, before the key store answers. */
  let last: { entry: DispatchContactEntry | null; generation: number } | null = null;
  const remembered = () => (last?.generation === secure.dispatchContactGeneration() ? last.entry : null);
  /** The newest request of each driver and trip. */
  const newest = new Map<string, object>();

  /** Null after a refusal; undefined where the platform has said nothing. */
  async function ask(subject: string, trip: string): Promise<DispatchContactEntry | null | undefined> {
    const at = clock.now();
    try {
      return dispatchEntry(subject, trip, await scopedApi(subject).dispatchContact(trip), at);
    } catch (error) {
      ignore(error);
      return isRefusal(error) ? null : undefined;
    }
  }

  async function isSignedIn(subject: string): Promise<boolean> {
    const token = await secure.readSecure("accessToken");
    return token !== null && identity(token) === subject;
  }

  /** One screen's look at the contact for a trip, for as long as the trip is under way. */
  function follower(subject: string, trip: string, isUnderWay: () => boolean) {
    const key = JSON.stringify([subject, trip]);
    const listeners = new Set<() => void>();
    let shown = remembered();
    let started = false;
    let cancelExpiry = () => {};

    const isValid = (entry: DispatchContactEntry | null): entry is DispatchContactEntry =>
      entry !== null && isUnderWay() && validDispatchEntry(entry, subject, trip, clock.now());

    function show(entry: DispatchContactEntry | null): void {
      cancelExpiry();
      shown = entry;
      if (entry)
        cancelExpiry = clock.after(Math.max(0, dispatchEntryEnd(entry) - clock.now()), () => show(null));
      for (const listener of [...listeners]) listener();
    }

    function hear(ofSubject: string, ofTrip: string, entry: DispatchContactEntry | null): void {
      if (ofSubject === subject && ofTrip === trip) show(entry);
    }

    async function toldLast(): Promise<DispatchContactEntry | null> {
      if (isValid(shown)) return shown;
      const stored = await secure.readSecure("dispatchContact");
      return offlineDispatchEntry(stored, subject, trip, clock.now());
    }

    async function refresh(): Promise<DispatchContact | null> {
      if (!started) return null;
      const request = {};
      newest.set(key, request);
      const generation = secure.dispatchContactGeneration();
      const isCurrent = () =>
        started && newest.get(key) === request && generation === secure.dispatchContactGeneration();
      try {
        if (!(await isSignedIn(subject)) || !isUnderWay()) return null;
        const known = await toldLast();
        if (isCurrent() && known !== shown) show(known);
        const told = await ask(subject, trip);
        const entry = told === undefined ? await toldLast() : told;
        if (!(await isSignedIn(subject)) || !isCurrent()) return null;
        const usable = isValid(entry) ? entry : null;
        if (told || !usable) {
          const text = usable && JSON.stringify(usable);
          await secure.storeDispatchContact(text, generation).catch(ignore);
        }
        if (!isCurrent()) return null;
        const answer = isValid(usable) ? usable : null;
        last = { entry: answer, generation };
        for (const tell of [...shared]) tell(subject, trip, answer);
        return answer?.contact ?? null;
      } catch (error) {
        ignore(error);
        return null;
      } finally {
        if (newest.get(key) === request) newest.delete(key);
        // The contact belongs to an earlier sign-in.
        if (generation !== secure.dispatchContactGeneration()) show(null);
      }
    }

    const contact = (): DispatchContact | null => (isValid(shown) ? shown.contact : null);

    return {
      subscribe: (listener: () => void) => {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
      contact,

      /** Asks now and whenever the driver comes back to the app, until the returned function is called. */
      start: () => {
        started = true;
        shared.add(hear);
        show(remembered());
        const stopListening = appState.onChange((active) => {
          if (active) void refresh();
        });
        void refresh();
        return () => {
          started = false;
          shared.delete(hear);
          stopListening();
          show(null);
        };
      },

      /**
       * The contact as of now, for a call, or the one told last if the platform takes long; null when there is none or
       * the trip isn't under way.
       */
      resolveForCall: (): Promise<DispatchContact | null> => {
        const answer = refresh();
        return Promise.race([answer, pause(clock, CALL_WAIT_MS).then(() => contact() ?? answer)]);
      },
    };
  }

  return { follower };
}

/**
 * Whether the platform itself has refused. No answer, a server's error or a hotspot's page don't count, since they say
 * nothing of the dispatcher.
 */
function isRefusal(error: unknown): boolean {
  return error instanceof DriverApiError && (error.outcome.kind !== "retry" || error.forbidden);
}
