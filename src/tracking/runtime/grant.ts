/*
 * Ends the stored grant together with the phone's recording, either at a caller's request or
 * through a timer set for the grant's expiry. The stored side is settled first, in one exclusive
 * transaction, and the phone is told to stop after that. The expiry timer takes the same path,
 * queued through `rt.serialize`. One `cancelExpiry` variable holds the pending timer, so
 * scheduling a new expiry replaces the earlier one.
 */
import { deleteGrant, type GrantFilter, matches, readGrant, type TrackingGrant } from "../base/grant";
import { type LaterOps, type Runtime } from "./runtime";

export interface GrantOps {
  stopMatchingGrant(filter: GrantFilter, interruption?: boolean): Promise<void>;
  scheduleExpiry(grant: TrackingGrant): void;
  cancelExpiry(): void;
}

type Needs = Pick<LaterOps, "stopNative">;

/** Ends the stored grant: when asked to, and when its time is over. */
export function grantOps(rt: Runtime, ops: Needs): GrantOps {
  const { deps } = rt;
  const { clock } = deps;
  let cancelExpiry = () => {};

  /** Also without a stored grant it makes sure that nothing records. */
  async function stopMatchingGrant(filter: GrantFilter, interruption = false): Promise<void> {
    const mode = interruption ? "interruption" : "end";
    // Set inside the transaction and read after it, also when it fails: a grant that the filter
    // doesn't match keeps its recording and its timer.
    let isForAnother = false;
    let whenStored = () => {};
    try {
      const db = await deps.getDb();
      await db.exclusive(async (tx) => {
        const grant = await readGrant(tx);
        isForAnother = grant !== null && !matches(filter, grant);
        if (isForAnother) return;
        if (grant) {
          if (!interruption) await rememberEnded(tx, grant);
          whenStored = await rt.safety.drive.finish(tx, grant);
        }
        rt.safety.drive.cancel(filter);
        await rt.authority.clearConsentMarker();
        await deleteGrant(tx);
      });
      whenStored();
    } catch (error) {
      if (!isForAnother) {
        rt.authority.revoke({});
        cancelExpiry();
        // A failure of this stop is swallowed so that the caller gets the first error, the one
        // from storing.
        await ops.stopNative(filter.subject, mode).catch(() => undefined);
      }
      throw error;
    }
    if (isForAnother) return;
    cancelExpiry();
    await ops.stopNative(filter.subject, mode);
  }

  /** A duty's watchdog is remembered when the duty closes. */
  async function rememberEnded(
    tx: Parameters<typeof readGrant>[0],
    { subject, consentId, dutyId }: TrackingGrant,
  ): Promise<void> {
    if (dutyId !== undefined || consentId === undefined) return;
    const ended = { subject, consentId, dutyId: null };
    await rt.endedWatchdogs.rememberEndedWatchdog(tx, ended).catch(() => undefined);
  }

  function scheduleExpiry(grant: TrackingGrant): void {
    cancelExpiry();
    const expire = async () => {
      const stored = await readGrant(await deps.getDb());
      // Another grant may have been stored by the time the timer fires; comparing consent ids
      // leaves that one alone.
      if (stored && stored.consentId === grant.consentId) await stopMatchingGrant(grant);
    };
    cancelExpiry = clock.after(Math.max(0, grant.expiresAt - clock.now()), () => {
      rt.serialize(expire).catch(() => undefined);
    });
  }

  // `cancelExpiry` is wrapped because the variable is reassigned; passed directly, it would stay
  // the initial function that does nothing.
  return { stopMatchingGrant, scheduleExpiry, cancelExpiry: () => cancelExpiry() };
}
