import { VisitPreparationSchema } from "./visit-preparation.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
const names = { customerNo: "C-1042", nameAr: "مؤسسة الركن", nameEn: null, district: null };
const receiver = { id, siteId: id, name: "سالم", mobile: "+966501234567" };
const customer = { ...names, mobile: null, receivers: [receiver] };
const visit = { at: "2026-03-01T07:00:00Z", notes: null };
const neighbour = { ...names, distanceKm: 3 };
const preparation = { customer, visits: [visit], nearby: [neighbour] };

const accepts = (change: object) => VisitPreparationSchema.safeParse({ ...preparation, ...change }).success;

test("a preparation holds what it declares and nothing else, but for its receivers", () => {
  expect(accepts({})).toBe(true);
  const extra = { balance: 1 };
  for (const change of [
    extra,
    { customer: { ...customer, ...extra } },
    { visits: [{ ...visit, ...extra }] },
    { nearby: [{ ...neighbour, ...extra }] },
  ]) {
    expect(accepts(change)).toBe(false);
  }
  const talkative = { ...customer, receivers: [{ ...receiver, ...extra }] };
  expect(VisitPreparationSchema.parse({ ...preparation, customer: talkative })).toEqual(preparation);
});

test("a neighbour is at most three kilometres away", () => {
  expect(accepts({ nearby: [{ ...neighbour, distanceKm: 3.01 }] })).toBe(false);
});
