import { type Runtime } from "../base/contracts";
import { type SharedOperations } from "../base/operations";
import { openSafetySegment } from "../base/safety-store";

/** Begins and closes what a watched drive adds up to on its trip. */
export function safetySegmentOps({
  state,
  ops,
}: Runtime): Pick<SharedOperations, "ensureDutySafetySegment" | "finishTrackingSafety"> {
  return {
    ensureDutySafetySegment: async (tx, grant) => {
      const { dutyId, safetyVersion, consentId, optedInAt } = grant;
      if (dutyId === undefined || safetyVersion !== 1 || consentId === state.safetySegmentConsent) return;
      await openSafetySegment(tx, grant, Math.max(optedInAt, state.lastNativeStart));
    },
    finishTrackingSafety: async (tx, grant) => {
      if (grant.safetyVersion !== 1) return;
      const segment = await tx.first(
        "SELECT 1 FROM driver_safety_verified_summary WHERE subject = ? AND trip = ?",
        [grant.subject, grant.tripId],
      );
      if (segment) await ops.finishSafety(tx, grant);
    },
  };
}
