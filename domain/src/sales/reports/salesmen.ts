/*
 * Checks the queries about salesmen and describes two answers: the overview of the team and one
 * salesman's visits on one day. The overview measures the team and each salesman with the same
 * `activityOverTime` fields, so they can be compared directly. A salesman is named by a key that
 * starts with `employee:` or `unmatched:`.
 */
import * as z from "zod";
import { calendarDate, count, queryNumber, utcDateTime, uuid } from "../../fields.ts";

/**
 * The choices are strings, so "3" passes and the number 3 doesn't; the `months` of the answer is a
 * number.
 */
export const SalesmenQuerySchema = z.object({ months: z.enum(["1", "3", "6", "12"]).default("3") });
export type SalesmenQuery = z.infer<typeof SalesmenQuerySchema>;

/**
 * Both limits are included: 2000 and 2100 pass.
 */
export const ContributionYearQuerySchema = z.object({ year: queryNumber(z.int().min(2000).max(2100)) });
export type ContributionYearQuery = z.infer<typeof ContributionYearQuerySchema>;

/** An employee by id, or somebody of the visit log who is linked to none. */
export const SalesmanKeySchema = z.object({
  key: z.string().regex(/^(?:employee:[0-9a-f-]{36}|unmatched:[0-9a-f]{32})$/),
});
export type SalesmanKey = z.infer<typeof SalesmanKeySchema>;

export const SalesmanDayQuerySchema = z.object({ date: calendarDate });
export type SalesmanDayQuery = z.infer<typeof SalesmanDayQuerySchema>;

/**
 * The rates may be null, but `visitsPerActiveDay` may not. Zod refuses NaN as a number, so a
 * window with no active days needs a real value there, not the result of 0 / 0.
 */
const activity = z.object({
  visits: count,
  uniqueCustomers: count,
  activeDays: count,
  visitsPerActiveDay: z.number(),
  deals: count,
  /** Visits that say whether a deal was made. */
  dealResponses: count,
  dealRate: z.number().nullable(),
  quotationCount: count,
  quotationRate: z.number().nullable(),
  satisfied: count,
  satisfactionResponses: count,
  satisfactionRate: z.number().nullable(),
});

/** A window, the one before it and the last twelve weeks. */
const activityOverTime = z.object({
  current: activity,
  previous: activity,
  visitChange: z.int(),
  visitChangePct: z.number().nullable(),
  weekly: z.array(z.object({ week: calendarDate, visits: z.int() })).length(12),
  topDistricts: z.array(
    z.object({ district: z.string(), districtEn: z.string().nullish(), visits: z.int() }),
  ),
});

/**
 * Any string passes as `key` here, but it must fit `SalesmanKeySchema` to be accepted as a
 * parameter.
 */
export const SalesmanSchema = activityOverTime.extend({
  key: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  unmatched: z.boolean(),
  former: z.boolean(),
  lastVisitDate: calendarDate.nullable(),
});
export type Salesman = z.infer<typeof SalesmanSchema>;

/**
 * `weekly` has exactly twelve entries for the team and for each salesman, so a week without visits
 * must be listed with 0 and not left out.
 */
export const SalesmenSchema = z.object({
  generatedAt: utcDateTime,
  /** Whether the viewer has an employee record. */
  employeeLinked: z.boolean().optional(),
  months: z.number(),
  period: z.object({ start: calendarDate, end: calendarDate, previousStart: calendarDate }),
  team: activityOverTime,
  salesmen: z.array(SalesmanSchema),
});
export type Salesmen = z.infer<typeof SalesmenSchema>;

/**
 * In `deal` and `satisfied`, null is an answer that is missing and false is a "no". Notes longer
 * than 200 characters fail the whole day, so they must be cut beforehand.
 */
export const SalesmanDaySchema = z.object({
  key: z.string(),
  date: calendarDate,
  visits: z.array(
    z.object({
      id: uuid,
      time: z.string().nullable(),
      customerNo: z.string().nullable(),
      customerName: z.string().nullable(),
      customerNameEn: z.string().nullish(),
      location: z.object({ lat: z.number(), lng: z.number() }).nullable(),
      district: z.string().nullable(),
      districtEn: z.string().nullish(),
      deal: z.boolean().nullable(),
      satisfied: z.boolean().nullable(),
      quotationNo: z.string().nullable(),
      invoiceNo: z.string().nullable(),
      visitType: z.string().nullable(),
      purpose: z.string().nullable(),
      notes: z.string().max(200).nullable(),
    }),
  ),
});
export type SalesmanDay = z.infer<typeof SalesmanDaySchema>;
