/*
 * Describes what a representative can learn of one customer: the account, past visits, engagement,
 * nearby customers and sales. The parts are separate, so one can be empty while the others are
 * filled. Sales depend on `available`: when it is false no other sales field is required, so a
 * reader must test it before using the figures. Up to eight neighbours are listed, none farther
 * than 3 km.
 */
import * as z from "zod";
import { calendarDate, count, latitude, longitude, offsetDateTime, uuid, yearMonth } from "../../fields.ts";
import { CustomerEngagementSchema } from "../../foundation/catalogue-records.ts";
import { CUSTOMER_STATUSES } from "../../foundation/vocabularies.ts";
import { CustomerSalesSchema } from "../reports/customer-sales.ts";
import { customerFields, nearbyCustomerFields } from "./customer-fields.ts";
import { UNHAPPY_REASONS, VISIT_NEXT_STEPS, VISIT_OUTCOMES } from "./visit-vocabulary.ts";

/**
 * The number is text, so leading zeros survive: "0007" stays "0007".
 */
export const CustomerInsightsParamsSchema = z.object({ customerNo: z.string().min(1).max(32) });
export type CustomerInsightsParams = z.infer<typeof CustomerInsightsParamsSchema>;

/** What was recorded of one past visit. */
export const CustomerVisitFeedbackSchema = z.object({
  outcomeText: z.string().nullable(),
  outcomeCode: z.enum(VISIT_OUTCOMES).nullable(),
  satisfied: z.boolean().nullable(),
  unhappyReason: z.enum(UNHAPPY_REASONS).nullable(),
  unhappyNote: z.string().nullable(),
  nextAction: z.string().nullable(),
  nextActionCode: z.enum(VISIT_NEXT_STEPS).nullable(),
  nextActionDate: calendarDate.nullable(),
  hadPriceComplaint: z.boolean().nullable(),
});
export type CustomerVisitFeedback = z.infer<typeof CustomerVisitFeedbackSchema>;

/**
 * The account fields may be null but must be present; `status` must be one of the known statuses.
 */
const customer = z.object({
  ...customerFields,
  group: z.string().nullable(),
  type: z.string().nullable(),
  status: z.enum(CUSTOMER_STATUSES),
  city: z.string().nullable(),
  mobile: z.string().nullable(),
  location: z.object({ lat: latitude, lng: longitude }).nullable(),
});

/**
 * A name is required but the employee id may be null, so the id alone can't tell two salesmen
 * apart.
 */
const salesman = z.object({ employeeId: uuid.nullable(), name: z.string(), nameEn: z.string().nullish() });

/**
 * `total` may exceed the timeline, which stops at 50 visits. `monthly` needs exactly twelve
 * entries, so a month without visits is sent with a count of 0. In `bySalesman` the count starts
 * at 1: a salesman without visits is left out. `lastVisitAt` and `daysSinceLastVisit` may be null,
 * as for a customer who was never visited.
 */
const visits = z.object({
  total: count,
  last90: count,
  lastVisitAt: offsetDateTime.nullable(),
  daysSinceLastVisit: count.nullable(),
  avgDaysBetweenVisits: z.number().min(0).nullable(),
  bySalesman: z.array(salesman.extend({ count: z.int().positive(), lastAt: offsetDateTime })),
  /** The latest visits. */
  timeline: z
    .array(
      z.object({
        id: uuid.optional(),
        at: offsetDateTime,
        salesman: salesman.nullable(),
        outcome: z.enum(["deal", "no_deal"]).nullable(),
        notes: z.string().nullable(),
        feedback: CustomerVisitFeedbackSchema.optional(),
      }),
    )
    .max(50),
  monthly: z.array(z.object({ month: yearMonth, count })).length(12),
});

/** One customer around a visit: account, visits, engagement, neighbours and sales. */
export const CustomerInsightsSchema = z.object({
  customer,
  visits,
  engagement: z.object({
    status: CustomerEngagementSchema,
    score: z.int().min(0).max(100),
  }),
  nearby: z
    .array(
      z.object({
        ...nearbyCustomerFields,
        lat: z.number().nullable(),
        lng: z.number().nullable(),
        group: z.string().nullable(),
        daysSinceLastVisit: count.nullable(),
        lastVisitAt: offsetDateTime.nullable(),
      }),
    )
    .max(8),
  sales: z.discriminatedUnion("available", [z.object({ available: z.literal(false) }), CustomerSalesSchema]),
  generatedAt: offsetDateTime,
});
export type CustomerInsights = z.infer<typeof CustomerInsightsSchema>;
