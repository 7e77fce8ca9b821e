/*
 * Follows one purchase from sales figures to a reconciled supplier statement, each step fed by the
 * result of the one before. Synthetic sales become order quantities, the order becomes a delivery
 * with an invoice and a count, and the count becomes a claim and a credit. The ERP documents
 * matched to these are then compared with the supplier's statement. Payloads that would cross the
 * network pass through `sent` and a schema. The three missing pieces and the 40 halalas introduced
 * on the way decide what is asserted at the end, so a change to one step reaches the later ones.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import {
  addMoney,
  documentTotals,
  monthsEnding,
  round3,
  round4,
  subtractMoney,
  sum,
} from "@tarvo/domain/foundation";
import {
  abcClasses,
  checkDueAt,
  cleanSupplierInvoiceReading,
  cleanSupplierStatementReading,
  compareSupplierStatement,
  DEFAULT_POLICY_SETTINGS,
  deliveryClock,
  DemandProfileSchema,
  expectedDate,
  forecastSigma,
  generateSyntheticDemand,
  groupSupplierCredits,
  isLate,
  lineExcess,
  lineShortfall,
  matchPurchaseInvoice,
  matchPurchaseReturns,
  onOrderQty,
  orderUpTo,
  PurchaseRequestCreateSchema,
  PurchaseRequestReceiveSchema,
  PurchaseRequestSchema,
  PurchasingSettingsValuesSchema,
  ReorderPolicySchema,
  runDemandEngine,
  serviceLevelFor,
  ShortfallResolveSchema,
  statusAfterCheck,
  stopBuyReason,
  SupplierDeliveryCheckSchema,
  SupplierDeliveryCreateSchema,
  SupplierDeliveryInvoiceSchema,
  SupplierDeliverySchema,
  type SupplierDeliveryLine,
  SupplierStatementDetailSchema,
} from "@tarvo/domain/purchasing";

/**
 * Pads the number to the twelve digits of a UUID's last group, so `id(1)` ends in 000000000001 and
 * passes as a well-formed id.
 */
const id = (last: number) => `5f0e5a52-7a0c-4c55-9d5f-${String(last).padStart(12, "0")}`;

/** The wire between server and browser. */
const sent = (value: unknown): unknown => JSON.parse(JSON.stringify(value));

/** As papers print amounts. */
const printed = (amount: number | string) =>
  Number(amount).toLocaleString("en-US", { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/**
 * Only the digits change; letters and hyphens of an item code stay. The cleaned reading must bring
 * the digits back, because the receipt is later joined to the request by item code.
 */
const inArabicDigits = (text: string) => text.replace(/[0-9]/g, (digit) => "٠١٢٣٤٥٦٧٨٩"[Number(digit)]!);

const SUPPLIER = { code: "S-120", nameAr: "مصنع الأنابيب", nameEn: null };
/**
 * Keyed by category, not by item, so items of one category differ in ABC value only by the
 * quantity they sold.
 */
const PRICES: Record<string, number> = {
  "AC-PARTS": 45,
  SANITARY: 30,
  PIPES: 12.5,
  ELECTRICAL: 8,
  LIGHTING: 20,
  TOOLS: 35,
};

/** What the firm knows on 2 March, after two months in which it bought nothing. */
function openBooks() {
  // The fixed seed gives the same books on each run, which the exact quantities asserted later
  // depend on.
  const books = generateSyntheticDemand({ seed: 7, end: "2026-02", itemsPerCategory: 6 });
  // Months are `YYYY-MM` text, so comparing them as strings compares them in time. Only purchases
  // are cleared: the `opening` of a later month isn't worked out again and no longer fits the
  // cleared purchases.
  const items = books.items.map((item) => ({
    ...item,
    months: item.months.map((row) => (row.month < "2026-01" ? row : { ...row, purchases: 0 })),
  }));
  const { anchor, current, customers, coverage } = books;
  return { anchor, current, customers, coverage, items };
}

/** Forecasts the demand and gives what to order of an item, by what is on the shelf and on its way. */
function planPurchases(books: ReturnType<typeof openBooks>) {
  // The engine runs once here, and the function returned below only looks up its results, so
  // asking again with other stock uses the same forecast.
  const run = runDemandEngine(books);
  const profile = DemandProfileSchema.parse(sent(run.profile));
  const settings = PurchasingSettingsValuesSchema.parse(sent(DEFAULT_POLICY_SETTINGS));

  // The twelve months end where the demand profile ends, not at today's date, so the classes don't
  // change with the day the test runs.
  const lastYear = monthsEnding(profile.months.end, 12);
  // All items are classified in one call and not one at a time inside the returned function, which
  // only reads the class from the result.
  const classes = abcClasses(
    books.items.map(({ itemCode, category, months }) => ({
      itemCode,
      salesQty12: sum(months.filter(({ month }) => lastYear.includes(month)).map(({ sales }) => sales)),
      price: PRICES[category!],
    })),
  );
  const estimates = new Map(run.items.map((estimate) => [estimate.itemCode, estimate]));

  // `itemCode` must be one of the books' items, as both lookups below assume a hit. `available` is
  // what is on the shelf, `onOrder` what is still to come; leaving it out means nothing is on its
  // way.
  return (itemCode: string, available: number, onOrder = 0) => {
    const { estimate, sigma, method, regularMonthly } = estimates.get(itemCode)!;
    const abc = classes.get(itemCode)!;
    // `suggestedQty` is split off because it answers the question at hand, while the rest is the
    // policy that the schema checks below.
    const { suggestedQty, ...policy } = orderUpTo({
      monthly: estimate,
      leadTimeDays: settings.leadTimeDays,
      reviewDays: settings.reviewDays,
      serviceLevel: serviceLevelFor(abc, settings.serviceLevels),
      // A method that stood in for the chosen one has no error of its own.
      sigma: sigma ?? forecastSigma(profile.methods?.engine.wape, estimate),
      minimum: 0,
      available,
      onOrder,
    });
    ReorderPolicySchema.parse(sent({ ...policy, abc, leadSource: "default" }));
    // Judges the shelf alone: goods on their way aren't passed in. A null result means that
    // nothing speaks against buying.
    const stopped = stopBuyReason({
      stopped: false,
      monthly: estimate,
      tooNew: false,
      method,
      regularMonthly,
      available,
      coverLimit: settings.stopBuyCoverMonths,
    });
    return { suggestedQty, stopped, abc };
  };
}

test("a year's sales become an order, and its goods, credit and payment agree with the supplier", () => {
  const books = openBooks();
  const plan = planPurchases(books);
  const shelf = new Map(
    books.items.map(({ itemCode, months }) => {
      // January's opening less the sales of January and February is what is left, since nothing
      // was bought. An opening of 100 with sales of 30 and 20 leaves 50. This needs the months
      // oldest first, so that the first one is January.
      const thisYear = months.filter(({ month }) => month >= "2026-01");
      return [itemCode, round3(thisYear[0]!.opening! - sum(thisYear.map(({ sales }) => sales)))];
    }),
  );

  // What sells is bought; what would last for more than a year is left.
  const wanted = books.items
    .filter(({ category }) => category === "PIPES")
    .map(({ itemCode }) => ({ itemCode, ...plan(itemCode, shelf.get(itemCode)!) }))
    .filter(({ suggestedQty }) => suggestedQty > 0);
  // Three lines are needed for the count below to have one that is short, one that is over and one
  // that agrees.
  assert.ok(wanted.length >= 3);
  assert.ok(wanted.every(({ stopped, abc }) => stopped === null && abc !== "D"));

  const asked = PurchaseRequestCreateSchema.parse(
    sent({
      supplier: SUPPLIER,
      lines: wanted.map(({ itemCode, suggestedQty }) => ({
        itemCode,
        nameAr: `ماسورة ${itemCode}`,
        nameEn: null,
        quantity: suggestedQty,
        unitPrice: 8.25,
      })),
    }),
  );
  const sentAt = "2026-03-02T07:00:00Z";
  // Built from the parsed input and not from `wanted`, so the later steps work with what the
  // schema let through. Line numbers start at 1 and nothing is received yet.
  const request = PurchaseRequestSchema.parse({
    id: id(1),
    supplier: asked.supplier,
    status: "sent",
    savedAt: sentAt,
    sentAt,
    expectedDate: expectedDate(new Date(sentAt), DEFAULT_POLICY_SETTINGS.leadTimeDays),
    receivedAt: null,
    cancelledAt: null,
    late: false,
    createdBy: "سارة",
    updatedBy: null,
    createdAt: sentAt,
    updatedAt: sentAt,
    lines: asked.lines.map((line, i) => ({ ...line, lineNo: i + 1, receivedQty: 0 })),
  });
  /** What would be ordered of each line now. */
  const orderedAgain = (lines: typeof request.lines, isOpen: boolean) =>
    lines.map(({ itemCode, quantity, receivedQty }) => {
      // A closed request brings nothing more, so what it still lacks no longer counts as on order
      // and can be suggested again.
      const onOrder = isOpen ? onOrderQty(quantity, receivedQty) : 0;
      // Received goods are added to the shelf as it stood before the delivery, so `shelf` itself
      // is never changed and the function can be called for each stage.
      return plan(itemCode, shelf.get(itemCode)! + receivedQty, onOrder).suggestedQty;
    });
  // Nothing has arrived, but the whole quantity is on order, which is enough to bring each
  // suggestion down to zero. Without counting it, the same goods would be ordered twice.
  assert.ok(orderedAgain(request.lines, true).every((quantity) => quantity === 0));

  // The goods come a day late, with an invoice that a model reads from a photo.
  const arrival = SupplierDeliveryCreateSchema.parse(
    sent({
      clientId: id(2),
      locationCode: "WH-1",
      supplierCode: request.supplier!.code,
      arrivedAt: "2026-03-10T09:00:00+03:00",
      receivedByEmployeeId: null,
    }),
  );
  // The arrival was written with a +03:00 offset; as a `Date` it is one instant, 06:00 UTC, that
  // can be set against the check's UTC time.
  const arrivedAt = new Date(arrival.arrivedAt!);
  assert.ok(isLate(request.status, request.expectedDate, "2026-03-10"));

  // One pipe is sold by the carton: 25 riyals for 3.
  const prices = request.lines.map(({ unitPrice }, i) => (i === 0 ? "8.33333" : String(unitPrice)));
  // The total is worked out from prices cut to four decimals, 8.33333 becoming 8.3333, because the
  // delivery's lines are stored with the same rounding. From the longer price, total and lines
  // could differ on a large quantity.
  const paperTotal = documentTotals(
    request.lines.map(({ quantity }, i) => ({
      qty: String(quantity),
      unitPrice: String(round4(Number(prices[i]))),
    })),
  ).total;
  // The input is as untidy as a photo's reading: Arabic digits in the invoice number and item
  // codes, and quantities and totals as text with thousands separators and two decimals. Prices
  // stay text with up to five decimals.
  const reading = cleanSupplierInvoiceReading({
    supplierInvoiceNo: "INV-٧٧١",
    invoiceDate: "2026-03-09",
    supplierName: "مصنع الأنابيب",
    invoiceTotalIncl: printed(paperTotal),
    clear: true,
    note: null,
    noteEn: null,
    lines: request.lines.map(({ itemCode, nameAr, quantity }, i) => ({
      itemCode: inArabicDigits(itemCode),
      description: nameAr,
      unit: "حبة",
      qty: printed(quantity),
      unitPrice: prices[i],
    })),
  })!;
  // `clear` went in as true and must still be true after cleaning, so none of these ways of
  // writing numbers may count as unreadable.
  assert.ok(reading.clear);
  const invoice = SupplierDeliveryInvoiceSchema.parse(
    sent({
      supplierInvoiceNo: reading.supplierInvoiceNo,
      invoiceTotalIncl: reading.invoiceTotalIncl,
      lines: reading.lines.map(({ itemCode, description, unit, qty, unitPrice }) => ({
        itemCode,
        description,
        unit,
        invoicedQty: qty,
        // A paper may print more decimals than a delivery's line takes.
        unitPrice: unitPrice === null ? null : round4(unitPrice),
        receivedQty: null,
      })),
    }),
  );

  // Of the first pipe three are missing, of the second one there are two too many.
  const count = SupplierDeliveryCheckSchema.parse(
    sent({
      lines: invoice.lines.map(({ invoicedQty }, i) => ({
        lineNo: i + 1,
        receivedQty: invoicedQty + ([-3, 2][i] ?? 0),
      })),
    }),
  );
  // The offsets apply by position: the first line gets -3, the second +2, and from the third on
  // the list has no entry, so `?? 0` leaves the invoiced quantity.
  const checkedAt = new Date("2026-03-11T08:00:00Z");
  // Line numbers start at 1 and array positions at 0, hence the `- 1`. The invoiced quantity comes
  // from the invoice and the received one from the count, and the shortfall and excess are worked
  // out from the two together.
  const counted = count.lines.map(({ lineNo, receivedQty }): SupplierDeliveryLine => {
    const line = { ...invoice.lines[lineNo - 1]!, receivedQty };
    return {
      ...line,
      lineNo,
      shortQty: lineShortfall(line),
      overQty: lineExcess(line),
      resolution: null,
      resolutionRef: null,
      resolutionNote: null,
      resolvedAt: null,
      resolvedBy: null,
    };
  });
  // One short line is enough to make the whole delivery short, even though another line has two
  // pieces too many.
  const status = statusAfterCheck(counted);
  // The clock is read at the very moment of the check, when the time for the claim has only begun,
  // so it can't be late yet.
  const claim = deliveryClock({ status, checkDueAt: checkDueAt(arrivedAt), checkedAt }, checkedAt);
  assert.deepEqual([status, claim?.kind, claim?.late], ["short", "claim", false]);

  // While the supplier may still bring the rest, nobody orders it again.
  const receipt = PurchaseRequestReceiveSchema.parse(
    sent({ lines: counted.map(({ itemCode, receivedQty }) => ({ itemCode, receivedQty })) }),
  );
  // Joined by item code, not by position. The codes were printed in Arabic digits, so a hit for
  // each line also shows that the reading turned them back; a miss would throw here.
  const received = request.lines.map((line) => {
    const { receivedQty } = receipt.lines!.find(({ itemCode }) => itemCode === line.itemCode)!;
    return { ...line, receivedQty };
  });
  // For an order of 100, the first line now has 97 on the shelf and 3 on order. Together that is
  // what was ordered, so the suggestion stays at zero.
  assert.ok(orderedAgain(received, true).every((quantity) => quantity === 0));

  // It is credited instead, so it is wanted again.
  const answer = ShortfallResolveSchema.parse({ resolution: "credit_note", reference: "CN-٤٤" });
  // Only short lines take the supplier's answer. The line with two too many keeps a null
  // resolution, and `statusAfterCheck` must still call the delivery settled.
  const settled = counted.map((line) =>
    line.shortQty === 0
      ? line
      : {
          ...line,
          resolution: answer.resolution,
          resolutionRef: answer.reference!,
          resolvedAt: "2026-03-15T08:00:00Z",
          resolvedBy: "سارة",
        },
  );
  // With the request closed, the three missing pieces are neither on the shelf nor on order, so
  // exactly they come back. The other lines arrived in full or over and stay at zero.
  assert.deepEqual(orderedAgain(received, false), [3, ...received.slice(1).map(() => 0)]);

  // The ERP has the invoice 40 halalas lower, and the return as it should be.
  const [credit] = groupSupplierCredits(settled);
  const bill = (docNumber: string, docDate: string, totalIncl: number, supplierCode = SUPPLIER.code) => ({
    docNumber,
    docDate,
    totalIncl,
    supplierCode,
  });
  const total = reading.invoiceTotalIncl!;
  // Two decoys carry the exact total: P-1 is dated a month before the goods arrived, and P-2
  // belongs to another supplier. P-3 is 0.40 off but has the right supplier and a fitting date, so
  // an equal amount alone must not win.
  const bills = [
    bill("P-1", "2026-02-10", total),
    bill("P-2", "2026-03-12", total, "S-121"),
    bill("P-3", "2026-03-12", Number(subtractMoney(paperTotal, "0.40"))),
  ];
  const erpInvoice = matchPurchaseInvoice(
    { supplierCode: SUPPLIER.code, invoiceTotalIncl: total, arrivedAt },
    bills,
  );
  // 28.75 is the credit for the three missing pieces: 3 × 8.3333 is 24.9999, so 25.00, and 15% VAT
  // adds 3.75.
  const [erpReturn] = matchPurchaseReturns(
    [{ ...credit!, supplierCode: SUPPLIER.code }],
    [bill("R-1", "2026-03-16", 28.75)],
  );
  assert.deepEqual([erpInvoice?.docNumber, erpReturn?.docNumber], ["P-3", "R-1"]);
  // Drops `supplierCode`, which a bill carries here only so that it can be matched.
  const documentOf = ({ docNumber, docDate, totalIncl }: (typeof bills)[number]) => ({
    docNumber,
    docDate,
    totalIncl,
  });
  // `arrivedAt` and `checkedAt` are `Date` objects; `sent` turns them into ISO text before the
  // schema sees them. The status is worked out again from the settled lines, not carried over from
  // the count.
  const delivery = SupplierDeliverySchema.parse(
    sent({
      id: id(3),
      location: { code: arrival.locationCode, nameAr: "المستودع", nameEn: "Warehouse" },
      supplier: { code: arrival.supplierCode, name: SUPPLIER.nameAr },
      arrivedAt,
      receivedBy: null,
      recordedBy: "سارة",
      deliveryNoteNo: null,
      supplierInvoiceNo: invoice.supplierInvoiceNo,
      invoiceTotalIncl: invoice.invoiceTotalIncl,
      onyxInvoice: {
        state: "entered",
        bill: documentOf(erpInvoice!),
        asOf: "2026-03-31",
        answerable: null,
      },
      onyxCredits: [
        {
          creditNote: credit!.creditNote,
          expected: credit!.expected,
          state: "entered",
          ret: documentOf(erpReturn!),
          asOf: "2026-03-31",
          answerable: null,
        },
      ],
      hasInvoiceFile: true,
      cartonsOnNote: null,
      cartonsCounted: null,
      status: statusAfterCheck(settled),
      checkDueAt: checkDueAt(arrivedAt),
      checkedAt,
      checkedBy: "سارة",
      checkedLate: false,
      settledAt: "2026-03-15T08:00:00Z",
      note: null,
      cancelReason: null,
      clock: null,
      lines: settled,
      createdAt: arrivedAt,
      updatedAt: checkedAt,
    }),
  );
  assert.equal(delivery.status, "settled");

  // At the end of the month the supplier's statement tells the same story.
  const opening = "1250.00";
  const credited = String(credit!.expected);
  const paid = "2000.00";
  // What was owed before plus the invoice, less the credit and the payment. An invoice of 3,000.00
  // would give 1,250.00 + 3,000.00 - 28.75 - 2,000.00 = 2,221.25. The amounts stay decimal text,
  // so no binary rounding creeps in.
  const owed = subtractMoney(addMoney(opening, paperTotal), addMoney(credited, paid));
  // What raises the debt to the supplier stands under credit, what lowers it under debit. The `&&`
  // keeps an empty column null; `printed(null)` would give 0.00 instead.
  const line = (date: string, kind: string, debit: string | null, amount: string | null) => ({
    date,
    kind,
    reference: null,
    debit: debit && printed(debit),
    credit: amount && printed(amount),
    balance: null,
  });
  // The opening balance comes twice, in the head and as the first line, and the last day of the
  // period is in Arabic digits. The closing figure follows from the four lines, so the statement
  // adds up.
  const statement = cleanSupplierStatementReading({
    supplierName: "مصنع الأنابيب",
    periodFrom: "2026-03-01",
    periodTo: "٢٠٢٦-٠٣-٣١",
    opening: printed(opening),
    openingSide: "owed_to_supplier",
    closing: printed(owed),
    closingSide: "owed_to_supplier",
    clear: true,
    note: null,
    noteEn: null,
    lines: [
      line("2026-03-01", "opening", null, opening),
      line(reading.invoiceDate!, "invoice", null, paperTotal),
      line("2026-03-15", "return", credited, null),
      line("2026-03-25", "payment", paid, null),
    ],
  })!;
  assert.ok(statement.clear);
  // The printed lines are taken out of the head because they go into the comparison, whose rows
  // the stored detail then carries.
  const { lines: printedLines, ...head } = statement;
  const { onyxInvoice, onyxCredits } = delivery;
  const erpDocument = (kind: "invoice" | "return", document: ReturnType<typeof documentOf>) => ({
    id: document.docNumber,
    kind,
    docNumber: document.docNumber,
    date: document.docDate,
    amount: document.totalIncl,
  });
  // The ERP's balance is negative when the firm owes the supplier. It is 0.40 smaller than the
  // statement's, just as the matched invoice is. The payment is dated one day before the
  // statement's line and must still be paired with it.
  const comparison = compareSupplierStatement({
    periodFrom: statement.periodFrom,
    periodTo: statement.periodTo,
    closing: statement.closing,
    closingSide: statement.closingSide,
    lines: printedLines.map((row, i) => ({ ...row, lineNo: i + 1 })),
    documents: [
      erpDocument("invoice", onyxInvoice!.bill!),
      erpDocument("return", onyxCredits[0]!.ret!),
      { id: "V-1", kind: "payment", docNumber: "V-1", date: "2026-03-24", amount: -2000 },
    ],
    importedThrough: { invoice: "2026-03-31", return: "2026-03-31", payment: "2026-03-31" },
    onyxBalance: { closing: -Number(subtractMoney(owed, "0.40")), asOf: "2026-03-31" },
  });
  const detail = SupplierStatementDetailSchema.parse(
    sent({
      ...head,
      id: id(4),
      status: "completed",
      supplierCode: SUPPLIER.code,
      uploadedAt: "2026-04-01T08:00:00Z",
      readAt: "2026-04-01T08:01:00Z",
      fileKeys: ["statements/1.jpg"],
      readError: null,
      comparison,
    }),
  );
  // The opening row has no document behind it. The invoice counts as matched despite the 0.40, so
  // that gap has to show in the balance instead.
  assert.deepEqual(
    detail.comparison!.rows.map(({ outcome, onyx }) => [outcome, onyx?.docNumber]),
    [
      ["opening", undefined],
      ["matched", "P-3"],
      ["matched", "R-1"],
      ["matched", "V-1"],
    ],
  );
  // Strict equality holds only for a rounded difference; subtracting such amounts as plain floats
  // can leave a tiny remainder.
  assert.equal(detail.comparison!.balance.difference, -0.4);
});
