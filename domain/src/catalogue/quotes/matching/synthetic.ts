/*
 * Makes repeatable quote requests and invoices from a seed. Each generator passes one random
 * stream through all its helpers, so the order and number of draws decide the data: a draw added
 * or moved changes everything behind it. Requests join a catalogue wording and a quantity in one
 * of several written forms and keep the right answer beside the text. Invoices fill a basket,
 * either the fixed cash one or a customer's with paired and other items, and price it near the
 * list.
 */
import { shiftYearMonth } from "../../../foundation/months.ts";
import { rounded } from "../../../foundation/statistics.ts";
import { mulberry32 } from "../../../purchasing/demand/statistics.ts";
import { SYNTHETIC_QUOTE_CATALOG, SYNTHETIC_WORDINGS } from "./synthetic-catalogue.ts";

export interface SyntheticRequest {
  text: string;
  /** What a perfect reader finds in the text. */
  lines: { text: string; itemCode: string; qty: number }[];
}

export interface SyntheticInvoice {
  docNumber: string;
  customerNo: string;
  date: string;
  lines: { itemCode: string; qty: number; unitPrice: number }[];
}

type Random = () => number;

/**
 * A whole number from 0 to `limit - 1`, since `random` stays below 1.
 */
const below = (random: Random, limit: number) => Math.floor(random() * limit);
const pick = <Value>(random: Random, values: readonly Value[]): Value =>
  values[below(random, values.length)]!;
/**
 * Runs `make` in order of the index, so a larger count only adds to the end and leaves the earlier
 * results as they were.
 */
const repeat = <Value>(times: number, make: (i: number) => Value) =>
  Array.from({ length: times }, (_, i) => make(i));

const QUANTITIES = [1, 2, 3, 4, 6, 8, 10, 12, 16, 24, 40, 60, 80, 120, 150];
const SOLD_BY_METRE = new Set(["Q-3016", "Q-3021"]);
const NUMBER_WORDS = new Map([
  [1, "واحد"],
  [2, "اثنين"],
  [3, "ثلاث"],
]);

const inArabicDigits = (qty: number) => String(qty).replace(/\d/g, (digit) => "٠١٢٣٤٥٦٧٨٩"[Number(digit)]!);
const inPieces = (qty: number, item: string) => `${qty} حبه ${item}`;

/** The ways in which customers join quantity and item, each with the limit below which a random number chooses it. */
const LINE_FORMS: readonly (readonly [number, (qty: number, item: string) => string])[] = [
  [0.25, (qty, item) => `${qty}${item}`],
  [0.4, (qty, item) => `${qty}_${item}`],
  [0.5, (qty, item) => `${qty}-${item}`],
  [0.65, (qty, item) => `${inArabicDigits(qty)} ${item}`],
  [0.75, (qty, item) => (NUMBER_WORDS.has(qty) ? `${NUMBER_WORDS.get(qty)} ${item}` : inPieces(qty, item))],
  [0.85, inPieces],
  [1, (qty, item) => `${qty} ${item}`],
];

/** Quote requests as customers write them, the same ones for the same seed. */
export function syntheticRequests(seed = 1, count = 40): SyntheticRequest[] {
  const random = mulberry32(seed);
  return repeat(count, (i) => {
    // 5 to 12 lines, each for a different item.
    const lines = differentCodes(random, 5 + below(random, 8)).map((itemCode) => {
      const item = pick(random, SYNTHETIC_WORDINGS.get(itemCode)!);
      const qty = pick(random, QUANTITIES);
      return { text: requestLine(random, itemCode, item, qty), itemCode, qty };
    });
    const opening = random() < 0.5 ? ["السلام عليكم", `مشروع تجريبي ${i + 1}`] : [];
    const thanks = random() < 0.3 ? "شكرا" : "";
    return { text: [...opening, ...lines.map(({ text }) => text), thanks].join("\n"), lines };
  });
}

const wordedCodes = [...SYNTHETIC_WORDINGS.keys()];

function differentCodes(random: Random, count: number): string[] {
  const codes = new Set<string>();
  // A code drawn again leaves the set as it is, so this draws until there are enough; it would not
  // end if `count` exceeded the number of worded codes.
  while (codes.size < count) codes.add(pick(random, wordedCodes));
  return [...codes];
}

function requestLine(random: Random, itemCode: string, item: string, qty: number): string {
  // The second draw is made only for items sold by the metre.
  if (SOLD_BY_METRE.has(itemCode) && random() < 0.6) return `${item} ${qty} متر`;
  const draw = random();
  // The first limit above the draw wins: 0.3 passes 0.25 and stops at 0.4, which gives «12_كوع».
  // The last limit is 1, so a form is always found.
  const [, write] = LINE_FORMS.find(([limit]) => draw < limit)!;
  return write(qty, item);
}

/** Items that are bought together; `ratio` is how many companions go with each anchor. */
const PAIRS = [
  { anchor: "Q-2001", companion: "Q-2004", ratio: 1 },
  { anchor: "Q-2101", companion: "Q-2102", ratio: 1 },
  { anchor: "Q-3001", companion: "Q-3003", ratio: 12 },
  { anchor: "Q-4005", companion: "Q-4008", ratio: 1 },
];
const CASH_BASKET = ["Q-1003", "Q-3034"];

/**
 * Paired items are kept out of the extras, so that a companion appears only with its anchor and an
 * extra can't overwrite its quantity.
 */
const paired = new Set(PAIRS.flatMap(({ anchor, companion }) => [anchor, companion]));
const otherCodes = SYNTHETIC_QUOTE_CATALOG.map(({ itemCode }) => itemCode).filter(
  (code) => !paired.has(code),
);
const priceOf = new Map(SYNTHETIC_QUOTE_CATALOG.map(({ itemCode, price }) => [itemCode, price]));

/** Invoices of the year that ends with `month`, with a few habits of buying to be found in them. */
export function syntheticInvoices(seed = 1, count = 600, month = "2026-10"): SyntheticInvoice[] {
  const random = mulberry32(seed);
  return repeat(count, (i) => {
    // Goes back 0 to 11 months, so "2026-03" reaches to "2025-04".
    const invoiceMonth = shiftYearMonth(month, -below(random, 12));
    // Days run from 1 to 27, which every month has.
    const day = padded(1 + below(random, 27), 2);
    const isCash = random() < 0.2;
    const basket = isCash ? cashBasket(random) : customerBasket(random);
    // C000 stands for all cash sales, and C001 to C040 for the other customers. An item listed at
    // 100 costs from 85 to about 105.
    return {
      docNumber: `SYN-Q-${padded(i + 1, 5)}`,
      customerNo: `C${padded(isCash ? 0 : 1 + below(random, 40), 3)}`,
      date: `${invoiceMonth}-${day}`,
      lines: Array.from(basket, ([itemCode, qty]) => ({
        itemCode,
        qty,
        unitPrice: rounded(priceOf.get(itemCode)! * (0.85 + random() * 0.2), 2),
      })),
    };
  });
}

const padded = (value: number, length: number) => String(value).padStart(length, "0");

const cashBasket = (random: Random) => new Map(CASH_BASKET.map((code) => [code, 1 + below(random, 5)]));

function customerBasket(random: Random): Map<string, number> {
  const basket = new Map<string, number>();
  for (const { anchor, companion, ratio } of PAIRS) {
    if (random() >= 0.25) continue;
    const qty = 1 + below(random, 10);
    // The map keeps the order of insertion, so the companion's line comes directly behind its
    // anchor's.
    basket.set(anchor, qty);
    // 3 of "Q-3001" bring 3 × 12 = 36 of "Q-3003".
    if (random() < 0.85) basket.set(companion, qty * ratio);
  }
  const extras = 1 + below(random, 3);
  // At least one extra is drawn, so no basket is empty. An item drawn twice stays one line with
  // the later quantity.
  for (let i = 0; i < extras; i += 1) basket.set(pick(random, otherCodes), 1 + below(random, 20));
  return basket;
}
