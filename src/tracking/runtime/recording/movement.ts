import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { createDutyMovement, type DutyMovementReading } from "@tarvo/domain/delivery/duty-movement";
import { type LocationFix } from "../../../device/location";
import { safetyFixFromLocation } from "../../base/fixes";
import { type TrackingGrant } from "../../base/grant";
import { grantSamplingPlan } from "../../base/sampling";

interface Evidence {
  consentId: string | undefined;
  positions: ReturnType<typeof createDutyMovement>;
  isParked: boolean;
  /** Whether the phone's own adaptive recording takes the truck for parked. */
  isParkedForPhone: boolean;
}

export type Movement = ReturnType<typeof createMovement>;

/** How the truck of the current duty grant moves. */
export function createMovement() {
  let current: Evidence | null = null;
  /** What the truck did since the last duty position. */
  const sinceLastPosition = createDutyMotionAccumulator();

  return {
    sinceLastPosition,

    /**
     * Begins anew to judge how the truck moves, unless that has begun for this grant already: then it returns false.
     */
    begin: (grant: TrackingGrant): boolean => {
      const { consentId } = grant;
      if (current?.consentId === consentId) return false;
      sinceLastPosition.reset();
      const positions = createDutyMovement(grantSamplingPlan(grant).movementGapMs);
      current = { consentId, positions, isParked: false, isParkedForPhone: false };
      return true;
    },

    /**
     * Tells by the next position how the truck moves; null when the position doesn't show it. `stationarySince` is
     * since when the truck stood, as known before.
     */
    follow: (
      grant: TrackingGrant,
      location: LocationFix,
      stationarySince: number | null,
    ): (DutyMovementReading & { isParked: boolean }) | null => {
      const { timestamp, coords } = location;
      const fix = safetyFixFromLocation(location);
      let reading = current?.positions.fix(fix);
      if (!current || !reading) return null;
      const isParkedForPhone = coords.tarvoDutyParked === true;
      if (current.isParkedForPhone && !isParkedForPhone) {
        // Judges the movement anew, since the few fixes of a parked phone say nothing about the drive that begins.
        current.positions = createDutyMovement(grantSamplingPlan(grant).movementGapMs);
        reading = current.positions.fix(fix) ?? reading;
      }
      const isParked = isParkedForPhone || reading.status === "parked";
      Object.assign(current, { isParked, isParkedForPhone });
      const { speedMps, headingDeg } = reading;
      sinceLastPosition.fix({ timestamp, speedMps, headingDeg });
      const since = isParkedForPhone ? (stationarySince ?? timestamp) : reading.stationarySince;
      return { ...reading, stationarySince: since, isParked };
    },

    isParked: ({ consentId }: TrackingGrant) =>
      current?.consentId === consentId && current?.isParked === true,
    forget: () => void (current = null),
  };
}
