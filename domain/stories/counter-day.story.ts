import assert from "node:assert/strict";
import { test } from "node:test";
import {
  BooksEvidenceSchema,
  CashClosingDaySchema,
  cashDifference,
  CashMovementWriteSchema,
  CashShiftSchema,
  engineRef,
  expectedCash,
  fromBridgeDocumentResult,
  invoiceKind,
  mayHandOver,
  missingStandardBuyerFields,
  orderNumber,
  OrderWriteSchema,
  priceReturn,
  ReturnableInvoiceSchema,
  returnQtyLeft,
  ReturnWriteSchema,
  TaxDocumentRequestSchema,
  TaxDocumentResultSchema,
  toBridgeDocumentRequest,
  BridgeDocumentRequestSchema,
  BridgeDocumentResultSchema,
} from "@tarvo/domain/finance";
import {
  addMoney,
  documentTotals,
  isUnderFloor,
  spreadDiscount,
  subtractMoney,
} from "@tarvo/domain/foundation";

const id = (last: number) => `5f0e5a52-7a0c-4c55-9d5f-${String(last).padStart(12, "0")}`;
const cashier = { userId: id(1), name: "سارة" };
const at = "2026-03-02T10:00:00+03:00";

/** The wire between server and browser, or between server and bridge. */
const sent = (value: unknown): unknown => JSON.parse(JSON.stringify(value));

test("a counter sale is invoiced, taken back in two pieces, and the day's cash agrees", () => {
  // A firm buys pipes and elbows, with 10 riyals off the whole sale.
  const order = OrderWriteSchema.parse({
    clientId: id(2),
    locationCode: "BR-HM1",
    customerNo: "C-1020",
    saleDiscount: "10",
    lines: [
      { itemCode: "PPR-20", qty: "12", unit: "قطعة", unitPrice: "7.35" },
      { itemCode: "ELB-20", qty: "30", unit: "حبة", unitPrice: "1.1", discount: "0.50" },
    ],
  });
  const lineNets = documentTotals(order.lines).lines.map(({ net }) => net);
  const shares = spreadDiscount(lineNets, order.saleDiscount);
  const lines = order.lines.map((line, i) => ({ ...line, discount: addMoney(line.discount, shares[i]!) }));
  const totals = documentTotals(lines);

  // What is left of a line after all discounts tells whether a manager must approve it.
  const floors = ["7", "0.9"];
  const underFloor = lines.map(({ qty }, i) =>
    isUnderFloor({ floor: floors[i]!, qty, net: totals.lines[i]!.net }),
  );
  assert.deepEqual(underFloor, [true, false]);

  // The buyer's card keeps the address apart, and people type VAT numbers in their own way.
  const address = {
    buildingNo: "7421",
    street: "الملك فهد",
    district: "العليا",
    city: "الرياض",
    postalCode: "12211",
  };
  const buyer = {
    name: "مؤسسة البناء",
    vatNumber: "٣١٠١٢٢٣٩٣٥٠٠٠٠٣",
    address: { ...address, country: "السعودية" },
  };
  assert.equal(invoiceKind(buyer), "standard");
  assert.deepEqual(missingStandardBuyerFields({ ...buyer, ...buyer.address }), []);

  const request = TaxDocumentRequestSchema.parse({
    ref: engineRef("main", order.locationCode, "inv", "42"),
    journal: "INV-HM1",
    type: "invoice",
    kind: invoiceKind(buyer),
    issuedAt: at,
    customer: {
      ref: order.customerNo,
      name: buyer.name,
      vatNumber: "310122393500003",
      address: {
        buildingNumber: address.buildingNo,
        street: address.street,
        district: address.district,
        city: address.city,
        postalCode: address.postalCode,
        country: "SA",
        additionalNumber: null,
      },
      isWalkIn: false,
    },
    lines: lines.map(({ itemCode, unit, qty, unitPrice, discount }) => ({
      itemCode,
      name: itemCode,
      unit,
      qty,
      unitPrice,
      discount,
      taxRate: totals.vatRate,
    })),
    payments: [{ method: "cash", amount: totals.total, reference: null }],
    totals,
    original: null,
    reason: null,
  });
  const onWire = BridgeDocumentRequestSchema.parse(sent(toBridgeDocumentRequest(request)));
  const answer = BridgeDocumentResultSchema.parse({
    ref: onWire.ref,
    type: onWire.type,
    kind: onWire.kind,
    state: "accepted",
    totals: onWire.totals,
    legal_number: "HM1-000042",
    uuid: id(3),
    counter: 42,
    qr: "AQ==",
    warnings: [],
    errors: [],
    xml_ref: null,
    issued_at: at,
  });
  const invoice = TaxDocumentResultSchema.parse(fromBridgeDocumentResult(answer));
  assert.ok(mayHandOver(invoice.kind, invoice.state));

  // Five pipes come back, later everything else.
  let returnable = ReturnableInvoiceSchema.parse({
    system: "tarvo",
    salesDocumentId: id(4),
    number: invoice.legalNumber,
    docDate: "2026-03-02",
    kind: invoice.kind,
    customerNo: order.customerNo,
    customerName: buyer.name,
    locationCode: "BR-HM1",
    totals,
    returnedTotal: "0",
    paymentMethod: "cash",
    lines: lines.map((line, i) => ({
      lineNo: i + 1,
      itemCode: line.itemCode,
      name: line.itemCode,
      unit: line.unit,
      qty: line.qty,
      returnedQty: "0",
      onyxReturnedQty: "0",
      unitPrice: line.unitPrice,
      discount: line.discount,
      net: totals.lines[i]!.net,
      creditedNet: "0",
    })),
  });
  const refunds: string[] = [];
  const bringBack = (asked: { lineNo: number; qty: string }[]) => {
    const credit = priceReturn(returnable, asked);
    const written = ReturnWriteSchema.parse({
      clientId: id(5),
      shiftId: id(6),
      locationCode: "BR-HM1",
      system: "tarvo",
      invoiceNumber: returnable.number,
      lines: asked,
      reason: "مقاس خاطئ",
      refunds: [{ method: "cash", amount: credit.totals.total }],
    });
    refunds.push(written.refunds[0]!.amount);
    returnable = ReturnableInvoiceSchema.parse({
      ...returnable,
      returnedTotal: addMoney(returnable.returnedTotal, credit.totals.total),
      lines: returnable.lines.map((line) => {
        const back = credit.lines.findIndex(({ lineNo }) => lineNo === line.lineNo);
        if (back === -1) return line;
        const returnedQty = String(Number(line.returnedQty) + Number(credit.lines[back]!.qty));
        return {
          ...line,
          returnedQty,
          creditedNet: addMoney(line.creditedNet, credit.totals.lines[back]!.net),
        };
      }),
    });
    return credit;
  };
  const first = bringBack([{ lineNo: 1, qty: "5" }]);
  assert.deepEqual([first.overLeft, first.overInvoice], [[], false]);
  const rest = bringBack(returnable.lines.map((line) => ({ lineNo: line.lineNo, qty: returnQtyLeft(line) })));
  assert.deepEqual([rest.overLeft, rest.overInvoice], [[], false]);
  const leftOver = Number(subtractMoney(totals.total, returnable.returnedTotal));
  assert.ok(
    leftOver >= 0 && leftOver <= 0.02,
    `${leftOver} riyals are left of an invoice that came back whole`,
  );
  assert.deepEqual(priceReturn(returnable, [{ lineNo: 1, qty: "1" }]).overLeft, [1]);

  // The drawer holds the float and what rounding left.
  const drop = CashMovementWriteSchema.parse({ clientId: id(7), kind: "drop", amount: "20" });
  const expected = expectedCash("500", [
    { kind: "sale", amount: totals.total },
    ...refunds.map((amount) => ({ kind: "refund" as const, amount })),
    drop,
  ]);
  const counted = "479.50";
  const shift = CashShiftSchema.parse({
    id: id(6),
    clientId: id(6),
    locationCode: "BR-HM1",
    till: "1",
    cashier,
    state: "closed",
    openedAt: at,
    openingFloat: "500",
    closedAt: at,
    countedCash: counted,
    cardBatchTotal: "0",
    expectedCash: expected,
    expectedCard: "0",
    cashDifference: cashDifference(counted, expected),
    cardDifference: "0",
    approvalId: null,
  });
  assert.match(shift.cashDifference!, /^-0\.5\d$/);

  // The books' review shows how far off the drawer was, the cash closing in which direction.
  const documents = { invoices: { count: 1, ...totals }, creditNotes: { count: 2, ...totals } };
  const evidence = BooksEvidenceSchema.parse({
    date: "2026-03-02",
    mode: "live",
    canRecordProof: true,
    location: { code: "BR-HM1", nameAr: "فرع", nameEn: "Branch", switchedOn: "2026-01-01" },
    fiscal: { status: "matched", tarvo: documents, engine: documents, asking: 0, signed: 0, rejected: 0 },
    shifts: {
      open: 0,
      closed: 1,
      withVariance: 1,
      cardVariance: "0",
      cashVariance: shift.cashDifference!.replace("-", ""),
    },
    unmatched: { count: 0, amount: "0", oldestOn: null, rows: [], truncated: false },
  });
  assert.equal(evidence.shifts.withVariance, 1);
  const day = CashClosingDaySchema.parse({
    branch: { code: "BR-HM1", nameAr: "فرع", nameEn: "Branch" },
    day: evidence.date,
    tolerance: 50,
    sources: { through: { onyxSales: null, checkout: "2026-03-02", receipts: null, payments: null } },
    closing: {
      counted: Number(counted),
      difference: Number(shift.cashDifference),
      notes: null,
      reason: null,
      revision: 1,
      closedBy: { name: "سارة", nameEn: null },
      closedAt: "2026-03-02T19:00:00Z",
      history: [],
    },
  });
  assert.ok(Math.abs(day.closing!.difference) <= day.tolerance);
  assert.equal(orderNumber(2026, 42), "O-2026-00042");
});
