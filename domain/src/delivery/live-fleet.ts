import * as z from "zod";
import { offsetDateTime, uuid } from "../fields.ts";
import { DiagnosticReasonSchema } from "./diagnostics.ts";
import { DutyPositionSchema } from "./duty.ts";

export const FleetPositionSchema = DutyPositionSchema.pick({
  recordedAt: true,
  tripId: true,
  lat: true,
  lng: true,
  accuracyM: true,
  speedKmh: true,
  headingDeg: true,
  batteryPct: true,
  charging: true,
});
export type FleetPosition = z.infer<typeof FleetPositionSchema>;

/** A truck on duty, on the console's live map. */
export const FleetUnitSchema = z.object({
  dutyId: uuid,
  driverName: z.string(),
  driverNameEn: z.string().nullish(),
  vehicleCode: z.string().nullable(),
  tripId: uuid.nullable(),
  /** Whether the phone shares its position, and since when that holds. */
  tracking: z.enum(["on", "off"]),
  statusAt: offsetDateTime,
  contactOverdueSince: offsetDateTime.nullish(),
  interruption: z.object({ occurredAt: offsetDateTime, reason: DiagnosticReasonSchema }).nullish(),
  position: FleetPositionSchema.nullable(),
});
export type FleetUnit = z.infer<typeof FleetUnitSchema>;

export const LiveFleetSchema = z.object({ units: z.array(FleetUnitSchema) });
export type LiveFleet = z.infer<typeof LiveFleetSchema>;

export const FleetTrailSchema = z.object({ positions: z.array(FleetPositionSchema) });
export type FleetTrail = z.infer<typeof FleetTrailSchema>;
