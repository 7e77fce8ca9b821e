/*
 * Describes the drive to locate customers: reviews and settings that are sent in, and the whole
 * state that is read back. That state lists representatives with their counts, customers with
 * their sites, customers without a representative, and a trend by representative and date.
 * Customers and sites are each judged with the same `verification` fields. The counts use the
 * names of the statuses as keys, so a new status needs a count of its own.
 */
import * as z from "zod";
import { calendarDate, trimmedText, uuid } from "../../fields.ts";

/** How sure it is where a customer or site is. */
export const LocationStatusSchema = z.enum([
  "missing",
  "needs_fix",
  "needs_confirmation",
  "verified",
  "proven",
]);
export type LocationStatus = z.infer<typeof LocationStatusSchema>;

/**
 * Also used for a site's `pinSource`, which may be null.
 */
export const LocationPinSourceSchema = z.enum(["gps", "map", "shared"]);
export type LocationPinSource = z.infer<typeof LocationPinSourceSchema>;

/** A reviewer's decision on a customer. */
export const LocationReviewSchema = z.object({
  status: LocationStatusSchema.nullable(),
  reason: trimmedText(1, 500),
});
export type LocationReview = z.infer<typeof LocationReviewSchema>;

/**
 * Inherits the rule that a reason is required even when `status` is null, and adds whether the
 * building is shared.
 */
export const LocationSiteReviewSchema = LocationReviewSchema.extend({ sharedBuilding: z.boolean() });
export type LocationSiteReview = z.infer<typeof LocationSiteReviewSchema>;

/**
 * Both deadlines are required here, though the settings that are read back may have them as null,
 * so those can't always be returned unchanged. `salesHomeEnabled` may be left out but not null;
 * `salesHomeEndDate` may be either. The two deadlines aren't compared. `startedOn` isn't an input:
 * Zod drops it without a complaint.
 */
export const LocationSettingsInputSchema = z.object({
  /** The deadline for active customers. */
  activeDeadline: calendarDate,
  otherDeadline: calendarDate,
  onlyLocated: z.boolean(),
  salesHomeEnabled: z.boolean().optional(),
  salesHomeEndDate: calendarDate.nullish(),
});
export type LocationSettingsInput = z.infer<typeof LocationSettingsInputSchema>;

/**
 * May be null but not left out, so each English name in the drive must be sent even when there is
 * none.
 */
const text = z.string().nullable();

/** One representative's customers, in all and by status. */
const statusCounts = {
  total: z.number(),
  missing: z.number(),
  needs_fix: z.number(),
  needs_confirmation: z.number(),
  verified: z.number(),
  proven: z.number(),
  salesmanId: uuid,
};

/**
 * Spread into a customer and into each of its sites, so a customer and a site can differ in
 * status, reasons and override. `reasons` may be empty or hold several entries, but one outside
 * the list fails the whole drive, so a new reason must be added here before it is sent.
 * `mobileLast3` takes exactly three characters, which keeps a full number out.
 */
const verification = {
  status: LocationStatusSchema,
  reasons: z.array(
    z.enum([
      "salesman_reply",
      "wrong_pin",
      "nearby_pins",
      "door_pin",
      "photo",
      "receiver",
      "agreement",
      "address_mismatch",
      "shared_pin",
      "reused_photo",
      "impossible_travel",
    ]),
  ),
  /** How far the pin is off. */
  wrongPinMeters: z.number().nullable(),
  overrideStatus: LocationStatusSchema.nullable(),
  overrideReason: text,
  shared: z
    .object({
      id: z.string(),
      shortAddress: z.string(),
      mobileLast3: z.string().length(3),
      ipHash: z.string().nullish(),
      sharedDevice: z.boolean().optional(),
      sameSpotReply: z.boolean().optional(),
      userAgent: z.string().nullish(),
    })
    .nullable(),
};

/**
 * Names a customer alike whether or not somebody is assigned, so both lists can be shown and
 * matched by `customerId`.
 */
const customerNames = { customerId: uuid, customerNo: z.string(), name: z.string(), nameEn: text };

/** The drive in which every representative locates the customers assigned to them. */
export const LocationDriveSchema = z.object({
  settings: z.object({
    startedOn: calendarDate.nullable(),
    activeDeadline: calendarDate.nullable(),
    otherDeadline: calendarDate.nullable(),
    onlyLocated: z.boolean(),
    salesHomeEnabled: z.boolean(),
    salesHomeEndDate: calendarDate.nullable(),
  }),
  salesmen: z.array(
    z.object({
      ...statusCounts,
      name: z.string(),
      nameEn: text,
      canAssign: z.boolean(),
      /** Pins that drivers have corrected. */
      driverCorrections: z.number(),
      activeTotal: z.number(),
      activeLocated: z.number(),
    }),
  ),
  customers: z.array(
    z.object({
      ...customerNames,
      ...verification,
      salesmanId: uuid,
      /** How the representative was assigned. */
      source: z.enum(["computed", "person"]),
      toConfirm: z.boolean(),
      lastInvoiceDate: calendarDate.nullable(),
      active: z.boolean(),
      sites: z.array(
        z.object({
          ...verification,
          siteId: uuid,
          pinSource: LocationPinSourceSchema.nullable(),
          lat: z.number().nullable(),
          lng: z.number().nullable(),
          label: z.string(),
          labelEn: text,
          shortAddress: text,
          accessNotes: text,
          curbNotes: text,
          located: z.boolean(),
          sharedBuilding: z.boolean(),
        }),
      ),
    }),
  ),
  /** Customers without a representative, and who sold to them. */
  unassigned: z.array(
    z.object({
      ...customerNames,
      invoicedValue: z.number(),
      shares: z.array(z.object({ name: text, nameEn: text, percent: z.number(), recentLeader: z.boolean() })),
    }),
  ),
  trend: z.array(z.object({ ...statusCounts, date: calendarDate })),
});
export type LocationDrive = z.infer<typeof LocationDriveSchema>;
