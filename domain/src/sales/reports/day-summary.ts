/*
 * Shapes two related answers: the summary of a day beside a comparison day, and the paged list of
 * delivery stops behind its delivery counts. Each part of the summary can be null by itself, so a
 * reader has to check sales, receipts, overdue, deliveries and uploads separately. Both answers
 * use the same set of delivery counts.
 */
import * as z from "zod";
import { STOP_STATUSES } from "../../delivery/vocabulary.ts";
import { calendarDate, count, utcDateTime, uuid } from "../../fields.ts";
import { IMPORT_TYPES } from "../../foundation/vocabularies.ts";

/**
 * Branches beyond the sixth don't appear in the list; their net sales go into otherNetExcl.
 */
export const DAY_BRANCHES_MAX = 6;
export const DAY_DELIVERY_PAGE_SIZE = 25;

/**
 * The date may be left out, but an unknown parameter is refused.
 */
export const DaySummaryQuerySchema = z.strictObject({ date: calendarDate.optional() });
export type DaySummaryQuery = z.infer<typeof DaySummaryQuerySchema>;

/**
 * Shared by the summary and the stop list, so a count added here becomes required in both.
 */
const deliveries = z.object({
  trips: count,
  stops: count,
  delivered: count,
  failed: count,
  skipped: count,
  open: count,
});

/**
 * The limit follows IMPORT_TYPES and grows when a type is added there.
 */
const imports = z.array(z.enum(IMPORT_TYPES)).max(IMPORT_TYPES.length);

/** The business of one day beside that of another; a part without data is null. */
export const DaySummarySchema = z.object({
  day: calendarDate,
  compareDay: calendarDate,
  generatedAt: utcDateTime,
  sales: z
    .object({
      latestDay: calendarDate.nullable(),
      earliestDay: calendarDate.nullable(),
      invoices: count,
      returns: count,
      netExcl: z.number(),
      customers: count,
      compareNetExcl: z.number(),
      branches: z
        .array(
          z.object({
            branchCode: z.string().nullable(),
            branchName: z.string().nullable(),
            branchNameEn: z.string().nullish(),
            invoices: count,
            netExcl: z.number(),
          }),
        )
        .max(DAY_BRANCHES_MAX),
      /** The net sales of the branches that are not listed. */
      otherNetExcl: z.number(),
      /** Whether the viewer sees less than the whole firm. */
      scoped: z.boolean(),
    })
    .nullable(),
  receipts: z
    .object({
      latestDay: calendarDate.nullable(),
      amount: z.number(),
      customers: z.number(),
      cash: z.number(),
      vouchers: count,
      compareAmount: z.number(),
    })
    .nullable(),
  overdue: z
    .object({
      asOf: calendarDate.nullable(),
      due: z.number(),
      customers: count,
      over90: z.number(),
      /** Customers over their credit limit. */
      overLimit: count,
    })
    .nullable(),
  deliveries: deliveries.nullable(),
  uploads: z.object({ overdue: imports, today: imports }).nullable(),
});
export type DaySummary = z.infer<typeof DaySummarySchema>;

export const DayDeliveryStopsQuerySchema = z.object({
  date: calendarDate,
  /** The last stop of the page before. */
  after: uuid.optional(),
});
export type DayDeliveryStopsQuery = z.infer<typeof DayDeliveryStopsQuerySchema>;

/**
 * To read on, pass nextCursor as after with the same date; null means there is no cursor to
 * follow. The totals stand apart from the rows, of which a page has at most 25.
 */
export const DayDeliveryStopsSchema = z.object({
  date: calendarDate,
  totals: deliveries,
  rows: z
    .array(
      z.object({
        stopId: uuid,
        tripId: uuid,
        sequence: z.int(),
        status: z.enum(STOP_STATUSES),
        originCode: z.string().nullable(),
      }),
    )
    .max(DAY_DELIVERY_PAGE_SIZE),
  nextCursor: uuid.nullable(),
});
export type DayDeliveryStops = z.infer<typeof DayDeliveryStopsSchema>;
