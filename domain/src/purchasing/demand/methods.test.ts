/*
 * Checks the forecast methods with short hand-made histories whose results can be worked out by
 * hand. `history` places a few recent values at the end of a 36-month window, `season` builds
 * twelve monthly factors, and `forecast` calls one method directly, so a refusal shows up instead
 * of a fallback. Later tests cover the registry, the drivers told with a forecast, the fallback
 * chain and the rule for an active item.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { DEMAND_METHODS, type DemandMethod } from "../demand-basis.ts";
import { activeAt, type CategoryContext, EMPTY_CATEGORY } from "./category-context.ts";
import { type PreparedHistory } from "./history.ts";
import { forecastWithFallback, METHOD_REGISTRY, methodById, methodsFor } from "./methods.ts";
import { prepareHistory } from "./prepare-history.ts";

const END = "2026-06";
const months = monthsEnding(END, 36);
const blank = prepareHistory(
  { itemCode: "1", category: null, months: [], customerMonths: [], typicalLine: null },
  END,
);

/** A history with these latest months, oldest first; the months before are not known. */
function history(clean: (number | null)[], more: Partial<PreparedHistory> = {}): PreparedHistory {
  // Padding in front keeps 36 entries, so positions line up with `months`. More than 36 values
  // would make the length negative and throw.
  const before = Array<null>(36 - clean.length).fill(null);
  const all = [...before, ...clean];
  // An unknown month is null in `clean` but 0 in `raw`, so the plain average counts it and the
  // clean level skips it. `more` comes last and can replace anything.
  return { ...blank, clean: all, raw: all.map((qty) => qty ?? 0), ...more };
}
/**
 * Keys are calendar months from 1 to 12, while `indices` starts at 0: `{ 7: 2 }` sets position 6
 * to 2 and leaves the others at 1.
 */
const season = (factors: Record<number, number>) => ({
  indices: Array.from({ length: 12 }, (_, month) => factors[month + 1] ?? 1),
  years: 2,
  strength: 1,
});
const forecast = (
  id: DemandMethod,
  of: PreparedHistory,
  category: CategoryContext = EMPTY_CATEGORY,
  horizon = 1,
) => methodById(id)!.forecast(of, category, horizon);

// Undefined marks a history the method declines, such as one sale for Croston or five months for
// Holt. In the first Croston row the unknown month is skipped, so 4 comes after two months and 6
// after three, which is 2 a month. SBA gives 0.95 of that. The damped trend rises by 0.612, then
// by 0.6.
test.each<[DemandMethod, (number | null)[], number[] | undefined]>([
  ["avg3", [7, 5, -20, 3], [0, 0, 0]],
  ["clean", [4, null, 5, 6], [5, 5, 5]],
  ["ses", [10, 12, 11], [11, 11, 11]],
  ["ses", [10, 12], undefined],
  ["croston", [0, 4, null, 0, 0, 6], [2, 2, 2]],
  ["croston", [5, 5], [5, 5, 5]],
  ["croston", [0, 0, 5], undefined],
  ["sba", [0, 4, 0, 0, 6], [1.9, 1.9, 1.9]],
  ["tsb", [0, 4, 0, 0, 6], [2.05, 2.05, 2.05]],
  ["tsb", [0, 0, 6], undefined],
  ["holt_damped", [10, 12, 14, 16, 18, 20], [18.324, 18.936, 19.536]],
  ["holt_damped", [10, 12, 14, 16, 18], undefined],
])("%s of %j expects %j", (id, clean, expected) => {
  expect(forecast(id, history(clean), EMPTY_CATEGORY, 3)?.values).toEqual(expected);
});

// The class "none" gets just the two methods that need no regular sales.
test("the registry keeps the order of the methods, and gives each class its own", () => {
  expect(METHOD_REGISTRY.map(({ id }) => id)).toEqual(DEMAND_METHODS);
  const ids = (name: Parameters<typeof methodsFor>[0]) => methodsFor(name).map(({ id }) => id);
  expect(ids("none")).toEqual(["avg3", "clean"]);
  expect(ids("smooth")).toEqual(["avg3", "clean", "seasonal", "full", "ses", "calendar", "holt_damped"]);
  expect(ids("lumpy")).toEqual(["avg3", "clean", "seasonal", "full", "croston", "sba", "tsb", "calendar"]);
});

// The raw level is 2.667 / 0.667 = 4, so July gives 4 × 2 = 8 and August 4 × 1 = 4. The told
// factor is 8 against the plain average of 2.667. The item's own season wins over the category's,
// which steps in for `full` once the item has none: 8 × 4 = 32.
test("a season carries the raw average from the last three months, the clean level from its own", () => {
  const summer = season({ 7: 2, 4: 0.5, 5: 0.5 });
  const item = history([8, 8, null, null, 8], { itemSeason: summer });
  const category = { season: season({ 7: 4 }), calendar: null };
  // (0 + 0 + 8) / 3 against (0.5 + 0.5 + 1) / 3; the clean months are February, March and June.
  expect(forecast("seasonal", item, category, 2)).toEqual({
    values: [8, 4],
    drivers: [{ kind: "seasonal", factor: 3, source: "item", peakMonths: [7] }],
  });
  expect(forecast("full", item, category)!.values).toEqual([16]);
  expect(forecast("full", { ...item, itemSeason: null }, category)).toMatchObject({
    values: [32],
    drivers: [{ source: "category", factor: 4 }],
  });
  expect(forecast("seasonal", { ...item, itemSeason: null })).toBeNull();
});

// A change of five percent either way is the smallest that is told. April to June have factor 1
// here, so July's factor is the whole change.
test.each([
  [1.04, 0],
  [1.05, 1],
  [0.95, 1],
])("a factor of %s is told %s times", (factor, told) => {
  const item = history([8, 8, 8], { itemSeason: season({ 7: factor }) });
  expect(forecast("seasonal", item)!.drivers).toHaveLength(told);
});

// Ramadan covers 11 of the 28 days of February 2026, a share of 0.393. The factor is 1 - 0.5 ×
// 0.393 = 0.804, and 10 becomes 8.036.
test("the calendar carries the clean level into Ramadan", () => {
  const end = "2026-01";
  const item = { ...history([10, 10, 10]), end, months: monthsEnding(end, 36) };
  const calendar = { coefficients: [1, -0.5, 0, 0], years: 3, months: 36 };
  expect(forecast("calendar", item, { season: null, calendar }, 1)).toEqual({
    values: [8.036],
    drivers: [{ kind: "calendar", factor: 0.804, ramadanShare: 0.393, hajjShare: 0, summer: false }],
  });
});

// Position 30 is the sixth month from the end and lies within the reach of the clean level;
// position 5 does not, but `ses` looks back that far.
test("months without stock are told as far back as the method looks", () => {
  const cleaning = [{ kind: "spike_month" as const, month: END, qty: 9, cap: 3 }];
  const item = history([1, 2, 3, 4], { censored: [months[5]!, months[30]!], cleaning });
  const told = (id: DemandMethod) => forecast(id, item)!.drivers;
  expect(told("avg3")).toEqual([]);
  expect(told("clean")).toEqual([...cleaning, { kind: "stock_out", months: [months[30]] }]);
  expect(told("ses")).toEqual([...cleaning, { kind: "stock_out", months: [months[5], months[30]] }]);
});

// One known month is enough for the clean level. With none known, the plain average still answers.
test("a method that declines leaves the answer to the clean level, then to the plain average", () => {
  const method = (id: string, item: PreparedHistory) =>
    forecastWithFallback(id, item, EMPTY_CATEGORY, 3).method;
  expect(method("seasonal", history([5]))).toBe("clean");
  expect(method("seasonal", history([]))).toBe("avg3");
  expect(method("clean", history([]))).toBe("avg3");
  expect(method("avg3", history([5]))).toBe("avg3");
});

test("an item is active with a sale in the last year", () => {
  // The sale of 5 is the twelfth month from the end, the oldest one that counts.
  expect(activeAt({ raw: [...Array<number>(24).fill(0), 5, ...Array<number>(11).fill(0)] })).toBe(true);
  // Here the sale is the thirteenth from the end, and the return of 2 is no sale.
  expect(activeAt({ raw: [5, ...Array<number>(11).fill(0), -2] })).toBe(false);
});
