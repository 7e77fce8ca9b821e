/*
 * Opens a trip's safety segment within the caller's transaction, and at the end passes the trip to
 * `finishSafety` if its summary row exists. Grants with a `safetyVersion` other than 1 are left
 * alone by both methods, and a trip without a row gets a function that does nothing.
 */
import { type Statements } from "../../device/database";
import { type TrackingGrant } from "../base/grant";
import { openSafetySegment } from "../base/safety-store";
import { type Runtime } from "./runtime";
import { type SafetySessionOps } from "./safety-session";

export interface SafetySegmentOps {
  ensureDutySafetySegment(tx: Statements, grant: TrackingGrant): Promise<void>;
  /** Gives what is to be called once `tx` is committed. */
  finishTrackingSafety(tx: Statements, grant: TrackingGrant): Promise<() => void>;
}

type Needs = Pick<SafetySessionOps, "finishSafety">;

/** Begins and closes what a watched drive adds up to on its trip. */
export function safetySegmentOps({ state }: Runtime, ops: Needs): SafetySegmentOps {
  return {
    ensureDutySafetySegment: async (tx, grant) => {
      const { dutyId, safetyVersion, consentId, optedInAt } = grant;
      if (dutyId === undefined || safetyVersion !== 1 || consentId === state.safetySegmentConsent) return;
      // The later time wins: with `optedInAt` 1000 and `lastNativeStart` 4000, the segment is
      // opened at 4000.
      await openSafetySegment(tx, grant, Math.max(optedInAt, state.lastNativeStart));
    },
    finishTrackingSafety: async (tx, grant) => {
      if (grant.safetyVersion !== 1) return () => {};
      const segment = await tx.first(
        "SELECT 1 FROM driver_safety_verified_summary WHERE subject = ? AND trip = ?",
        [grant.subject, grant.tripId],
      );
      return segment ? ops.finishSafety(tx, grant) : () => {};
    },
  };
}
