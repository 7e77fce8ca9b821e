/*
 * Pins down what the quote records accept, fill in and leave out. The fixtures build on each
 * other, from a price through an item and a line to a whole draft, and the tests spread them with
 * a few fields changed. The same draft goes through the schema for the desk and the one for sales,
 * whose limits and visible fields differ. The last tests cover the requests and the cleaned answer
 * of an AI model.
 */
import { complaints } from "../../testing/complaints.ts";
import { cleanReading } from "../masking/reading.ts";
import { QuoteReadingSchema, QuoteReadRequestSchema } from "./ai-reading.ts";
import { QuoteDraftRequestSchema, QuoteDraftSchema, QuoteLineSchema } from "./draft-records.ts";
import { SalesQuoteDraftSchema } from "./sales-draft.ts";

const price = {
  list: 100,
  last: 95,
  lastDate: "2026-03-01",
  usualDiscount: 0.05,
  range: { low: 90, median: 95, high: 99, customers: 3 },
  costFloor: 93.5,
  floor: 93.5,
  suggested: 95,
  basis: "last",
};
const item = {
  itemCode: "1001",
  nameAr: "كوع",
  nameEn: null,
  unit: "حبه",
  category: null,
  status: "active",
  available: 5,
  elsewhere: null,
  price,
};
const candidate = {
  itemCode: "1001",
  nameAr: "كوع",
  nameEn: null,
  unit: null,
  available: 5,
  score: 1,
  reasons: [],
};
const line = {
  index: 1,
  raw: "5 كوع",
  group: null,
  qty: 5,
  unit: "pc",
  status: "matched",
  item,
  candidates: [candidate],
  notes: ["learned"],
  short: false,
};
const suggestion = {
  kind: "kit",
  forLines: [1],
  item,
  qty: 1,
  rule: "glue_cleaner",
  evidence: null,
  offerPrice: 40,
  substituteReasons: [],
};
/**
 * The sums agree with each other: 15% of 95 is 14.25, which makes 109.25. The field `ai` is left
 * out on purpose, since one case below needs a draft without it.
 */
const draft = {
  customer: null,
  lines: [line],
  skipped: [],
  suggestions: [suggestion],
  totals: { subtotal: 95, vat: 14.25, total: 109.25, priced: 1, unpriced: 0 },
  vatRate: 0.15,
  historyMonths: 12,
  deadStockDiscount: 0.05,
  generatedAt: "2026-03-01T07:00:00Z",
};

test("a line without the later fields takes their defaults", () => {
  expect(QuoteLineSchema.parse(line)).toEqual({
    ...line,
    reading: "rules",
    aiNote: null,
    question: null,
    alternatives: [],
    priceCheck: null,
  });
});

// The expected text ends with the brace of the price, so a further price field after `suggested`
// would fail the test. The pattern ignores case and searches the whole draft, so it also catches
// `usualDiscount`, `costFloor` and `deadStockDiscount`.
test("a sales representative's draft tells no cost, floor or other customer's price", () => {
  const sent = JSON.stringify(SalesQuoteDraftSchema.parse({ ...draft, ai: null }));
  expect(sent).toContain('"price":{"list":100,"last":95,"lastDate":"2026-03-01","suggested":95}');
  expect(sent).not.toMatch(/floor|basis|range|discount|offerPrice|evidence/i);
});

const six = Array.from({ length: 6 }, () => candidate);
// Each change replaces whole fields of the draft. Only the desk's schema fills in a missing `ai`,
// so the rows about other limits set it to null; otherwise sales would refuse them for the wrong
// reason.
test.each<[string, object, boolean, boolean]>([
  ["an AI reading", { ai: { readId: "1", questions: [], missed: [line] } }, true, true],
  ["nothing said of AI", {}, true, false],
  ["six candidates", { lines: [{ ...line, candidates: six }], ai: null }, false, true],
  ["17 suggestions", { suggestions: Array.from({ length: 17 }, () => suggestion), ai: null }, false, true],
  [
    "a score above 1",
    { lines: [{ ...line, candidates: [{ ...candidate, score: 1.01 }] }], ai: null },
    false,
    false,
  ],
])("a draft with %s: for the desk %p, for sales %p", (_, change, desk, sales) => {
  // The order of the schemas must be that of the expected pair, the desk first.
  const accepts = [QuoteDraftSchema, SalesQuoteDraftSchema].map(
    (schema) => schema.safeParse({ ...draft, ...change }).success,
  );
  expect(accepts).toEqual([desk, sales]);
});

const nothing = [": Send the request text, a read or the chosen items"];
// White space counts as no text and an empty list as no items. A chosen item is enough by itself,
// even at a price of 0.
test.each<[object, string[]]>([
  [{ text: "5 كوع" }, []],
  [{ text: " \n", items: [] }, nothing],
  [{}, nothing],
  [{ text: " ", items: [{ itemCode: "1001", qty: 1, price: 0 }] }, []],
])("a draft asked for with %j", (request, expected) => {
  expect(complaints(QuoteDraftRequestSchema, request)).toEqual(expected);
});

// Six files are one more than `QUOTE_DOCUMENTS_MAX` allows.
test("a reading needs a text or a file", () => {
  const document = { key: "k", contentType: "application/pdf", name: "a.pdf" };
  const request = (documents: object[]) => ({ text: "  ", documents, locale: "ar" });
  expect(complaints(QuoteReadRequestSchema, request([]))).toEqual([": Send the request text or a file"]);
  expect(QuoteReadRequestSchema.parse(request([document])).text).toBe("");
  expect(QuoteReadRequestSchema.safeParse(request(Array.from({ length: 6 }, () => document))).success).toBe(
    false,
  );
});

// As they stand, the line number "7" as a text and the skipped entry without a kind would fail the
// schema, so this shows that the cleaning deals with them. Comparing the parsed reading with the
// cleaned one also shows that parsing has nothing left to strip or fill in.
test("whatever is left of a model's answer fits the record", () => {
  const long = "x".repeat(500);
  const answer = { line: "7", item: long, qty: 0.5, unit: "kg", group: long, note: long, question: long };
  const reading = cleanReading({
    items: Array.from({ length: 200 }, () => answer),
    skipped: [{ line: 1 }],
    questions: Array.from({ length: 20 }, () => long),
  });
  expect(QuoteReadingSchema.parse(reading)).toEqual(reading);
});
