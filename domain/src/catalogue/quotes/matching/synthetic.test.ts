/*
 * These tests hold the generated requests and invoices to what they promise, and use the requests
 * to measure how well the quote desk reads and matches. Each request carries its own answers, so
 * its text goes through `parseRequest` and each line read is ranked against the prepared
 * catalogue. The invoice tests check that the buying habits built into the data can be found
 * again.
 */
import { parseRequest } from "../reading/request.ts";
import { prepareEntry } from "./entries.ts";
import { rankEntries } from "./match.ts";
import { SYNTHETIC_QUOTE_CATALOG } from "./synthetic-catalogue.ts";
import { syntheticInvoices, syntheticRequests } from "./synthetic.ts";

test("a seed always gives the same data, however much is asked for", () => {
  // mulberry32 keeps only 32 bits of its seed, so adding 2 ** 32 gives the same stream.
  expect(syntheticRequests(7, 5)).toEqual(syntheticRequests(7 + 2 ** 32, 9).slice(0, 5));
  expect(syntheticInvoices(7, 5)).toEqual(syntheticInvoices(7, 9).slice(0, 5));
  expect(syntheticRequests(8, 5)).not.toEqual(syntheticRequests(7, 5));
});

test("the quote desk reads every line of the requests, and finds nearly every item", () => {
  const entries = SYNTHETIC_QUOTE_CATALOG.map(prepareEntry);
  const requests = syntheticRequests();
  let asked = 0;
  let found = 0;
  for (const { text, lines } of requests) {
    const read = parseRequest(text).lines;
    // Greeting, project heading and thanks must yield no lines, or `read[i]` below would be
    // compared with the wrong item.
    expect(read.map(({ raw, qty }) => ({ text: raw, qty }))).toEqual(
      lines.map(({ text, qty }) => ({ text, qty })),
    );
    lines.forEach(({ itemCode }, i) => {
      asked += 1;
      if (rankEntries(read[i]!, entries)[0]?.entry.itemCode === itemCode) found += 1;
    });
  }
  expect(found / asked).toBeGreaterThan(0.95);
});

test("invoices are of the year that ends with the month, at about the list price", () => {
  const prices = new Map(SYNTHETIC_QUOTE_CATALOG.map(({ itemCode, price }) => [itemCode, price]));
  const invoices = syntheticInvoices(1, 600, "2026-03");
  const months = new Set(invoices.map(({ date }) => date.slice(0, 7)));
  expect([...months].sort()).toEqual([
    ...["2025-04", "2025-05", "2025-06", "2025-07", "2025-08", "2025-09", "2025-10", "2025-11", "2025-12"],
    ...["2026-01", "2026-02", "2026-03"],
  ]);
  for (const { itemCode, unitPrice } of invoices.flatMap(({ lines }) => lines)) {
    const share = unitPrice / prices.get(itemCode)!;
    // Prices are drawn from 0.85 up to 1.05 of the list price; the extra 0.01 on both sides allows
    // for rounding.
    expect(share).toBeGreaterThan(0.84);
    expect(share).toBeLessThan(1.06);
  }
});

test("companions follow their anchors, and cash buyers always take the same two items", () => {
  const invoices = syntheticInvoices();
  const basket = (lines: { itemCode: string }[]) => lines.map(({ itemCode }) => itemCode).join(" ");
  const cash = invoices.filter(({ customerNo }) => customerNo === "C000");
  expect(new Set(cash.map(({ lines }) => basket(lines)))).toEqual(new Set(["Q-1003 Q-3034"]));
  const breakers = invoices.flatMap(({ lines }) =>
    lines.flatMap((line, i) => (line.itemCode === "Q-3003" ? [[lines[i - 1], line]] : [])),
  );
  // About 600 × 0.8 × 0.25 × 0.85 = 102 are expected, so the loop below has pairs to check.
  expect(breakers.length).toBeGreaterThan(50);
  for (const [board, breaker] of breakers) {
    expect(board).toMatchObject({ itemCode: "Q-3001", qty: breaker!.qty / 12 });
  }
});
