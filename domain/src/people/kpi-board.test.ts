import { kpiBoardOf, provisionalReturnAttribution } from "./kpi-board.ts";
import { KpiQuerySchema } from "./kpi-figures.ts";
import { KpiKeySchema, type KpiPerson } from "./kpi-records.ts";

const person = (key: string, rank: number | null, status = "current") =>
  ({ key, track: "sales", status, ranking: { rank } }) as KpiPerson;

test("the board lists by rank, and counts former people whether it lists them or not", () => {
  const people = [
    person("c", 10),
    person("x", null),
    person("a", 2),
    person("gone", 1, "former"),
    person("b", 2),
    { ...person("driver", 1), track: "delivery" } as KpiPerson,
  ];
  const keys = (includeFormer: boolean) => {
    const { ranked, unranked, former } = kpiBoardOf(people, "sales", includeFormer);
    return [ranked.map(({ key }) => key), unranked.map(({ key }) => key), former];
  };
  expect(keys(false)).toEqual([["a", "b", "c"], ["x"], 1]);
  expect(keys(true)).toEqual([["gone", "a", "b", "c"], ["x"], 1]);
});

test("figures are provisional until every return has its salesman", () => {
  const attribution = (complete: boolean | null, scopeUncertain: boolean) => ({
    complete,
    scopeUncertain,
    totalDocuments: 1,
    unassignedDocuments: 0,
    totalExcl: 1,
    unassignedExcl: 0,
  });
  expect(
    [null, attribution(null, false), attribution(true, true), attribution(true, false)].map(
      provisionalReturnAttribution,
    ),
  ).toEqual([true, true, true, false]);
});

test.each([
  ["employee:0b0a9d3e-0000-4000-8000-00000000000a", true],
  ["employee:0B0a9d3e-0000-4000-8000-00000000000a", false],
  [`rep:${"7".repeat(32)}`, true],
  [`rep:${"7".repeat(33)}`, false],
  ["rep:7/8", false],
])("the key %s is valid: %s", (key, valid) => {
  expect(KpiKeySchema.safeParse({ key }).success).toBe(valid);
});

test("the board shows three months unless asked", () => {
  expect(KpiQuerySchema.parse({})).toEqual({ period: "last_3_months" });
});
