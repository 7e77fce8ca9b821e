import * as z from "zod";
import { count } from "../../fields.ts";
import { ledgerDay, movement, named, YearQuerySchema } from "./report-forms.ts";

export const PARTY_TYPES = ["customer", "supplier"] as const;
export const PartyTypeSchema = z.enum(PARTY_TYPES);
export type PartyType = z.infer<typeof PartyTypeSchema>;

const partyQuery = (party: PartyType) =>
  z.object({ party: PartyTypeSchema.default(party), asOf: ledgerDay.optional() });

/** `snapshots` are the days for which there are figures. */
const snapshot = { party: PartyTypeSchema, asOf: ledgerDay.nullable(), snapshots: z.array(ledgerDay) };
const party = { code: z.string(), ...named };

export const AgingQuerySchema = partyQuery("customer");
export type AgingQuery = z.infer<typeof AgingQuerySchema>;

/** A balance, parted by how many days ago each amount came about. */
const ages = {
  balance: z.number(),
  d0To30: z.number(),
  d31To60: z.number(),
  d61To90: z.number(),
  d91To120: z.number(),
  over120: z.number(),
  due: z.number(),
};

export const AgingSchema = z.object({
  ...snapshot,
  totals: z.object({ ...ages, parties: count }),
  items: z.array(
    z.object({
      ...ages,
      ...party,
      salesmanCode: z.string().nullable(),
      creditLimit: z.number().nullable(),
      overLimit: z.boolean(),
    }),
  ),
});
export type Aging = z.infer<typeof AgingSchema>;

export const PartyBalancesQuerySchema = partyQuery("supplier");
export type PartyBalancesQuery = z.infer<typeof PartyBalancesQuerySchema>;

const countAndAmount = z.object({ parties: count, amount: z.number() });

export const PartyBalancesSchema = z.object({
  ...snapshot,
  totals: z.object({
    ...movement,
    parties: count,
    debitBalances: countAndAmount,
    creditBalances: countAndAmount,
  }),
  outstanding: countAndAmount,
  advances: countAndAmount,
  /** Compares the balances with those of the aging report. */
  aging: z
    .object({
      parties: count,
      balance: z.number(),
      difference: z.number(),
      matched: count,
      differing: count,
      notInAging: count,
      notInStatement: count,
    })
    .nullable(),
  items: z.array(
    z.object({
      ...movement,
      ...party,
      agingBalance: z.number().nullable(),
      agingDifference: z.number().nullable(),
    }),
  ),
});
export type PartyBalances = z.infer<typeof PartyBalancesSchema>;

export const ReceivablesQuerySchema = YearQuerySchema;
export type ReceivablesQuery = z.infer<typeof ReceivablesQuerySchema>;

const receivables = {
  openDocuments: count,
  openBalance: z.number(),
  overdueDocuments: count,
  overdueBalance: z.number(),
  paidInvoices: count,
  paidLate: count,
  avgDaysLate: z.number().nullable(),
};

export const ReceivablesSchema = z.object({
  year: z.int().nullable(),
  years: z.array(z.int()),
  today: ledgerDay,
  updatedAt: z.string().nullable(),
  totals: z.object({ ...receivables, customers: count, documents: count, credits: z.number() }),
  items: z.array(
    z.object({
      ...receivables,
      ...party,
      oldestDue: ledgerDay.nullable(),
      maxDaysOverdue: z.int().nullable(),
    }),
  ),
});
export type Receivables = z.infer<typeof ReceivablesSchema>;

export const CustomerReceivablesParamsSchema = z.object({ customerNo: z.string().min(1).max(32) });

export const CustomerReceivablesSchema = z.object({
  ...party,
  year: z.int().nullable(),
  today: ledgerDay,
  documents: z.array(
    z.object({
      docType: z.string(),
      docTypeName: z.string().nullable(),
      docNo: z.string(),
      installmentNo: z.int(),
      docDate: ledgerDay,
      dueDate: ledgerDay,
      amount: z.number(),
      paid: z.number(),
      balance: z.number(),
      lastPaidOn: ledgerDay.nullable(),
      lateDays: z.int().nullable(),
      daysOverdue: z.int().nullable(),
    }),
  ),
  truncated: z.boolean(),
});
export type CustomerReceivables = z.infer<typeof CustomerReceivablesSchema>;
