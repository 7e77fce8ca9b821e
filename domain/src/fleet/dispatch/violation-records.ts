/*
 * Defines the zod schemas for traffic violations, and each exported schema also yields its
 * TypeScript type, so the two can't drift apart. What clients send is parsed by strict objects,
 * which refuse unknown keys; the server's answers use plain objects, which drop them. Small field
 * schemas at the top are shared by both sides. The lists of statuses, charges and urgencies come
 * from `violations.ts`, which in return needs only a type from here.
 */
import * as z from "zod";
import { EmployeeRefSchema, TruckRefSchema } from "../../delivery/trips.ts";
import { calendarDate, offsetDateTime, trimmedText, utcDateTime, uuid, yearMonth } from "../../fields.ts";
import { MAX_INSTALMENTS } from "./violation-instalments.ts";
import { VIOLATION_NOTICE_KINDS } from "./violation-notice.ts";
import {
  VIOLATION_ATTRIBUTIONS,
  VIOLATION_CHARGES,
  VIOLATION_STATUSES,
  VIOLATION_URGENCIES,
} from "./violations.ts";

/**
 * Nullable but not optional: the key must be there, with null for an unknown value.
 */
const text = z.string().nullable();
/**
 * Also refuses a missing key. Input schemas that allow one add `.default(null)` or `.optional()`
 * themselves.
 */
const day = calendarDate.nullable();
/**
 * Whatever the shared reference asks of `id`, here it must be a UUID.
 */
const employee = EmployeeRefSchema.extend({ id: uuid });
const vehicle = TruckRefSchema.extend({ id: uuid });

/** An amount that somebody typed into a form. Amounts in the server's answers aren't checked again. */
const amountText = z.string().regex(/^\d{1,8}(\.\d{1,2})?$/);
/**
 * Trimming comes before the pattern, so " 123456789 " passes and comes out bare. `\d` takes only
 * the digits 0 to 9, so a number in Arabic digits is refused. It stays a string, which keeps
 * leading zeros.
 */
const violationNumber = z
  .string()
  .trim()
  .regex(/^\d{6,15}$/);
/**
 * Shared by a new violation and a vehicle's plate, so a change of the limits affects both.
 */
const plateText = trimmedText(2, 24);

/**
 * The amount stays a string, so parsing can't round it; code that adds up instalments has to
 * convert it first. `recoveredOn` is null until the instalment is recovered.
 */
export const ViolationInstalmentSchema = z.object({
  id: uuid,
  seq: z.int(),
  dueMonth: yearMonth,
  amount: z.string(),
  recoveredOn: day,
});
export type ViolationInstalment = z.infer<typeof ViolationInstalmentSchema>;

/**
 * Readers must expect null even for `occurredAt` and `plate`, which the form for a new violation
 * requires. Days are calendar dates without a time, which lets `violationUrgency` compare them as
 * strings.
 */
export const TrafficViolationSchema = z.object({
  id: uuid,
  violationNo: z.string(),
  description: text,
  occurredAt: offsetDateTime.nullable(),
  city: text,
  plate: text,
  vehicle: vehicle.nullable(),
  amount: z.string(),
  status: z.enum(VIOLATION_STATUSES),
  objectionBy: day,
  objectionClosedOn: day,
  payBy: day,
  /** Like the urgency, as of the day of the answer. */
  nextDeadline: day,
  urgency: z.enum(VIOLATION_URGENCIES),
  driver: employee.nullable(),
  attribution: z.enum(VIOLATION_ATTRIBUTIONS).nullable(),
  notifiedAt: utcDateTime.nullable(),
  readAt: utcDateTime.nullable(),
  chargeTo: z.enum(VIOLATION_CHARGES).nullable(),
  recoveredOn: day,
  instalments: z.array(ViolationInstalmentSchema),
  recoveredAmount: z.string(),
  paidOn: day,
  paidAmount: text,
  paymentReference: text,
  notes: text,
  createdAt: utcDateTime,
});
export type TrafficViolation = z.infer<typeof TrafficViolationSchema>;

export const FleetVehicleSchema = vehicle.extend({
  plate: text,
  vehicleClass: text,
  isActive: z.boolean(),
  /** Who has the vehicle now. */
  holder: employee.nullable(),
  holderSince: utcDateTime.nullable(),
  usualDriver: employee.nullable(),
  trackerUnitId: z.int().nullable(),
});
export type FleetVehicle = z.infer<typeof FleetVehicleSchema>;

/**
 * Extends the employee, so the figures stand beside the driver's `id` and not in an object of
 * their own.
 */
export const ViolationDriverSummarySchema = employee.extend({
  recentCount: z.int(),
  recentAmount: z.string(),
  recentSpeeding: z.int(),
  openCount: z.int(),
  owedAmount: z.string(),
  repeat: z.boolean(),
});
export type ViolationDriverSummary = z.infer<typeof ViolationDriverSummarySchema>;

/**
 * `today` is the day the answer goes by: urgencies and next deadlines hold for that day and go
 * stale after it. Each deduction is an instalment with its violation's id and number added, and
 * its `employee` can't be null, although the `driver` of a violation can.
 */
export const TrafficViolationsSchema = z.object({
  today: calendarDate,
  totals: z.object({
    openCount: z.int(),
    openAmount: z.string(),
    overdueCount: z.int(),
    dueSoonCount: z.int(),
    unassignedCount: z.int(),
    owedAmount: z.string(),
    paidThisYear: z.string(),
    deductionsDue: z.string(),
  }),
  deductions: z.array(
    ViolationInstalmentSchema.extend({
      violationId: uuid,
      violationNo: z.string(),
      count: z.int(),
      employee,
      late: z.boolean(),
    }),
  ),
  violations: z.array(TrafficViolationSchema),
  drivers: z.array(ViolationDriverSummarySchema),
  vehicles: z.array(FleetVehicleSchema),
  staff: z.array(employee),
});
export type TrafficViolations = z.infer<typeof TrafficViolationsSchema>;

/** A message of the traffic authority, to be read and filed, or only read. */
export const ViolationNoticeInputSchema = z.strictObject({
  text: trimmedText(10, 2000),
  receivedOn: calendarDate,
  preview: z.boolean().default(false),
});
/**
 * The type after parsing: `preview` is a plain boolean here, although a request may leave it out.
 */
export type ViolationNoticeInput = z.infer<typeof ViolationNoticeInputSchema>;

/**
 * `occurredAt` is any text here, without the check for an offset that a violation's own time gets.
 * Nothing ties `violation` to `outcome`, so readers have to check it for null themselves.
 */
export const ViolationNoticeResultSchema = z.object({
  kind: z.enum(VIOLATION_NOTICE_KINDS),
  violationNo: text,
  description: text,
  occurredAt: text,
  city: text,
  plate: text,
  amount: text,
  objectionBy: day,
  objectionClosedOn: day,
  payBy: day,
  outcome: z.enum(["created", "updated", "preview"]),
  violation: TrafficViolationSchema.nullable(),
});
export type ViolationNoticeResult = z.infer<typeof ViolationNoticeResultSchema>;

/**
 * The defaults make a missing key and an explicit null come out the same, so parsed input has all
 * eight keys. The amount needs one to eight digits and at most two decimals: "150" and
 * "99999999.99" pass, "150.505" doesn't.
 */
export const TrafficViolationCreateSchema = z.strictObject({
  violationNo: violationNumber,
  description: trimmedText(0, 300).nullable().default(null),
  occurredAt: offsetDateTime,
  city: trimmedText(0, 60).nullable().default(null),
  plate: plateText,
  amount: amountText,
  objectionBy: day.default(null),
  payBy: day.default(null),
});
export type TrafficViolationCreate = z.infer<typeof TrafficViolationCreateSchema>;

/** A change to a violation. Nobody can set the status to "paid", since only a payment does that. */
export const TrafficViolationUpdateSchema = z.strictObject({
  driverId: uuid.nullish(),
  chargeTo: z.enum(VIOLATION_CHARGES).nullish(),
  status: z.enum(VIOLATION_STATUSES).exclude(["paid"]).optional(),
  recoveredOn: day.optional(),
  objectionBy: day.optional(),
  payBy: day.optional(),
  notes: trimmedText(0, 500).nullish(),
});
/**
 * No defaults are filled in here, so code that applies a change sees undefined for a missing key
 * and null for one sent as null. `status` may be left out but not be null.
 */
export type TrafficViolationUpdate = z.infer<typeof TrafficViolationUpdateSchema>;

/** One payment for several violations. */
export const TrafficViolationPaymentSchema = z.strictObject({
  violationIds: z.array(uuid).min(1).max(50),
  paidOn: calendarDate,
  reference: trimmedText(3, 40),
});
/**
 * The one day and the one reference hold for all the listed violations, of which there are 1 to
 * 50.
 */
export type TrafficViolationPayment = z.infer<typeof TrafficViolationPaymentSchema>;

/** Null clears the plate. */
export const VehiclePlateSchema = z.strictObject({ plate: plateText.nullable() });
/**
 * An empty object is refused, so a plate is cleared only by an explicit null.
 */
export type VehiclePlate = z.infer<typeof VehiclePlateSchema>;

/** Null when the vehicle is taken back. */
export const VehicleHandoverSchema = z.strictObject({
  employeeId: uuid.nullable(),
  at: offsetDateTime.optional(),
});
/**
 * `employeeId` must be present even when null, so a forgotten key isn't taken for a return of the
 * vehicle.
 */
export type VehicleHandover = z.infer<typeof VehicleHandoverSchema>;

export const ViolationInstalmentPlanSchema = z.strictObject({
  months: z.int().min(1).max(MAX_INSTALMENTS),
  startMonth: yearMonth,
});
export type ViolationInstalmentPlan = z.infer<typeof ViolationInstalmentPlanSchema>;

/** Null undoes the recovery. */
export const ViolationInstalmentRecoverySchema = z.strictObject({ recoveredOn: day });
export type ViolationInstalmentRecovery = z.infer<typeof ViolationInstalmentRecoverySchema>;
