/*
 * Runs the whole demand engine over generated data whose hidden patterns are known, and compares
 * what it finds with what was planted. Further cases cover a firm without sales, the limits of the
 * stored record formats and the month at which history ends. The last ones test the customer rules
 * on their own: which accounts stand for cash sales, and who buys most of an item.
 */
import { complaints } from "../../testing/complaints.ts";
import { detectCashAccounts, topCustomerShare } from "./customers.ts";
import { lastCompleteMonth, runDemandEngine } from "./engine.ts";
import { type DemandCustomer } from "./input.ts";
import { DemandProfileSchema } from "./profile-records.ts";
import { DemandProfileResponseSchema } from "./run-records.ts";
import { generateSyntheticDemand } from "./synthetic.ts";

describe("a run over made-up data", () => {
  const set = { ...generateSyntheticDemand(), options: { permutations: 999 } };
  // The engine runs once while the tests are collected, and the tests below share the result, so
  // none of them may change it or `set`.
  const { profile, items, backtest } = runDemandEngine(set);

  test("finds what was planted", () => {
    const { truth } = set;
    const found = (list: { key: string; candidate: boolean }[]) =>
      list.filter(({ candidate }) => candidate).map(({ key }) => key);
    // The lists are compared in full and in order, so an extra candidate fails the test just as a
    // missed one does.
    expect(found(profile.seasonal)).toEqual(truth.seasonal);
    expect(profile.leads.filter(({ candidate }) => candidate)).toMatchObject(truth.leads);
    expect(profile.cashAccounts.map(({ customerNo }) => customerNo)).toEqual(truth.cashAccounts);
    const same = items.filter(({ itemCode, demandClass }) => truth.classes[itemCode] === demandClass);
    // A share is enough here: up to a fifth of the items may land in another class than the
    // planted one.
    expect(same.length / items.length).toBeGreaterThan(0.8);
    const emptied = new Set(truth.stockOuts.map(({ itemCode, month }) => `${itemCode} ${month}`));
    const censored = items.flatMap((item) => item.censoredMonths.map((month) => `${item.itemCode} ${month}`));
    // Guards the next check, which an empty list would pass without proving anything.
    expect(censored.length).toBeGreaterThan(5);
    // One direction only: each month found must be a planted stock-out, but a planted one may go
    // unnoticed.
    expect(censored.filter((month) => !emptied.has(month))).toEqual([]);
  });

  test("forecasts better than the plain average, also for months that the choice had not seen", () => {
    expect(backtest.holdout.wape).toBeLessThan(backtest.baseline.wape);
    // Items come back in the order they were given.
    expect(items.map(({ itemCode }) => itemCode)).toEqual(set.items.map(({ itemCode }) => itemCode));
  });

  test("gives a profile that can be stored, with the rules it was made by", () => {
    expect(complaints(DemandProfileSchema, profile)).toEqual([]);
    expect(profile.months).toMatchObject({ anchor: "2026-11", end: "2026-10" });
    expect(profile.rules.methods).toMatchObject({ keepItemRuns: 3, horizonMonths: 3 });
    expect(profile.rules.methods).not.toHaveProperty("sesAlphas");
    const itemsIn = (counts: object) => Object.values(counts).reduce((total, count) => total + count, 0);
    // Each count adds up to the number of items, so none is lost or counted twice, whether by
    // class or by method.
    expect([itemsIn(profile.classes.counts), itemsIn(profile.methods!.itemsByMethod)]).toEqual([240, 240]);
  });

  test("is the same every time, whatever order the customers come in", () => {
    // `toReversed` makes a copy, which leaves the shared `set` as it was.
    const again = runDemandEngine({ ...set, customers: set.customers.toReversed() });
    expect(again).toEqual({ profile, items, backtest });
  });
});

test("a firm without sales still gets a profile", () => {
  const set = generateSyntheticDemand({ itemsPerCategory: 1 });
  // The items stay in the catalogue and only their sales go, so totals that the engine divides by
  // become zero.
  const items = set.items.map((item) => ({ ...item, months: [], customerMonths: [] }));
  const coverage = { ...set.coverage, lines: { count: 0, documents: 0, months: [] } };
  const { profile } = runDemandEngine({ ...set, items, customers: [], coverage });
  expect(complaints(DemandProfileSchema, profile)).toEqual([]);
  expect(profile.concentration).toMatchObject({ months: 0, items: 0, median: null });
  // The set folds the shares of all classes into one value, so a single NaN from dividing by zero
  // would show up.
  expect(new Set(Object.values(profile.classes.volumeShare))).toEqual(new Set([0]));
});

test("a profile needs every class, and knows no other methods", () => {
  const set = generateSyntheticDemand({ itemsPerCategory: 1 });
  const { profile } = runDemandEngine({ ...set, options: { permutations: 9 } });
  // Takes "smooth" out of the counts and keeps the rest, which makes a profile that lacks one
  // class.
  const { smooth: _, ...counts } = profile.classes.counts;
  const broken = {
    ...profile,
    classes: { ...profile.classes, counts },
    methods: { ...profile.methods, itemsByMethod: { guess: 1 } },
  };
  // Only the part before the first colon is compared, which names the field, so the wording of a
  // complaint may change.
  expect(complaints(DemandProfileSchema, broken).map((text) => text.split(":")[0])).toEqual([
    "classes.counts.smooth",
    "methods.itemsByMethod",
  ]);
  const run = {
    id: "7b0e7ad0-92a4-4b9a-9d0c-6a1f4ad0b1c2",
    status: "completed",
    trigger: "import",
    importRunId: null,
    requestedBy: null,
    createdAt: "2026-06-01T00:00:00Z",
    startedAt: null,
    finishedAt: null,
    durationMs: null,
    engineVersion: null,
    error: null,
    stats: {},
    rerunRequested: false,
  };
  // The same run fills the whole list, so its length is all that differs between the two checks:
  // 20 pass and 21 do not.
  const response = (runs: number) => ({ latest: null, active: run, runs: Array(runs).fill(run) });
  expect(complaints(DemandProfileResponseSchema, response(20))).toEqual([]);
  expect(complaints(DemandProfileResponseSchema, response(21))).toHaveLength(1);
});

test("the running month is not over", () => {
  // The first month is still running, so the one before it is taken, across the turn of the year.
  // December, in the next case, is already over and stays.
  expect(lastCompleteMonth("2026-01", "2026-01")).toBe("2025-12");
  expect(lastCompleteMonth("2025-12", "2026-01")).toBe("2025-12");
  expect(() => lastCompleteMonth("2025/12", "2026-01")).toThrow("Not a month: 2025/12");
  // Both arguments are checked, and the message names the faulty one.
  expect(() => lastCompleteMonth("2025-12", "2026/01")).toThrow("Not a month: 2026/01");
});

/**
 * By default 100 of 500 documents and 100 of 100 items, enough to be found by volume; each case
 * changes only what it is about.
 */
const customer = (more: Partial<DemandCustomer>): DemandCustomer => ({
  customerNo: "1",
  name: "Trading Est.",
  documents: 100,
  items: 100,
  hasSite: false,
  ...more,
});

// Rows with one item rule out the volume reason, so only the name can decide. A site also blocks
// just the volume reason. The cashier's name is written with a stretched letter and a digit behind
// it; the stretch must be normalized away, and a digit doesn't extend the word as a letter would.
test.each([
  ["many documents and items", {}, ["volume"]],
  ["a site", { hasSite: true }, []],
  ["29 documents", { documents: 29 }, []],
  ["few items", { items: 4 }, []],
  ["a site, but a name that says cash", { hasSite: true, name: "عميل نقدي" }, ["name"]],
  ["only an English name that says cash", { items: 1, name: null, nameEn: "Cash sales" }, ["name"]],
  ["«كاش» behind «بال»", { items: 1, name: "البيع بالكاش" }, ["name"]],
  ["a cashier's number", { items: 1, name: "كــاشير2" }, ["name"]],
  ["«كاش» within the name of a man", { items: 1, name: "مؤسسة عكاشة" }, []],
  ["«كاش» at the end of a name", { items: 1, name: "براكاش" }, []],
  ["«كاش» at the beginning of a name", { items: 1, name: "محل كاشغري" }, []],
  ["both", { name: "Walk-In" }, ["volume", "name"]],
  ["a telling name on 9 documents", { name: "walk in", documents: 9 }, []],
  ["no name", { name: null, items: 1 }, []],
])("a customer with %s", (_, more, reasons) => {
  const [account] = detectCashAccounts([customer(more)], { documents: 500, items: 100 });
  // A customer without a reason is missing from the result altogether, hence the empty list as a
  // fallback.
  expect(account?.reasons ?? []).toEqual(reasons);
});

test("a customer who has bought more items than the catalogue still has bought all of it", () => {
  const [account] = detectCashAccounts([customer({ items: 120 })], { documents: 500, items: 100 });
  // 120 / 100 would be 1.2, but the share is capped at 1.
  expect(account).toMatchObject({ docShare: 0.2, itemShare: 1 });
});

test("an item's top customer, by number where two are equal", () => {
  const line = (buyer: string, qty: number, month = "2026-05") => ({
    month,
    customer: buyer,
    customerName: null,
    qty,
  });
  const months = ["2026-05", "2026-06"];
  const lines = [line("B", 3), line("A", 2), line("A", 1, "2026-06"), line("CASH", 90)];
  // A's 2 + 1 equals B's 3, so the customer number decides. The 90 of the cash account count
  // neither for the top place nor in the total, which leaves 3 / 6 = 0.5.
  expect(topCustomerShare(lines, months, { cashAccounts: new Set(["CASH"]) })).toEqual({
    share: 0.5,
    customer: "A",
    customerName: null,
    total: 6,
    customers: 2,
    months: 2,
  });
  // A month with only a return has no positive total, so nobody is left to be the top customer.
  expect(topCustomerShare([line("A", -1)], months)).toBeNull();
});
