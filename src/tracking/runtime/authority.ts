import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { type LaterOps, type Runtime } from "../base/contracts";
import { type GrantFilter, matches, type TrackingGrant } from "../base/grant";
import { CONSENT_MARKER_KEY, sessionEndedKey } from "../base/keys";
import { type TrackingOperations } from "../base/operations";

export interface AuthorityOps extends Pick<TrackingOperations, "isTestDriver" | "allowDriverDutySession"> {
  /** Fails when the secure store can't be read: that neither allows a recording nor ends it. */
  hasConsentMarker(grant: TrackingGrant): Promise<boolean>;
  clearConsentMarker(): Promise<void>;
  /** Forbids matching grants to record for as long as the process lives. */
  revoke(filter: GrantFilter): void;
  isRevoked(grant: TrackingGrant): boolean;
  sessionAllowsDuty(subject: string, db?: Statements): Promise<boolean>;
  /** Whether the sign-in that is stored on the phone is this driver's. */
  isStoredDriver(subject: string): Promise<boolean>;
  /** Permissions hold and the notice shows. */
  recordingAuthorized(grant: TrackingGrant): Promise<boolean>;
}

type Needs = Pick<LaterOps, "tripServiceNotice">;

/** Who may record, and whether it still holds. */
export function authorityOps(rt: Runtime, ops: Needs): AuthorityOps {
  const { deps, state } = rt;
  const { native, secureStore } = deps;

  async function sessionAllowsDuty(subject: string, db?: Statements): Promise<boolean> {
    const flag = await createSqliteKv(db ?? (await deps.getDb())).get(sessionEndedKey(subject));
    return flag !== "1" && state.signOutsInProgress === 0 && !state.endedSessions.has(subject);
  }

  async function isStoredDriver(subject: string): Promise<boolean> {
    return (await deps.storedDriver())?.subject === subject;
  }

  async function recordingAuthorized({ dutyId, safetyVersion }: TrackingGrant): Promise<boolean> {
    const onDuty = dutyId !== undefined;
    const [permitted, notice] = await Promise.all([
      native.trackingPermissions({
        mayPrompt: false,
        background: onDuty || safetyVersion === 1,
        fine: onDuty,
      }),
      ops.tripServiceNotice(),
    ]);
    return permitted && notice === true;
  }

  return {
    hasConsentMarker: async ({ consentId }) => {
      if (consentId === undefined) return false;
      const read = () => secureStore.get(CONSENT_MARKER_KEY);
      // Asked every second for a whole shift, a busy key store fails now and then.
      return (await read().catch(read)) === consentId;
    },
    clearConsentMarker: () => secureStore.delete(CONSENT_MARKER_KEY).catch(() => undefined),

    revoke: ({ subject, tripId }) => {
      const filter: GrantFilter = { subject, tripId };
      if (state.activeGrant && matches(filter, state.activeGrant)) state.activeGrant = null;
      state.revocations.set(JSON.stringify(filter), filter);
    },
    isRevoked: (grant) => {
      const { activeGrant: active, revocations } = state;
      if (active && active.consentId === grant.consentId && matches(active, grant)) return false;
      return [...revocations.values()].some((filter) => matches(filter, grant));
    },

    sessionAllowsDuty,
    isStoredDriver,
    recordingAuthorized,
    isTestDriver: (subject) =>
      deps
        .scopedApi(subject)
        .testDriver(subject)
        .catch(() => false),
    allowDriverDutySession: (subject) =>
      rt.serialize(async () => {
        if (!(await isStoredDriver(subject))) return;
        const db = await deps.getDb();
        await db.run("DELETE FROM kv WHERE key = ?", [sessionEndedKey(subject)]);
        state.endedSessions.delete(subject);
      }),
  };
}
