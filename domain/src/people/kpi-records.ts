import * as z from "zod";
import { REPORT_EVIDENCE_ITEMS } from "../delivery/vocabulary.ts";
import { looseDate } from "../fields.ts";
import { SALES_PERIODS, SalesReturnAttributionSchema } from "../sales/reports/sales-figures.ts";
import { EMPLOYEE_ROLE_VALUES } from "./employees.ts";
import {
  KpiSalesFiguresSchema,
  KpiSalesSchema,
  KpiTrendPointSchema,
  KpiVisitsSchema,
  KpiWindowSchema,
  KpiWindowsSchema,
  SavedQuotationActivitySchema,
} from "./kpi-figures.ts";
import { KPI_BANDS, KPI_COMPONENT_KEYS, KPI_TRACKS } from "./kpi-scoring.ts";

/** Names one person of the board: an employee by id, or a salesman of the ERP who is no employee by code. */
export const KpiKeySchema = z.object({
  key: z.string().regex(/^(?:employee:[0-9a-f-]{36}|rep:[^/]{1,32})$/),
});
export type KpiKey = z.infer<typeof KpiKeySchema>;

export const KpiComponentSchema = z.object({
  key: z.enum(KPI_COMPONENT_KEYS),
  weight: z.number(),
  value: z.number().nullable(),
  adjusted: z.number().nullable(),
  percentile: z.number().nullable(),
  teamMedian: z.number().nullable(),
});
export type KpiComponent = z.infer<typeof KpiComponentSchema>;

export const KpiDeliverySchema = z.object({
  trips: z.int(),
  completedTrips: z.int(),
  activeDays: z.int(),
  stops: z.int(),
  attempted: z.int(),
  delivered: z.int(),
  failed: z.int(),
  skipped: z.int(),
  partial: z.int(),
  successPct: z.number().nullable(),
  completeStops: z.int(),
  waivedStops: z.int(),
  evidenceCompletePct: z.number().nullable(),
  stopsPerDay: z.number().nullable(),
  previous: z
    .object({ attempted: z.int(), delivered: z.int(), successPct: z.number().nullable() })
    .nullable(),
  /** Deliveries by week. */
  trend: z.array(z.object({ week: looseDate, delivered: z.int() })),
});
export type KpiDelivery = z.infer<typeof KpiDeliverySchema>;

const salesOverTime = {
  current: KpiSalesFiguresSchema,
  previous: KpiSalesFiguresSchema.nullable(),
  growthPct: z.number().nullable(),
  trend: z.array(KpiTrendPointSchema),
};

export const KpiBranchSchema = z.object({
  locationCode: z.string(),
  locationNameAr: z.string(),
  locationNameEn: z.string(),
  ...salesOverTime,
});
export type KpiBranch = z.infer<typeof KpiBranchSchema>;

export const KPI_NOT_RANKED = [
  "former",
  "new",
  "too_little",
  "missing_cost",
  "few_peers",
  "not_measured",
  "no_activity",
] as const;

export const KPI_FORMER_REASONS = ["inactive", "onyx_inactive", "no_recent_sales"] as const;

export const KpiPersonSchema = z.object({
  key: z.string(),
  employeeCode: z.string().nullable(),
  /** The person's codes in the ERP. */
  onyxCodes: z.array(z.string()),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  role: z.enum(EMPLOYEE_ROLE_VALUES),
  branchCode: z.string().nullable(),
  track: z.enum(KPI_TRACKS),
  status: z.enum(["current", "former"]),
  formerReason: z.enum(KPI_FORMER_REASONS).nullable(),
  /** Whether no employee record belongs to the person. */
  unlinked: z.boolean(),
  ranking: z.object({
    score: z.number().nullable(),
    band: z.enum(KPI_BANDS).nullable(),
    rank: z.int().nullable(),
    of: z.int().nullable(),
    notRanked: z.enum(KPI_NOT_RANKED).nullable(),
  }),
  components: z.array(KpiComponentSchema),
  visits: KpiVisitsSchema.nullish(),
  sales: KpiSalesSchema.nullable(),
  delivery: KpiDeliverySchema.nullable(),
  branch: KpiBranchSchema.nullable(),
});
export type KpiPerson = z.infer<typeof KpiPersonSchema>;

/** The board of everybody whom the viewer may see. */
export const TeamKpisSchema = z.object({
  generatedAt: z.string(),
  period: z.enum(SALES_PERIODS),
  viewer: z.enum(["all", "branch", "self"]),
  /** Whether the viewer has an employee record. */
  employeeLinked: z.boolean(),
  sales: KpiWindowSchema.extend({
    available: z.boolean(),
    dataAsOf: looseDate.nullable(),
    previousAvailable: z.boolean(),
    returnAttribution: SalesReturnAttributionSchema.nullish(),
  }).nullable(),
  activity: KpiWindowSchema,
  team: z.object({
    sales: z.object({ ranked: z.int(), ...salesOverTime }).nullable(),
    delivery: z
      .object({
        ranked: z.int(),
        drivers: z.int(),
        attempted: z.int(),
        delivered: z.int(),
        successPct: z.number().nullable(),
        evidenceCompletePct: z.number().nullable(),
      })
      .nullable(),
  }),
  people: z.array(KpiPersonSchema),
});
export type TeamKpis = z.infer<typeof TeamKpisSchema>;

const customer = z.object({
  customerNo: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
});

export const EmployeeKpiDetailSchema = z.object({
  savedQuotationActivity: SavedQuotationActivitySchema.nullish(),
  generatedAt: z.string(),
  period: z.enum(SALES_PERIODS),
  windows: KpiWindowsSchema.optional(),
  salesDataAsOf: looseDate.nullish(),
  returnAttribution: SalesReturnAttributionSchema.nullish(),
  person: KpiPersonSchema,
  categories: z.array(
    z.object({
      category: z.string().nullable(),
      netExcl: z.number(),
      sharePct: z.number().nullable(),
      teamNetExcl: z.number(),
      shareOfTeamPct: z.number().nullable(),
    }),
  ),
  customers: z.object({
    top: z.array(customer.extend({ netExcl: z.number(), sharePct: z.number().nullable() })),
    won: z.array(customer.extend({ netExcl: z.number() })),
    lost: z.array(customer.extend({ previousNetExcl: z.number() })),
  }),
  aging: z
    .object({
      asOf: looseDate,
      customers: z.int(),
      balance: z.number(),
      d0To30: z.number(),
      d31To60: z.number(),
      d61To90: z.number(),
      d91To120: z.number(),
      over120: z.number(),
    })
    .nullable(),
  deliveries: z
    .object({
      failures: z.array(z.object({ reason: z.string(), count: z.int() })),
      missingEvidence: z.array(z.object({ item: z.enum(REPORT_EVIDENCE_ITEMS), count: z.int() })),
    })
    .nullable(),
});
export type EmployeeKpiDetail = z.infer<typeof EmployeeKpiDetailSchema>;
