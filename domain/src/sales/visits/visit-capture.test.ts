import { VisitCaptureSchema } from "./visit-capture.ts";

/** The fourteen fields that the phone sends. */
const visit = {
  clientId: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10",
  customerNo: " C-1042 ",
  startedAt: "2026-03-01T10:00:00+03:00",
  endedAt: "2026-03-01T07:30:00Z",
  lat: 24.7136,
  lng: 46.6753,
  accuracyM: 12,
  noLocationReason: null,
  outcome: "Asked for a price list",
  deal: false,
  quotationNo: null,
  notes: "",
  nextAction: "Call back",
  nextActionDate: "2026-03-05",
};
const noPosition = { lat: null, lng: null, accuracyM: null };
const shopClientId = "0b6f5b39-91c7-4a0e-8a57-8a3f7c1d2e4f";

const issuesOf = (change: object) =>
  VisitCaptureSchema.safeParse({ ...visit, ...change }).error?.issues.map(
    ({ path, message }) => `${path.join(".")}: ${message}`,
  ) ?? [];

test("the phone's record passes, trimmed, and the rest takes its defaults", () => {
  const parsed = VisitCaptureSchema.parse(visit);
  expect(parsed).toEqual({
    ...visit,
    customerNo: "C-1042",
    shopClientId: null,
    outcomeCode: null,
    nextActionCode: null,
    satisfied: null,
    unhappyReason: null,
    unhappyNote: "",
    hadPriceComplaint: null,
    priceComplaint: null,
    savePin: false,
    shop: {},
  });
  expect(Object.keys(parsed).filter((key) => key in visit)).toEqual(Object.keys(visit));
});

const eitherCustomerOrShop =
  "customerNo: Provide a customer number or a shop captured on the phone, not both";
const positionOrReason = "noLocationReason: Provide coordinates and accuracy, or a no-location reason";

test.each<[string, object, string[]]>([
  ["a shop instead of a customer", { customerNo: null, shopClientId }, []],
  ["customer and shop", { shopClientId }, [eitherCustomerOrShop]],
  ["neither customer nor shop", { customerNo: null }, [eitherCustomerOrShop]],
  ["an unhappy customer's reason", { satisfied: false, unhappyReason: "price", unhappyNote: "Dear" }, []],
  [
    "a happy customer's complaint",
    { satisfied: true, unhappyReason: "price", unhappyNote: "Dear" },
    [
      "unhappyReason: A reason needs a customer who is not happy",
      "unhappyNote: A comment needs a customer who is not happy",
    ],
  ],
  ["a blank comment", { satisfied: null, unhappyNote: "   " }, []],
  ["an empty price complaint", { hadPriceComplaint: true, priceComplaint: {} }, []],
  [
    "a price complaint without details",
    { hadPriceComplaint: true },
    ["priceComplaint: A price complaint and its details go together"],
  ],
  [
    "details without a price complaint",
    { hadPriceComplaint: false, priceComplaint: {} },
    ["priceComplaint: A price complaint and its details go together"],
  ],
  [
    "a code that contradicts the next step",
    { nextAction: "none", nextActionDate: null, nextActionCode: "call" },
    ["nextActionCode: The next step and its code disagree"],
  ],
  ["a code that fits the next step", { nextActionCode: "call" }, []],
  ["a pin where the visit was", { savePin: true }, []],
  ["an end before the start", { endedAt: "2026-03-01T06:59:59Z" }, ["endedAt: End precedes start"]],
  ["an end at the start", { endedAt: "2026-03-01T07:00Z" }, []],
  ["no position, with a reason", { ...noPosition, noLocationReason: "skipped" }, []],
  [
    "a pin without a position",
    { ...noPosition, savePin: true },
    ["savePin: A pin needs a position", positionOrReason],
  ],
  ["a position without its accuracy", { accuracyM: null }, [positionOrReason]],
  ["a position and a reason", { noLocationReason: "unavailable" }, [positionOrReason]],
  ["a next step without a day", { nextActionDate: null }, ["nextActionDate: Follow-up date required"]],
  ["a day without a next step", { nextAction: "none" }, ["nextActionDate: No follow-up has no date"]],
  [
    "a follow-up before the Riyadh day of the end",
    { endedAt: "2026-03-01T22:30:00Z", nextActionDate: "2026-03-01" },
    ["nextActionDate: Follow-up precedes visit end"],
  ],
  [
    "a follow-up on the Riyadh day of the end",
    { endedAt: "2026-03-01T22:30:00Z", nextActionDate: "2026-03-02" },
    [],
  ],
])("%s", (_, change, issues) => {
  expect(issuesOf(change)).toEqual(issues);
});

test("a blank outcome, an undeclared field and a missing position are refused", () => {
  expect(issuesOf({ outcome: "  " })).toHaveLength(1);
  expect(issuesOf({ price: 5 })).toHaveLength(1);
  expect(issuesOf({ lat: undefined })).toHaveLength(1);
});
