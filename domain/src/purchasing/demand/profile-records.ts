import * as z from "zod";
import { count, yearMonth } from "../../fields.ts";
import { DEMAND_METHODS } from "../demand-basis.ts";
import { DEMAND_CLASSES } from "./vocabulary.ts";

const share = z.number().min(0).max(1);
const method = z.enum(DEMAND_METHODS);
const demandClass = z.enum(DEMAND_CLASSES);

const span = { firstMonth: yearMonth.nullable(), lastMonth: yearMonth.nullable(), months: count };
const documents = z.object({ count, ...span });

/** What the imported data covers. */
export const DemandCoverageSchema = z.object({
  movement: z.object({ ...span, items: count, rows: count }),
  invoices: documents,
  creditNotes: documents,
  /** `months` are the months for which each customer's lines are known. */
  lines: z.object({ count, documents: count, months: z.array(yearMonth) }),
  purchases: documents.extend({ lines: count }),
  items: z.object({
    total: count,
    active: count,
    withSales12m: count,
    withHistory24m: count,
    withCost: count,
    withCategory: count,
  }),
  customers: z.object({ total: count, withSales12m: count, withSites: count }),
});
export type DemandCoverage = z.infer<typeof DemandCoverageSchema>;

/** How far forecasts were from what then sold: errors as shares of all sales, and `mase` against a naive guess. */
export const ScoreSchema = z.object({
  wape: z.number(),
  bias: z.number(),
  /** The error against the sales before cleaning. */
  wapeRaw: z.number(),
  pairs: count,
  mase: z.number().nullish(),
  masePairs: count.optional(),
});
export type Score = z.infer<typeof ScoreSchema>;

export const MethodScoreSchema = ScoreSchema.extend({ method });
export type MethodScore = z.infer<typeof MethodScoreSchema>;

const finding = { pValue: share, qValue: share, candidate: z.boolean() };
const calendarMonths = z.array(z.int().min(1).max(12));

export const SeasonalCandidateSchema = z.object({
  key: z.string(),
  items: count,
  years: count,
  yearlyQty: z.number(),
  strength: z.number().nullable(),
  indices: z.array(z.number()).length(12).nullable(),
  peakMonths: calendarMonths,
  troughMonths: calendarMonths,
  ...finding,
});
export type SeasonalCandidate = z.infer<typeof SeasonalCandidateSchema>;

export const CalendarCandidateSchema = z.object({
  key: z.string(),
  feature: z.literal("ramadan"),
  items: count,
  years: count,
  /** Demand of a month within Ramadan against the same month outside it. */
  ratio: z.number(),
  ...finding,
});
export type CalendarCandidate = z.infer<typeof CalendarCandidateSchema>;

/** A change in `from` foretells one in `to`, `lag` months later. */
export const LagCandidateSchema = z.object({
  from: z.string(),
  to: z.string(),
  lag: z.int().positive(),
  correlation: z.number().min(-1).max(1),
  pairs: count,
  ...finding,
});
export type LagCandidate = z.infer<typeof LagCandidateSchema>;

export const CashAccountSchema = z.object({
  customerNo: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  documents: count,
  items: count,
  docShare: share,
  itemShare: share,
  hasSite: z.boolean(),
  reasons: z.array(z.enum(["volume", "name"])).min(1),
});
export type CashAccount = z.infer<typeof CashAccountSchema>;

const itemMonths = z.array(z.object({ itemCode: z.string(), months: z.array(yearMonth) }));

const concentration = z.object({
  months: count,
  items: count,
  median: share.nullable(),
  buckets: z.array(z.object({ from: share, to: z.number().min(0), count })),
  sample: z.array(z.object({ itemCode: z.string(), share, customers: count, total: z.number() })),
});

const stockOuts = z.object({
  months: count,
  itemMonths: count,
  items: count,
  itemsWithDemand: count,
  /** Months that sold although the books had no stock. */
  driftMonths: count,
  sample: itemMonths,
  longGaps: z.object({ items: count, itemMonths: count, sample: itemMonths }).optional(),
});

const cleaning = z.object({
  months: count,
  oneOffOrders: z.object({
    items: count,
    orders: count,
    excessQty: z.number(),
    invoicedQty: z.number(),
  }),
  spikes: z.object({ items: count, cappedQty: z.number() }),
});

const methods = z.object({
  pairs: count,
  engine: ScoreSchema,
  holdout: ScoreSchema,
  baseline: ScoreSchema,
  classes: z.array(
    z.object({ demandClass, items: count, chosen: method, scores: z.array(MethodScoreSchema) }),
  ),
  categoryChoices: z.array(
    z.object({
      demandClass,
      category: z.string(),
      method,
      wape: z.number(),
      classWape: z.number(),
      pairs: count,
    }),
  ),
  itemsByMethod: z.partialRecord(method, count),
});

/**
 * What one run found in the data and how it chose. `seasonal`, `calendar` and `leads` list all that was tested: show
 * only what is a `candidate`, since the rest may be chance. Runs of earlier versions lack the optional parts.
 */
export const DemandProfileSchema = z.object({
  engineVersion: z.string(),
  months: z.object({
    current: yearMonth,
    anchor: yearMonth,
    end: yearMonth,
    detail: z.array(yearMonth),
  }),
  coverage: DemandCoverageSchema,
  classes: z.object({
    months: count,
    counts: z.record(demandClass, count),
    volumeShare: z.record(demandClass, share),
  }),
  concentration,
  stockOuts,
  cleaning,
  cashAccounts: z.array(CashAccountSchema),
  seasonal: z.array(SeasonalCandidateSchema),
  calendar: z.array(CalendarCandidateSchema),
  leads: z.array(LagCandidateSchema),
  backtest: z.object({ months: count, end: yearMonth, scores: z.array(MethodScoreSchema), chosen: method }),
  methods: methods.optional(),
  rules: z.record(z.string(), z.record(z.string(), z.number())),
});
export type DemandProfile = z.infer<typeof DemandProfileSchema>;
