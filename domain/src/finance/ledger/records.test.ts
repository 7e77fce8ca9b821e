import type * as z from "zod";
import { complaints } from "../../testing/complaints.ts";
import {
  ArrangementCorrectionSchema,
  arrangementIdentity,
  ArrangementIdentitySchema,
  ArrangementsQuerySchema,
} from "./arrangement-records.ts";
import {
  CashClosingMonthQuerySchema,
  CashClosingRereadSchema,
  CashClosingSubmitSchema,
} from "./cash-closing.ts";
import { DailyReceiptsQuerySchema } from "./cash-flow.ts";
import { AgingQuerySchema, PartyBalancesQuerySchema } from "./parties.ts";
import { PNL_LINE_CATEGORIES, PnlSchema } from "./profit-and-loss.ts";
import { ledgerDay } from "./report-forms.ts";

const ledgerLine = { docType: "4", accountCode: "5", entryDate: "2025-01-31", debit: "007.5", credit: "-0" };

test.each([
  [{ postingSeq: "771", docNo: "55" }, "seq:771"],
  [{ postingSeq: "", docNo: "55" }, "no:55"],
  [{}, "no:"],
])("a line with %j is known as %s", (numbers, voucherKey) => {
  const identity = arrangementIdentity({ ...ledgerLine, ...numbers });
  expect(identity).toMatchObject({ voucherKey, debit: "7.50", credit: "0.00" });
  expect(complaints(ArrangementIdentitySchema, identity)).toEqual([]);
});

test("an identity is exact", () => {
  expect(() => arrangementIdentity({ ...ledgerLine, debit: "1.005" })).toThrow();
  const identity = arrangementIdentity(ledgerLine);
  const accepts = (change: object) => ArrangementIdentitySchema.safeParse({ ...identity, ...change }).success;
  expect([accepts({ docType: "123456789" }), accepts({ voucherKey: "id:7" }), accepts({ more: 1 })]).toEqual([
    ...[false, false, false],
  ]);
});

const correction = {
  kind: null,
  supplierCode: null,
  employeeId: null,
  excluded: false,
  rebatePeriod: "quarter",
  periodStart: "2024-01-01",
  periodEnd: "2024-03-31",
};
const submit = { branch: " B1 ", day: "2024-02-29", counted: 10.01 };
const badPeriod = ["periodEnd: Choose a period and give both dates in order"];

test.each<[string, z.ZodType, object, object, string[]]>([
  ["a period in order", ArrangementCorrectionSchema, correction, {}, []],
  ["no dates", ArrangementCorrectionSchema, correction, { periodStart: null, periodEnd: null }, []],
  ["one date", ArrangementCorrectionSchema, correction, { periodStart: null }, badPeriod],
  ["dates of no period", ArrangementCorrectionSchema, correction, { rebatePeriod: "none" }, badPeriod],
  ["dates in disorder", ArrangementCorrectionSchema, correction, { periodStart: "2024-04-01" }, badPeriod],
  [
    "a range in disorder",
    ArrangementsQuerySchema,
    { from: "2025-02-01", to: "2025-01-31" },
    {},
    ["to: End date must be on or after start date"],
  ],
  ["a closing", CashClosingSubmitSchema, submit, {}, []],
  [
    "a third decimal",
    CashClosingSubmitSchema,
    submit,
    { counted: 10.005 },
    ["counted: Invalid number: must be a multiple of 0.01"],
  ],
  [
    "a revision too many",
    CashClosingSubmitSchema,
    submit,
    { revision: 1 },
    [': Unrecognized key: "revision"'],
  ],
  [
    "a count too many",
    CashClosingRereadSchema,
    { branch: "B1", day: "2025-01-01", revision: 1 },
    { counted: 5 },
    [': Unrecognized key: "counted"'],
  ],
  ["the year 0", CashClosingMonthQuerySchema, { month: "0000-05" }, {}, ["month: Invalid input"]],
  ["the year 0", DailyReceiptsQuerySchema, { day: "0000-01-01" }, {}, ["day: Use a valid calendar year"]],
  ["no such day", DailyReceiptsQuerySchema, { day: "2025-02-29" }, {}, ["day: Expected a day: YYYY-MM-DD"]],
])("%s", (_, record, whole, change, expected) => {
  expect(complaints(record, { ...whole, ...change })).toEqual(expected);
});

test("defaults and forms", () => {
  expect([AgingQuerySchema.parse({}).party, PartyBalancesQuerySchema.parse({}).party]).toEqual([
    ...["customer", "supplier"],
  ]);
  expect(DailyReceiptsQuerySchema.parse({ day: "2024-02-29", offset: "7" })).toMatchObject({
    limit: 25,
    offset: 7,
  });
  expect(["2025-02-31", "2025-13-01", "2025-01-32"].map((day) => ledgerDay.safeParse(day).success)).toEqual([
    ...[true, false, false],
  ]);
});

test("the statement has a line for each of its categories, and no other", () => {
  const lines = Object.fromEntries(PNL_LINE_CATEGORIES.map((category) => [category, 0]));
  const accepts = (change: object) =>
    PnlSchema.shape.totals.shape.lines.safeParse({ ...lines, ...change }).success;
  expect([
    PNL_LINE_CATEGORIES.length,
    accepts({}),
    accepts({ zakat_tax: undefined }),
    accepts({ balance_sheet: 0 }),
  ]).toEqual([...[17, true, false, false]]);
});
