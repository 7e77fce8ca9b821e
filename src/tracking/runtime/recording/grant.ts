import { ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { type SharedDeps } from "../../base/contracts";
import {
  deleteGrant,
  type GrantFilter,
  matches,
  readGrant,
  saveGrant,
  type TrackingGrant,
} from "../../base/grant";
import { type Authority } from "../authority";
import { type Drive } from "../safety/drive";
import { type PhoneRecording } from "./phone";
import { type StopReason } from "./stop-reason";
import { type Watchdog } from "./watchdog";

export type GrantKeeper = ReturnType<typeof createGrantKeeper>;

/** Stores the one grant and has the phone record for it; ends it when asked to, and when its time is over. */
export function createGrantKeeper(
  deps: SharedDeps,
  authority: Authority,
  drive: Drive,
  phone: PhoneRecording,
  watchdog: Watchdog,
) {
  const { clock, getDb } = deps;
  let cancelExpiry = () => {};
  /** The trip whose sharing is being started. */
  let pending: Required<GrantFilter> | null = null;

  /**
   * Stops the phone's recording and deletes the grant. Without a stored grant it still makes sure that nothing records.
   */
  async function stop(
    filter: GrantFilter,
    why: StopReason,
    mode: "end" | "interruption" = "end",
  ): Promise<void> {
    let whenStored = () => {};
    try {
      const db = await getDb();
      const grant = await readGrant(db);
      if (grant && !matches(filter, grant)) return;
      // Before the transaction, which would otherwise keep everybody from writing until the slow key store has
      // answered.
      await authority.clearConsentMarker();
      await db.exclusive(async (tx) => {
        if (grant) {
          if (mode === "end") await rememberEnded(tx, grant);
          whenStored = await drive.finish(tx, grant);
        }
        drive.cancel(filter);
        await deleteGrant(tx);
      });
      whenStored();
    } catch (error) {
      authority.revoke({});
      cancelExpiry();
      await phone.stop(why, filter.subject, mode).catch(ignore);
      throw error;
    }
    cancelExpiry();
    await phone.stop(why, filter.subject, mode);
  }

  /** Remembers a trip's watchdog to be cleaned up. That of a duty is remembered when the duty closes. */
  async function rememberEnded(tx: Statements, { subject, consentId, dutyId }: TrackingGrant): Promise<void> {
    if (dutyId !== undefined || consentId === undefined) return;
    await watchdog.rememberEnded(tx, { subject, consentId, dutyId: null });
  }

  /**
   * Forbids such grants to record from now on, also one whose start is under way. A stored grant is still to be
   * stopped.
   */
  function revoke(filter: GrantFilter): void {
    if (pending && matches(filter, pending)) pending = null;
    authority.revoke(filter);
  }

  return {
    /**
     * Stores the grant and has the phone record; true once that is confirmed. After false, the grant and the recording
     * stay until the caller ends them.
     */
    start: async (
      grant: TrackingGrant & { consentId: string },
      isAllowed: () => boolean,
    ): Promise<boolean> => {
      await authority.setConsentMarker(grant.consentId);
      await saveGrant(await getDb(), grant);
      return phone.start(grant, isAllowed);
    },
    /**
     * `start` gets a function that tells whether its trip is still the one to share: a stop or a later start ends that.
     */
    whileStarting: async <Result>(
      trip: Required<GrantFilter>,
      start: (isWanted: () => boolean) => Promise<Result>,
    ): Promise<Result> => {
      pending = trip;
      const isWanted = () => pending === trip;
      try {
        return await start(isWanted);
      } finally {
        if (isWanted()) pending = null;
      }
    },

    stop,
    revoke,
    /** Work that is under way notices this at once; the promise resolves when recording has stopped. */
    stopTrip: (subject?: string, tripId?: string, why: StopReason = "end"): Promise<void> => {
      const filter: GrantFilter = { subject, tripId };
      revoke(filter);
      authority.grantStopSignal.note();
      return deps.serialize(() => stop(filter, why));
    },
    recordedTrip: async (subject: string): Promise<string | null> => {
      const grant = await readGrant(await getDb());
      const isOnTrip = grant?.subject === subject && grant.tripId !== grant.dutyId;
      return isOnTrip ? grant.tripId : null;
    },
    /** Stops a phone that records although no grant is stored. */
    stopIfMissing: async (db: Statements): Promise<void> => {
      if (await readGrant(db)) return;
      cancelExpiry();
      await phone.stop("no grant", undefined, "orphan");
    },

    stopAtExpiry: (grant: TrackingGrant): void => {
      cancelExpiry();
      const expire = async () => {
        const stored = await readGrant(await getDb());
        if (stored && stored.consentId === grant.consentId) await stop(grant, "time is up");
      };
      cancelExpiry = clock.after(Math.max(0, grant.expiresAt - clock.now()), () => {
        deps.serialize(expire).catch(ignore);
      });
    },
  };
}
