/*
 * Runs input schemas of the sales workspace against small records and compares the complaints word
 * for word, so a reworded message or a moved error path breaks a test. Most cases sit in one
 * table, where a valid base record is merged with a change and the merged record is checked.
 * Separate tests cover the cursor of the customer list and the figures that must not reach a
 * representative. The base records below are shared by several rows and are never changed in
 * place.
 */
import type * as z from "zod";
import { complaints } from "../../testing/complaints.ts";
import { AgencyBrandInputSchema } from "./agency-brands.ts";
import { CompanyProfileUpdateSchema } from "./company.ts";
import { SalesCustomersQuerySchema } from "./customer-book.ts";
import { DeliveryRequestUpdateSchema, DeliveryRequestWriteSchema } from "./delivery-requests.ts";
import { MyKpisSchema } from "./my-kpis.ts";
import { SharedSalePricesQuerySchema } from "./price-sharing.ts";
import { OfficeQuotationWriteSchema, QuotationDeclineSchema, QuotationWriteSchema } from "./quotations.ts";
import { SalesTargetWriteSchema } from "./targets.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
/**
 * A price of 0 is valid, since unitPrice only has to be between 0 and 10,000,000.
 */
const lines = [{ itemCode: "100", qty: 1, unitPrice: 0 }];
const quotation = { customerNo: "C-1", lines };
/**
 * Names neither an account nor a customer, and the first office row expects that to pass: only
 * giving both is refused.
 */
const office = { lines, clientId: id, branchCode: "BR-HM1" };
const company = { nameAr: "ترفو", nameEn: null, crNumber: null, vatNumber: null, phone: null, address: null };

// Each row holds a label, the schema, a valid base, the change and the expected complaints. Blank
// text counts as absent: the name " " is trimmed to "", so it may stand beside an account number.
// Line breaks around an omitted item are trimmed before the one-line check, but one inside is
// refused, and so is U+2028 in a name. The total 0.29 must pass even though 0.29 * 100 isn't a
// whole number in floating point. Digits in Arabic script must pass in a VAT number.
test.each<[string, z.ZodType, object, object, string[]]>([
  ["a quotation", QuotationWriteSchema, quotation, {}, []],
  ["a quotation", QuotationWriteSchema, quotation, { visitId: id, visitClientId: null }, []],
  [
    "a quotation",
    QuotationWriteSchema,
    quotation,
    { visitId: id, visitClientId: id },
    ["visitClientId: Give visitId or visitClientId, not both"],
  ],
  ["a quotation", QuotationWriteSchema, quotation, { unquotedLines: ["\nبلاط\n"] }, []],
  [
    "a quotation",
    QuotationWriteSchema,
    quotation,
    { unquotedLines: ["بلاط\nدهان"] },
    ["unquotedLines.0: Use one line per omitted item"],
  ],
  ["an office quotation", OfficeQuotationWriteSchema, office, {}, []],
  ["an office quotation", OfficeQuotationWriteSchema, office, { customerNo: "C-1", customerName: " " }, []],
  [
    "an office quotation",
    OfficeQuotationWriteSchema,
    office,
    { customerNo: "C-1", customerName: "Ali" },
    ["customerName: Give a customer account or a name, not both"],
  ],
  [
    "an office quotation",
    OfficeQuotationWriteSchema,
    office,
    { customerName: "Ali\u2028Omar" },
    ["customerName: Use one line for the name"],
  ],
  ["a decline", QuotationDeclineSchema, { reason: null }, {}, []],
  [
    "a delivery request",
    DeliveryRequestWriteSchema,
    { customerNo: "C-1" },
    { onyxInvoice: { number: "1", total: 0.29 } },
    [],
  ],
  [
    "a delivery request",
    DeliveryRequestWriteSchema,
    { customerNo: "C-1" },
    { onyxInvoice: { number: "1", total: 1 }, invoiceNumbers: ["2"] },
    [": Choose one invoice source"],
  ],
  ["a change of a request", DeliveryRequestUpdateSchema, {}, { requestedDate: null }, []],
  ["a change of a request", DeliveryRequestUpdateSchema, {}, {}, [": Provide at least one field"]],
  ["a letterhead", CompanyProfileUpdateSchema, company, { crNumber: "1010 123-456" }, []],
  ["a letterhead", CompanyProfileUpdateSchema, company, { vatNumber: "٣١٠١٢٢٣٩٣٥٠٠٠٠٣" }, []],
  [
    "a letterhead",
    CompanyProfileUpdateSchema,
    company,
    { crNumber: "101012345", vatNumber: "310122393500000", phone: "012-345-6789" },
    [
      "crNumber: A CR number has 10 digits",
      "vatNumber: A VAT number has 15 digits and starts and ends with 3",
      "phone: Not a phone number",
    ],
  ],
  [
    "a target",
    SalesTargetWriteSchema,
    {},
    { yearMonth: "2026-13" },
    ["yearMonth: yearMonth must be YYYY-MM"],
  ],
  [
    "a price question",
    SharedSalePricesQuerySchema,
    { itemCode: "100" },
    { unit: "box" },
    [": Provide the selling unit and its pack size together"],
  ],
  ["a brand", AgencyBrandInputSchema, { nameEn: null }, { nameAr: "--" }, ["nameAr: Invalid input"]],
])("%s: %#", (_, record, whole, change, expected) => {
  // The spread is shallow, so a changed field replaces the base field whole. A complaint reads
  // "path: message", and one about the whole record has an empty path and starts with a colon.
  expect(complaints(record, { ...whole, ...change })).toEqual(expected);
});

test("a page of customers begins at a day and an id", () => {
  const told = (cursor: string) => complaints(SalesCustomersQuerySchema, { cursor });
  expect(told(`2026-02-28:${id}`)).toEqual([]);
  // Refused in turn: a day that February doesn't have, a space in place of the colon, and an id
  // that is one character too long.
  for (const cursor of [`2026-02-30:${id}`, `2026-02-28 ${id}`, `2026-02-28:${id}0`]) {
    expect(told(cursor)).toEqual(["cursor: Expected where the next page begins: YYYY-MM-DD:id"]);
  }
});

test("a representative's own page drops margins and rankings", () => {
  // marginPct is the field that must disappear; the other figures only fill the record.
  const figures = {
    invoices: 1,
    invoicedExcl: 1,
    returnsExcl: 0,
    netExcl: 1,
    returnRatePct: 0,
    activeCustomers: 1,
    avgInvoiceExcl: 1,
    itemsSold: 1,
    creditSharePct: null,
    marginPct: 31,
  };
  const sales = {
    current: figures,
    previous: null,
    growthPct: null,
    monthlyNetExcl: 1,
    visits: null,
    trend: [],
    lastInvoiceDate: null,
    collections: { asOf: "2026-03-01", over60SharePct: 4, balance: 900 },
  };
  // Parsing has to succeed with the extra fields present, because they are to be dropped and not
  // refused. A strict schema would throw here.
  const page = MyKpisSchema.parse({
    generatedAt: "now",
    period: "last_month",
    targets: { yearMonth: "2026-03", netSalesTarget: null, visitsTarget: null, newCustomersTarget: null },
    person: { sales, ranking: { rank: 1 } },
  });
  // Searching the serialised page finds a forbidden key at any depth, also inside sales.current or
  // collections.
  expect(JSON.stringify(page)).not.toMatch(/marginPct|ranking|balance/);
});
