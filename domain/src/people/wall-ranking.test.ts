import { type KpiPerson, type TeamKpis } from "./kpi-records.ts";
import { projectOperationsWallSalesRanking, wallWeekStart } from "./wall-ranking.ts";
import { OperationsWallSalesRankingSchema } from "./wall.ts";

const person = (rank: number | null, name: string | null, changes: object = {}) =>
  ({
    track: "sales",
    status: "current",
    ranking: { rank },
    name,
    employeeCode: "E7",
    onyxCodes: ["3"],
    sales: { current: { invoices: 12, netExcl: 9000 } },
    ...changes,
  }) as KpiPerson;
const window = { from: "2026-01-01", to: "2026-03-31", dataAsOf: "2026-03-30", available: true };
const board = (people: KpiPerson[], changes: object = {}) =>
  ({ period: "last_3_months", sales: window, people, ...changes }) as TeamKpis;

test.each([
  ["محمد علي حسن", "محمد"],
  ["عبد الرحمن محمد", "عبد الرحمن"],
  ["أبو بكر الصديق", "أبو بكر"],
  ["Abdul Rahman Ali", "Abdul Rahman"],
  ["Abd Al Rahman Ali", "Abd Al Rahman"],
  ["Abd ur Rahman Khan", "Abd ur Rahman"],
  ["Md Rahim Uddin", "Md Rahim"],
  ["Md. Abdul Karim Mia", "Md. Abdul Karim"],
  ["Mohd", "Mohd"],
  ["أم كلثوم علي", "أم كلثوم"],
  ["Eng. Omar Ali", "Omar"],
  ["م/أحمد علي", "أحمد"],
  ["Drew Ali", "Drew"],
  ["Eng.", "E7"],
  ["  ", "E7"],
  [null, "E7"],
])("%j hangs on the wall as %s", (name, shown) => {
  const [entry] = projectOperationsWallSalesRanking(board([person(1, name)])).entries;
  expect(entry).toEqual({ rank: 1, code: "E7", name: shown, invoices: 12 });
});

test("the wall shows ranks and invoices, no amounts", () => {
  const people = [
    person(3, "Omar", { nameEn: "Omar Ali", employeeCode: null, sales: null }),
    person(1, "Ali"),
    person(null, "New"),
    person(1, "Gone", { status: "former" }),
  ];
  const ranking = projectOperationsWallSalesRanking(board(people));
  expect(OperationsWallSalesRankingSchema.parse(ranking)).toEqual({
    period: "last_3_months",
    from: "2026-01-01",
    to: "2026-03-31",
    dataAsOf: "2026-03-30",
    provisional: true,
    unranked: 1,
    entries: [
      { rank: 1, code: "E7", name: "Ali", invoices: 12 },
      { rank: 3, code: "3", name: "Omar", nameEn: "Omar", invoices: 0 },
    ],
  });
  expect(projectOperationsWallSalesRanking(board(people, { sales: null }))).toMatchObject({
    from: null,
    provisional: true,
    unranked: 1,
    entries: [],
  });
  expect(() => projectOperationsWallSalesRanking(board([], { period: "last_month" }))).toThrow(
    "Unexpected office sales ranking period",
  );
});

test("weeks begin on Sunday", () => {
  expect(["2025-06-18", "2025-06-15", "2025-01-01"].map(wallWeekStart)).toEqual([
    "2025-06-15",
    "2025-06-15",
    "2024-12-29",
  ]);
});
