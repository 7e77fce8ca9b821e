import { ignore } from "../../async/ignore";
import { createSqliteKv } from "../../services/sql/key-value";
import { type SharedDeps } from "../base/contracts";
import { type GrantFilter, matches, type TrackingGrant } from "../base/grant";
import { CONSENT_MARKER_KEY, sessionEndedKey } from "../base/keys";

export type Authority = ReturnType<typeof createAuthority>;

/** Knows who may record their position, and which grants were revoked. */
export function createAuthority(deps: SharedDeps) {
  const { getDb, secureStore } = deps;
  let signOuts = 0;
  /** Drivers whose session ended in this process. */
  const endedSessions = new Set<string>();
  /** The grant that this process has started or confirmed; no revocation concerns it. */
  let confirmed: TrackingGrant | null = null;
  /** Filters for grants that must not record any more, by their JSON text. Never emptied. */
  const revocations = new Map<string, GrantFilter>();

  async function isStoredDriver(subject: string): Promise<boolean> {
    return (await deps.storedDriver())?.subject === subject;
  }

  function isRevoked(grant: TrackingGrant): boolean {
    if (confirmed && confirmed.consentId === grant.consentId && matches(confirmed, grant)) return false;
    return [...revocations.values()].some((filter) => matches(filter, grant));
  }

  const sessionGoesOn = (subject: string) => signOuts === 0 && !endedSessions.has(subject);

  return {
    /** Tells that a grant was stopped or replaced. */
    grantStopSignal: createStopSignal(),
    /** Tells that a duty was stopped or the driver signed out. */
    dutyStopSignal: createStopSignal(),

    /** Whether the sign-in that is stored on the phone is this driver's. */
    isStoredDriver,

    setConsentMarker: (consentId: string) =>
      secureStore.set(CONSENT_MARKER_KEY, consentId, "afterFirstUnlock"),
    /** Fails when the secure store can't be read, since that neither allows a recording nor ends it. */
    hasConsentMarker: async ({ consentId }: TrackingGrant): Promise<boolean> => {
      if (consentId === undefined) return false;
      const read = () => secureStore.get(CONSENT_MARKER_KEY);
      // Tries twice, since a busy key store that is asked every second for a whole shift fails now and then.
      return (await read().catch(read)) === consentId;
    },
    clearConsentMarker: () => secureStore.delete(CONSENT_MARKER_KEY).catch(ignore),

    /** Lets this grant record, whatever was revoked before. */
    confirm: (grant: TrackingGrant) => void (confirmed = grant),
    /** Forbids matching grants to record for as long as the process lives. */
    revoke: ({ subject, tripId }: GrantFilter) => {
      const filter: GrantFilter = { subject, tripId };
      if (confirmed && matches(filter, confirmed)) confirmed = null;
      revocations.set(JSON.stringify(filter), filter);
    },
    isRevoked,

    /** Keeps every duty from recording until `work` is done. */
    signOut: async (work: () => Promise<void>): Promise<void> => {
      signOuts += 1;
      try {
        await work();
      } finally {
        signOuts -= 1;
      }
    },
    isSigningOut: () => signOuts > 0,
    /** Whether a duty's grant must not record any more: it was revoked or has run out, or the driver is signing out. */
    isOver: (grant: TrackingGrant) => isRevoked(grant) || signOuts > 0 || deps.clock.now() >= grant.expiresAt,
    endSession: async (subject: string): Promise<void> => {
      endedSessions.add(subject);
      await createSqliteKv(await getDb()).set(sessionEndedKey(subject), "1");
    },
    /**
     * Whether the driver's session goes on as far as this process has seen. The database knows of earlier ends, too.
     */
    sessionGoesOn,
    sessionAllowsDuty: async (subject: string): Promise<boolean> => {
      const flag = await createSqliteKv(await getDb()).get(sessionEndedKey(subject));
      return flag !== "1" && sessionGoesOn(subject);
    },
    allowSession: (subject: string): Promise<void> =>
      deps.serialize(async () => {
        if (!(await isStoredDriver(subject))) return;
        const db = await getDb();
        await db.run("DELETE FROM kv WHERE key = ?", [sessionEndedKey(subject)]);
        endedSessions.delete(subject);
      }),
  };
}

/** Lets work that is under way notice a stop, so that it writes nothing more. */
function createStopSignal() {
  let count = 0;
  return {
    note: () => void (count += 1),
    /** Returns a function that tells whether there has been a stop since. */
    watch: () => {
      const before = count;
      return () => count !== before;
    },
  };
}
