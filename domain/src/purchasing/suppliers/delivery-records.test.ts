/*
 * Runs sample input through the request and record schemas and compares what `complaints` returns:
 * a list of "path: message" texts, empty when the input passes. The first tests cover rules that
 * span several fields or entries, such as a reference that depends on the resolution. The last one
 * takes a full delivery and shows what the dispatch schema drops and what it refuses.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  DispatchReceivingSchema,
  type SupplierDelivery,
  SupplierDeliverySchema,
} from "./delivery-records.ts";
import {
  ShortfallResolveSchema,
  SupplierDeliveryCheckSchema,
  SupplierDeliveryLineInputSchema,
} from "./delivery-requests.ts";
import { ReceivingDutiesPutSchema } from "./receiving-duties.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";

// The second row shows that a note can't stand in for the reference when goods arrived; the third
// shows the reverse for a write-off.
test.each([
  [{ resolution: "credit_note" }, ["reference: A reference is required"]],
  [{ resolution: "arrived", note: "Came on Monday" }, ["reference: A reference is required"]],
  [{ resolution: "written_off", reference: "7" }, ["note: A written-off shortage needs a reason"]],
  [{ resolution: "written_off", note: "Broken" }, []],
  [{ resolution: "arrived", reference: "DN-7" }, []],
])("the answer %j to a shortage is met with %j", (answer, expected) => {
  expect(complaints(ShortfallResolveSchema, answer)).toEqual(expected);
});

// JavaScript prints 1e-7 with an exponent but 0.00001 without one, so both rows are needed to show
// that small prices are judged by their decimals and not by how they print.
test.each([
  [0.0001, []],
  [1234.5678, []],
  [0.00001, ["unitPrice: Use at most four decimal places"]],
  [1e-7, ["unitPrice: Use at most four decimal places"]],
])("a unit price of %d is met with %j", (unitPrice, expected) => {
  const line = { itemCode: null, description: "Elbow", unit: null, invoicedQty: 1, receivedQty: null };
  expect(complaints(SupplierDeliveryLineInputSchema, { ...line, unitPrice })).toEqual(expected);
});

test("a count has each line once", () => {
  const count = (...lineNos: number[]) =>
    complaints(SupplierDeliveryCheckSchema, { lines: lineNos.map((lineNo) => ({ lineNo, receivedQty: 4 })) });
  expect([count(1, 2), count(1, 1)]).toEqual([[], ["lines: One entry per line"]]);
});

// `fill(id)` puts the same person on a level several times, so the first case also shows that the
// schema doesn't refuse a repeated person. A level may be left with nobody.
test("a duty has each level once and six people on it at most", () => {
  const put = (...levels: [level: number, people: number][]) =>
    complaints(ReceivingDutiesPutSchema, {
      duty: "supplier_claims",
      locationCode: null,
      levels: levels.map(([level, people]) => ({ level, employeeIds: new Array<string>(people).fill(id) })),
    });
  expect(put([0, 6], [1, 0], [2, 1], [3, 1])).toEqual([]);
  expect(put([2, 1], [2, 1])).toEqual(["levels: One entry per level"]);
  expect(put([0, 7])).toEqual(["levels.0.employeeIds: Too big: expected array to have <=6 items"]);
  // Level 3 is repeated here too, yet the only complaint is about the five entries.
  expect(put([0, 1], [1, 1], [2, 1], [3, 1], [3, 1])).toEqual([
    "levels: Too big: expected array to have <=4 items",
  ]);
});

/**
 * 1150 occurs nowhere but in the invoice total, so finding it in the dispatch output would mean
 * that money got through.
 */
const delivery: SupplierDelivery = {
  id,
  location: { code: "WH-MAIN", nameAr: "المستودع الرئيسي", nameEn: "Main Warehouse" },
  supplier: { code: "S1", name: "النور" },
  arrivedAt: "2026-03-01T09:00Z",
  receivedBy: null,
  recordedBy: null,
  deliveryNoteNo: "DN-7",
  supplierInvoiceNo: null,
  invoiceTotalIncl: 1150,
  onyxInvoice: null,
  onyxCredits: [],
  hasInvoiceFile: false,
  cartonsOnNote: null,
  cartonsCounted: null,
  status: "awaiting_check",
  checkDueAt: "2026-03-03T09:00Z",
  checkedAt: null,
  checkedLate: false,
  checkedBy: null,
  settledAt: null,
  note: null,
  cancelReason: null,
  clock: null,
  lines: [
    {
      lineNo: 1,
      itemCode: null,
      description: "Elbow",
      unit: null,
      invoicedQty: 10,
      unitPrice: 100,
      receivedQty: null,
      shortQty: 0,
      overQty: 0,
      resolution: null,
      resolutionRef: null,
      resolutionNote: null,
      resolvedAt: null,
      resolvedBy: null,
    },
  ],
  createdAt: "2026-03-01T09:00Z",
  updatedAt: "2026-03-01T09:00Z",
};

test("the dispatch workspace sees a delivery without money, notes or files", () => {
  expect(complaints(SupplierDeliverySchema, delivery)).toEqual([]);
  // Parsing drops the money fields because the dispatch schema strips keys that it doesn't list.
  // It succeeds only while the note, file and ERP fields hold the empty values that the schema
  // demands.
  const seen = DispatchReceivingSchema.parse(delivery);
  expect(JSON.stringify(seen)).not.toMatch(/1150|unitPrice|invoiceTotal/);
  expect(seen.lines[0]).toMatchObject({ description: "Elbow", invoicedQty: 10 });

  // These fields are pinned to null or false instead of stripped, so a caller that forgets to
  // blank them gets an error and not a silent removal.
  const secret = {
    ...delivery,
    note: "Pay late",
    hasInvoiceFile: true,
    lines: [{ ...delivery.lines[0], resolution: "written_off", resolutionNote: "Broken" }],
  };
  // Cutting at the colon leaves the paths, so the wording of the messages may change; further
  // complaints are allowed as well.
  expect(complaints(DispatchReceivingSchema, secret).map((text) => text.split(":")[0])).toEqual(
    expect.arrayContaining(["note", "hasInvoiceFile", "lines.0.resolution", "lines.0.resolutionNote"]),
  );
});
