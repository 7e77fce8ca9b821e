import * as z from "zod";
import { uuid } from "../fields.ts";
import { DispatchSafetyAlertSchema } from "./safety.ts";

const text = z.string().nullable();

/** Hour of the day, in Riyadh, at which the dispatch desk closes. */
export const DISPATCH_CLOSE_HOUR_RIYADH = 23;
/** Longest time that a fetched contact may be used. */
export const DISPATCH_CONTACT_TTL_MS = 30 * 60_000;

export const DispatchSessionSchema = z.object({
  state: z.enum(["legacy", "active", "vacant", "revoked", "closed"]),
  replacementName: text,
  replacementNameEn: z.string().nullish(),
  endedAt: text,
});
export type DispatchSession = z.infer<typeof DispatchSessionSchema>;

/** The dispatcher whom a driver can call. Without a duty and an end of validity the contact is of no use. */
export const DispatchContactSchema = z.object({
  dutyId: uuid.nullable(),
  name: text,
  nameEn: z.string().nullish(),
  phone: text,
  validUntil: text,
  validForMs: z.number().min(0).max(DISPATCH_CONTACT_TTL_MS),
});
export type DispatchContact = z.infer<typeof DispatchContactSchema>;

export const DispatchAttendanceSchema = z.object({
  intervals: z.array(
    z.object({
      name: z.string(),
      nameEn: z.string().nullish(),
      branch: z.string(),
      startedAt: z.string(),
      endedAt: text,
      holdOnly: z.boolean(),
      reason: z.enum(["sign_out", "takeover", "closing"]).nullable(),
    }),
  ),
});
export type DispatchAttendance = z.infer<typeof DispatchAttendanceSchema>;

export const ManagementDispatchFallbackSchema = z.object({
  branches: z.array(z.string()),
  alerts: z.array(
    DispatchSafetyAlertSchema.pick({
      id: true,
      driverName: true,
      driverNameEn: true,
      vehicleCode: true,
      recordedAt: true,
    }),
  ),
});
export type ManagementDispatchFallback = z.infer<typeof ManagementDispatchFallbackSchema>;
