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

interface Told {
  question: number;
  entry: DispatchContactEntry | null;
  /** Calls off the timer that takes the contact away at its end. */
  cancelEnd(): void;
}

/** The longest that a call waits for the platform's answer; twice as long while no contact is known. */
const CALL_WAIT_MS = 3_000;

/** Who is on duty for the driver's trip: one answer for all screens, and the last one for when there is no network. */
export function createDispatchContacts({ clock, appState, secure, scopedApi }: DispatchContactsDeps) {
  /**
   * What was told last of each trip, with the number of the question: a page that opens has it in its first frame,
   * before the key store answers.
   */
  const told = new Map<string, Told>();
  const listeners = new Set<() => void>();
  let questions = 0;

  function tell(key: string, question: number, entry: DispatchContactEntry | null): void {
    told.get(key)?.cancelEnd();
    const end = () => tell(key, question, null);
    const cancelEnd = entry ? clock.after(Math.max(0, dispatchEntryEnd(entry) - clock.now()), end) : () => {};
    told.set(key, { question, entry, cancelEnd });
    for (const listener of [...listeners]) listener();
  }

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
    let started = false;
    /** Changes with each sign-out, which ends what was told before. */
    const keyNow = () => JSON.stringify([secure.dispatchContactGeneration(), subject, trip]);

    function known(): DispatchContactEntry | null {
      const entry = told.get(keyNow())?.entry;
      return entry && isUnderWay() && validDispatchEntry(entry, subject, trip, clock.now()) ? entry : null;
    }
    const contact = (): DispatchContact | null => known()?.contact ?? null;

    async function refresh(): Promise<void> {
      if (!(await isSignedIn(subject)) || !isUnderWay()) return;
      const generation = secure.dispatchContactGeneration();
      const key = keyNow();
      const question = (questions += 1);
      const text = await secure.readSecure("dispatchContact");
      const stored = offlineDispatchEntry(text, subject, trip, clock.now());
      if (stored && !told.has(key)) tell(key, 0, stored);
      const answer = await ask(subject, trip);
      if (!started || question < (told.get(key)?.question ?? 0)) return;
      if (answer !== undefined) tell(key, question, answer);
      const entry = known();
      await secure.storeDispatchContact(entry && JSON.stringify(entry), generation).catch(ignore);
    }

    return {
      subscribe: (listener: () => void) => {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
      contact,

      /** Asks now and whenever the driver comes back to the app, until the returned function is called. */
      start: () => {
        started = true;
        const stopListening = appState.onChange((active) => {
          if (active) void refresh();
        });
        void refresh();
        return () => {
          started = false;
          stopListening();
        };
      },

      /**
       * The contact as of now, for a call, or the one told last if the platform takes long; null when there is none or
       * the trip isn't under way.
       */
      resolveForCall: (): Promise<DispatchContact | null> => {
        const answer = refresh().then(contact);
        const wait = () => pause(clock, CALL_WAIT_MS).then(contact);
        return Promise.race([answer, wait().then((known) => known ?? wait())]);
      },
    };
  }

  return { follower };
}

/**
 * Whether the platform itself has refused. No answer, a server's error, a refused sign-in or a hotspot's page don't
 * count, since they say nothing of the dispatcher.
 */
function isRefusal(error: unknown): boolean {
  return error instanceof DriverApiError && (error.outcome.kind === "rejected" || error.forbidden);
}
