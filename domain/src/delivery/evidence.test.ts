import { complaints } from "../testing/complaints.ts";
import {
  datesBetween,
  EvidenceReportQuerySchema,
  EvidenceReportSchema,
  stageTwoVerdict,
  summarizeEvidence,
  type EvidencedStop,
} from "./evidence.ts";

const done: EvidencedStop["items"] = {
  loading: "done",
  arrival_gps: "done",
  delivery_gps: "done",
  delivery_photo: "done",
  receiver: "done",
  signature: "done",
  invoice: "done",
};
const stop = (date: string, status: EvidencedStop["status"], items = done) => ({ date, status, items });

const report = summarizeEvidence(
  [
    stop("2025-01-01", "delivered", { ...done, invoice: "waived" }),
    stop("2025-01-01", "delivered", { ...done, invoice: "waived", signature: "missing" }),
    stop("2025-01-01", "failed"),
    stop("2025-01-03", "skipped"),
    stop("2025-01-04", "delivered"),
  ],
  "2025-01-01",
  "2025-01-03",
);

test("a report counts each day of its range, and proof over deliveries only", () => {
  expect(report.days.map(({ date, stops }) => [date, stops])).toEqual([
    ["2025-01-01", 3],
    ["2025-01-02", 0],
    ["2025-01-03", 1],
  ]);
  expect(report.total).toMatchObject({
    stops: 4,
    attempted: 3,
    delivered: 2,
    failed: 1,
    skipped: 1,
    complete: 1,
    completeWithWaiver: 1,
  });
  expect(report.total.items.invoice).toEqual({ done: 0, waived: 2, missing: 0 });
  expect(report.total.items.signature).toEqual({ done: 1, waived: 0, missing: 1 });
  expect(complaints(EvidenceReportSchema, { from: "2025-01-01", to: "2025-01-03", ...report })).toEqual([]);
});

test("the second stage passes only when every delivery is proven, and some were made", () => {
  const [first, second] = report.days;
  expect(stageTwoVerdict(report.days)).toEqual({
    deliveryDays: 1,
    delivered: 2,
    complete: 1,
    completeWithWaiver: 1,
    share: 0.5,
    pass: false,
  });
  expect(stageTwoVerdict([second!])).toMatchObject({ share: null, pass: false });
  expect(stageTwoVerdict([{ ...first!, complete: 2 }])).toMatchObject({ share: 1, pass: true });
});

test("no dates lie between days that do not exist or stand the wrong way round", () => {
  expect(datesBetween("2024-02-28", "2024-03-01")).toEqual(["2024-02-28", "2024-02-29", "2024-03-01"]);
  expect(datesBetween("2025-02-30", "2025-03-05")).toEqual([]);
  expect(datesBetween("2025-03-02", "2025-03-01")).toEqual([]);
});

test.each([
  ["2025-01-31", []],
  ["2025-02-01", ["to: at most 31 days"]],
  ["2024-12-31", ["from: from must not be after to"]],
])("a report from 1 January 2025 to %s", (to, expected) => {
  expect(complaints(EvidenceReportQuerySchema, { from: "2025-01-01", to })).toEqual(expected);
});
