import * as z from "zod";
import { calendarDate, utcDateTime, uuid } from "../fields.ts";
import { SiteAddressSchema } from "./site-address.ts";
import {
  CONTACT_ROLES,
  EVIDENCE_ITEMS,
  EVIDENCE_STATES,
  STOP_STATUSES,
  TRIP_STATUSES,
  TRIP_STOPS_MAX,
  VEHICLE_CLASSES,
} from "./vocabulary.ts";

const text = z.string().nullable();

export const EmployeeRefSchema = z.object({
  code: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
});
export type EmployeeRef = z.infer<typeof EmployeeRefSchema>;

export const TruckRefSchema = z.object({ code: z.string(), nameAr: z.string(), nameEn: z.string() });
export type TruckRef = z.infer<typeof TruckRefSchema>;

/** The place a trip departs from. */
export const OriginLocationSchema = z.object({
  code: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  lat: z.number().nullable(),
  lng: z.number().nullable(),
});
export type OriginLocation = z.infer<typeof OriginLocationSchema>;

export const StopContactSchema = z.object({
  id: uuid,
  name: z.string(),
  nameEn: z.string().nullish(),
  role: z.enum(CONTACT_ROLES),
  mobile: text,
  canSign: z.boolean(),
});
export type StopContact = z.infer<typeof StopContactSchema>;

/** Identifies one state of a truck's loading sheet. */
export const manifestVersion = z.string().regex(/^[0-9a-f]{64}$/);

/** The state of loading that a departure must name while the trip waits behind a loading gate. */
export const LoadingCheckSchema = z.object({ manifestVersion, revision: z.int().nonnegative() });
export type LoadingCheck = z.infer<typeof LoadingCheckSchema>;

export const EvidenceSchema = z.object({
  items: z.record(z.enum(EVIDENCE_ITEMS), z.enum(EVIDENCE_STATES)),
  completeness: z.number().min(0).max(1),
});
export type Evidence = z.infer<typeof EvidenceSchema>;

const StopSiteSchema = z.object({
  id: uuid,
  label: z.string(),
  nameEn: z.string().nullish(),
  projectName: text,
  projectNameEn: z.string().nullish(),
  address: SiteAddressSchema,
  addressText: text,
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  accessNotes: text,
  curbNotes: text,
});
export type StopSite = z.infer<typeof StopSiteSchema>;

/** The earlier stop that a stop replaces. */
const ReplannedFromSchema = z.object({
  stopId: uuid,
  date: calendarDate,
  status: z.enum(STOP_STATUSES),
  failureReason: text,
  tripCancelled: z.boolean(),
});
export type ReplannedFrom = z.infer<typeof ReplannedFromSchema>;

export const TripStopSchema = z.object({
  id: uuid,
  /** The order of the round, skipped stops included. Drivers see `stopOrdinals()` instead. */
  sequence: z.int().min(1),
  loadPosition: z.int().min(1).nullable(),
  status: z.enum(STOP_STATUSES),
  customerNo: text,
  customerName: text,
  customerNameEn: z.string().nullish(),
  customerMobile: text,
  site: StopSiteSchema.nullable(),
  /** The contact whom dispatch named to receive the goods. */
  receiver: StopContactSchema.nullable(),
  contacts: z.array(StopContactSchema).max(30),
  invoiceNumbers: z.array(z.string()).max(30),
  deliveryNote: text,
  /** In truck loads. */
  size: z.number(),
  requestId: uuid.nullable(),
  promisedDate: calendarDate.nullish(),
  navigationUrl: text,
  /** When the stop was loaded or its loading photo waived. */
  loadedAt: text,
  loadWaiverReason: text,
  arrivedAt: text,
  completedAt: text,
  failureReason: text,
  failureNote: text,
  partial: z.boolean(),
  receivedBy: text,
  evidence: EvidenceSchema,
  replannedFrom: ReplannedFromSchema.nullable(),
});
export type TripStop = z.infer<typeof TripStopSchema>;

const StopCountsSchema = z.object({
  stops: z.int(),
  /** Stops still to be served: pending, en route or arrived. */
  pending: z.int(),
  delivered: z.int(),
  failed: z.int(),
  skipped: z.int(),
  /** Stops with a loading time that are not skipped. */
  loaded: z.int(),
  /** Stops still to be served whose site is missing or has no pin. */
  unpinned: z.int(),
});
export type StopCounts = z.infer<typeof StopCountsSchema>;

export const TripSummarySchema = z.object({
  id: uuid,
  date: calendarDate,
  status: z.enum(TRIP_STATUSES),
  publishedAt: text,
  truck: TruckRefSchema.nullable(),
  driver: EmployeeRefSchema.nullable(),
  notes: text,
  startedAt: text,
  completedAt: text,
  vehicleClass: z.enum(VEHICLE_CLASSES).nullable(),
  loads: z.number(),
  /** Null means no limit. */
  capacityLoads: z.number().nullable(),
  counts: StopCountsSchema,
  completeness: z.number().nullable(),
});
export type TripSummary = z.infer<typeof TripSummarySchema>;

/** What a trip behind a loading gate waits for: the loader, the branch manager, or the driver's own check. */
export const LOADING_GATES = ["awaiting_loader", "discrepancy", "ready"] as const;
export type LoadingGate = (typeof LOADING_GATES)[number];

export const TripDetailSchema = TripSummarySchema.extend({
  loadingCheck: LoadingCheckSchema.optional(),
  loadingGate: z.enum(LOADING_GATES).optional(),
  loadingTiming: z.object({ startedAt: utcDateTime, finishedAt: utcDateTime.nullable() }).optional(),
  stops: z.array(TripStopSchema).max(TRIP_STOPS_MAX),
  /** Ids of the stops as they go onto the truck. */
  loadOrder: z.array(uuid).max(TRIP_STOPS_MAX),
  /** Whether the stops were put in another order after the loading order was set. */
  loadOrderChanged: z.boolean(),
  origin: OriginLocationSchema.nullable(),
});
export type TripDetail = z.infer<typeof TripDetailSchema>;

export const TripsQuerySchema = z.object({ date: calendarDate.optional() });
export type TripsQuery = z.infer<typeof TripsQuerySchema>;
export { TripsQuerySchema as DriverTripsQuerySchema };

export const TripsSchema = z.object({ date: calendarDate, trips: z.array(TripSummarySchema).max(100) });
export type Trips = z.infer<typeof TripsSchema>;

/** A driver's trips of one date. */
export const DriverTripsSchema = z.object({
  /** Whether the driver is available on that date, as last declared. */
  availableForDispatch: z.boolean().nullish(),
  dutyEnded: z.boolean().optional(),
  /** Whether the driver shares the position through duty shifts, not trip by trip. */
  dispatchDutyRequired: z.boolean().optional(),
  date: calendarDate,
  trips: z.array(TripDetailSchema).max(10),
  dispatchPhone: text,
});
export type DriverTrips = z.infer<typeof DriverTripsSchema>;

export const DriverAvailabilitySchema = z.strictObject({ date: calendarDate, available: z.boolean() });
export type DriverAvailability = z.infer<typeof DriverAvailabilitySchema>;
