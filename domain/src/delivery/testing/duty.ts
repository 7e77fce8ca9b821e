import { type DutyPosition } from "../duty.ts";

/** What a phone without sensors tells of the motion. */
export const noMotion: DutyPosition["motion"] = {
  sampleCount: 0,
  peakLongitudinalMps2: null,
  meanLongitudinalMps2: null,
  peakLateralMps2: null,
  meanLateralMps2: null,
  peakTotalG: null,
  peakRotationDps: null,
};

export const dutyPosition = (
  changes: Pick<DutyPosition, "clientId" | "recordedAt"> & Partial<DutyPosition>,
): DutyPosition => ({
  tripId: null,
  lat: 24.7,
  lng: 46.7,
  accuracyM: 5,
  speedKmh: null,
  headingDeg: null,
  altitudeM: null,
  batteryPct: null,
  charging: null,
  motion: noMotion,
  ...changes,
});
