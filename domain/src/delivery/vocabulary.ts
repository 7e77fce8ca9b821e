export const TRIP_STATUSES = ["planned", "in_progress", "completed", "cancelled"] as const;
export type TripStatus = (typeof TRIP_STATUSES)[number];

export const STOP_STATUSES = ["pending", "en_route", "arrived", "delivered", "failed", "skipped"] as const;
export type StopStatus = (typeof STOP_STATUSES)[number];

/** The states in which a stop is still to be served. */
export const OPEN_STOP_STATUSES: readonly StopStatus[] = ["pending", "en_route", "arrived"];

export const ORIGIN_KINDS = ["warehouse", "branch"] as const;
export type OriginKind = (typeof ORIGIN_KINDS)[number];

export const VEHICLE_CLASSES = ["truck_6m", "truck_small", "pickup", "sedan"] as const;
export type VehicleClass = (typeof VEHICLE_CLASSES)[number];

/** The size of a stop in truck loads. */
export type StopSize = 0.5 | 1 | 2 | 3;
/** A record may say any size, so `includes` takes any number. */
export const STOP_SIZES: readonly StopSize[] & Pick<readonly number[], "includes"> = [0.5, 1, 2, 3];

export const INVOICE_MATCHES = ["customer", "other_customer", "not_imported"] as const;
export type InvoiceMatch = (typeof INVOICE_MATCHES)[number];

export const PROJECT_STATUSES = ["active", "closed"] as const;
export type ProjectStatus = (typeof PROJECT_STATUSES)[number];

export const CONTACT_ROLES = [
  "customer",
  "site_engineer",
  "guard",
  "storekeeper",
  "receiver",
  "other",
] as const;
export type ContactRole = (typeof CONTACT_ROLES)[number];

/** Who or what set a site's map pin. */
export const PIN_SOURCES = ["dispatch", "driver", "geocode", "salesman", "gps", "map", "shared"] as const;
export type PinSource = (typeof PIN_SOURCES)[number];

/** In the order of a trip's life; `trip.` concerns the whole trip, `stop.` one stop. */
export const TRIP_EVENT_TYPES = [
  "trip.load_issue",
  "stop.loaded",
  "stop.load_waived",
  "trip.started",
  "stop.en_route",
  "stop.arrived",
  "stop.delivered",
  "stop.failed",
  "trip.completed",
] as const;
export type TripEventType = (typeof TRIP_EVENT_TYPES)[number];

export const PHOTO_STAGES = ["loading", "delivery", "failure"] as const;
export type PhotoStage = (typeof PHOTO_STAGES)[number];

export const STOP_FAILURE_REASONS = [
  "customer_absent",
  "no_receiver",
  "site_closed",
  "wrong_address",
  "no_access",
  "curb_blocked",
  "asked_inside",
  "refused",
  "damaged",
  "other",
] as const;
export type StopFailureReason = (typeof STOP_FAILURE_REASONS)[number];

/** Why a stop was loaded without a loading photo. */
export const LOAD_WAIVER_REASONS = ["camera_unavailable", "loaded_by_others", "other"] as const;
export type LoadWaiverReason = (typeof LOAD_WAIVER_REASONS)[number];

export const NO_PHOTO_REASONS = ["camera_unavailable", "photo_not_allowed", "other"] as const;
export type NoPhotoReason = (typeof NO_PHOTO_REASONS)[number];

export const NO_SIGNATURE_REASONS = ["receiver_refused_to_sign", "receiver_unable_to_sign", "other"] as const;
export type NoSignatureReason = (typeof NO_SIGNATURE_REASONS)[number];

/** Why the server did not apply a trip event. */
export const EVENT_SKIP_REASONS = [
  "load_check_required",
  "duplicate",
  "stop_closed",
  "trip_not_started",
  "trip_closed",
  "already_started",
  "already_loaded",
  "already_arrived",
  "stop_moved",
] as const;
export type EventSkipReason = (typeof EVENT_SKIP_REASONS)[number];

/** The proof items of a stop. */
export const EVIDENCE_ITEMS = [
  "loading",
  "arrival_gps",
  "delivery_gps",
  "delivery_photo",
  "receiver",
  "signature",
] as const;
export type EvidenceItem = (typeof EVIDENCE_ITEMS)[number];

export const REPORT_EVIDENCE_ITEMS = [...EVIDENCE_ITEMS, "invoice"] as const;
export type ReportEvidenceItem = (typeof REPORT_EVIDENCE_ITEMS)[number];

export const EVIDENCE_STATES = ["done", "waived", "missing"] as const;
export type EvidenceState = (typeof EVIDENCE_STATES)[number];

/** Truck loads a vehicle of each class carries unless its own record says otherwise; null means no limit. */
export const DEFAULT_CAPACITY_LOADS: Readonly<Record<VehicleClass, number | null>> = {
  truck_6m: 3,
  truck_small: null,
  pickup: null,
  sedan: null,
};
export const DEFAULT_STOP_SIZE = 1 satisfies StopSize;

export const TRIP_STOPS_MAX = 60;
export const STOP_BATCH_MAX = 20;
export const INVOICE_SUGGEST_DAYS = 14;
export const EXCEPTION_DAYS = 14;
export const EXCEPTION_LIST_MAX = 50;

export const POD_PHOTO_MAX_BYTES = 5 * 1024 * 1024;
export const POD_PHOTOS_PER_STOP = 6;

/** Side of the square grid on which signatures are kept. */
export const SIGNATURE_BOX = 1000;
export const SIGNATURE_MAX_POINTS = 4000;
export const SIGNATURE_MAX_BYTES = 32 * 1024;

/** Worst accuracy of a delivery position that may become a site's pin. */
export const PIN_FROM_DELIVERY_MAX_ACCURACY_M = 100;

/** Largest difference between the phone's clock and the server's that is tolerated. */
export const CLOCK_SKEW_MS = 10 * 60_000;

export const EVIDENCE_REPORT_MAX_DAYS = 31;
export const STAGE_TWO_DAYS = 7;

/** Longest a trip's position sharing lasts, from the trip's start. */
export const TRIP_TRACKING_MAX_MS = 14 * 3_600_000;
/** A new trip position is recorded after this much time or this far from the last one. */
export const TRIP_POSITION_INTERVAL_MS = 60_000;
export const TRIP_POSITION_DISTANCE_METERS = 200;
export const TRIP_POSITION_RETENTION_MS = 30 * 86_400_000;
