import * as z from "zod";
import { calendarDate, offsetDateTime } from "../../fields.ts";
import { optionalText } from "./field-forms.ts";
import { CheckoutPersonSchema } from "./shared-records.ts";

/** From `switchedOn` the location issues its sales documents on the platform, no longer in the ERP. */
export const LocationSwitchSchema = z.object({
  locationCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  switchedOn: calendarDate,
  active: z.boolean(),
  recordedBy: CheckoutPersonSchema,
  note: z.string().nullable(),
  createdAt: offsetDateTime,
});
export type LocationSwitch = z.infer<typeof LocationSwitchSchema>;

export const LocationSwitchesSchema = z.object({ switches: z.array(LocationSwitchSchema).max(100) });
export type LocationSwitches = z.infer<typeof LocationSwitchesSchema>;

export const LocationSwitchStatusSchema = z.object({
  locationCode: z.string(),
  switch: LocationSwitchSchema.nullable(),
  tarvoRunToday: z.boolean(),
});
export type LocationSwitchStatus = z.infer<typeof LocationSwitchStatusSchema>;

export const LocationSwitchWriteSchema = z.strictObject({
  switchedOn: calendarDate,
  note: optionalText(500),
});
export type LocationSwitchWrite = z.infer<typeof LocationSwitchWriteSchema>;
