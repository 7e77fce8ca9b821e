/*
 * Takes one chat message through quoting, delivery and truck loading, checking at each step that
 * the result fits the next schema. The message is read twice, by way of a masked text with a
 * made-up model answer and by the rules alone, and both readings must find the same goods. The
 * rules' lines then become a priced draft, a quotation, a delivery request and a truck's load.
 * Lines are joined by position from matching to the request, so their order must not change on the
 * way.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import {
  cleanReading,
  entryFinder,
  indexNames,
  kitNeeds,
  maskGuidance,
  maskRequest,
  matchStatus,
  parseRequest,
  prepareEntry,
  priceCheck,
  priceGuidance,
  QuoteDraftSchema,
  rankEntries,
  rankSubstitutes,
  readItemPhrase,
  requestLines,
  SYNTHETIC_QUOTE_CATALOG,
  unmaskDeep,
} from "@tarvo/domain/catalogue";
import {
  DispatchDayPlanSchema,
  estimateItemSize,
  planDispatchDay,
  stopLoad,
  tripLoad,
  TripLoadSchema,
  VEHICLE_SPECS,
  vehicleSpec,
} from "@tarvo/domain/fleet";
import {
  DeliveryRequestSchema,
  DeliveryRequestWriteSchema,
  PublicQuotationSchema,
  QUOTATION_TERMS,
  quotationAmounts,
  quotationCanMove,
  quotationNumber,
  QuotationWriteSchema,
  requestCanMove,
  requestNumber,
  SalesQuotationSchema,
} from "@tarvo/domain/sales";

const id = (last: number) => `5f0e5a52-7a0c-4c55-9d5f-${String(last).padStart(12, "0")}`;
const at = "2026-03-02T10:00:00+03:00";

/**
 * Seven lines: a sender's header, the project, four goods and a contact. Three goods start with an
 * Arabic-digit quantity; the pipe's stands at the end, after 110 mm and 3 metres, which must not
 * be taken for it.
 */
const MESSAGE = `[١٠:١٥ ص، ٢/٣/٢٠٢٦] ابو خالد: السلام عليكم
مشروع فيلا النرجس
١٠ كوع كتم صوت 110 مم 90 درجة
٢ مضخة غطاس 2 حصان
ماسورة كتم صوت 110 مم 3 متر عدد 6
١ طبلون توزيع 12 خط
للتواصل محمد القحطاني 0501234567 موقعنا https://maps.app.goo.gl/AbC12`;

test("a customer's message becomes a quotation, a delivery request and a stop on a truck", () => {
  // The outside model sees no name, number or link; its answer comes back with them.
  const names = indexNames([{ name: "محمد القحطاني", kind: "CUSTOMER" }]);
  // Only the contact's full name is in the index. The sender in the header isn't, yet must be
  // masked as well, so the masking can't rest on the index alone.
  const { text: masked, vault } = maskRequest(MESSAGE, { names });
  assert.doesNotMatch(masked, /0501234567|خالد|القحطاني|goo\.gl/);
  const contactLine = requestLines(masked).at(-1)!;
  const answer = {
    items: [{ line: 5, item: "ماسورة كتم صوت 110 مم 3 متر", qty: 6, note: contactLine.text }],
  };
  // The answer is cleaned while still masked, and the real values are put back last from the vault
  // of this one message.
  const [item] = unmaskDeep(cleanReading(answer), vault.map)!.items;
  assert.match(item!.note!, /القحطاني.*0501234567.*AbC12/);

  // The rules read the same message themselves.
  const read = parseRequest(MESSAGE, 100).lines;
  // The header, the project and the contact line have no quantity and drop out. From here on
  // positions are 0 elbow, 1 pump, 2 pipe and 3 board.
  const lines = read.filter(({ qty }) => qty !== null);
  assert.deepEqual(
    lines.map(({ qty, group }) => [qty, group]),
    [10, 2, 6, 1].map((qty) => [qty, "فيلا النرجس"]),
  );
  const catalogue = SYNTHETIC_QUOTE_CATALOG.map((item) => ({ ...item, nameEn: null }));
  const find = entryFinder(catalogue.map(prepareEntry));
  const matches = lines.map((line) => rankEntries(line, find(line)));
  // The contact line must match nothing, or a name or phone number could end up as goods on the
  // quotation.
  const contact = read.at(-1)!;
  assert.equal(matchStatus(rankEntries(contact, find(contact))), "none");
  assert.deepEqual(
    matches.map((candidates) => [matchStatus(candidates), candidates[0]!.entry.itemCode]),
    [
      ["matched", "Q-1011"],
      ["matched", "Q-2001"],
      ["matched", "Q-1041"],
      ["matched", "Q-3001"],
    ],
  );
  // The goods are found for the model's item as for the line that the rules have read.
  const wanted = { ...readItemPhrase(item!.item), phrase: item!.item, qty: item!.qty, unit: item!.unit };
  // Gives the model's item the same shape as a parsed line, with its phrase, quantity and unit
  // added, so that one search serves both readings.
  const found = rankEntries(wanted, find(wanted));
  assert.deepEqual([matchStatus(found), found[0]!.entry.itemCode], ["matched", "Q-1041"]);

  // Two pumps need floats and a board its breakers; there is dead stock that could stand in for the elbows.
  const needs = kitNeeds(
    lines.map(({ tokens, qty, specs }) => {
      // Goods without this spec fall back to an empty list, so `ways` is undefined and becomes
      // null below. For the board it is 12.
      const [ways] = specs.get("ways") ?? [];
      return { tokens, qty: qty ?? 1, ways: ways === undefined ? null : Number(ways) };
    }),
  );
  // `from` holds positions in `lines`. Two pumps need two floats, and one board with 12 ways needs
  // 12 breakers.
  assert.deepEqual(
    needs.map(({ rule, qty, from }) => [rule, qty, from]),
    [
      ["pump_float", 2, [1]],
      ["board_breakers", 12, [3]],
    ],
  );
  const elbow = matches[0]![0]!.entry;
  // Spreading the elbow keeps the fields prepared for matching, so the two agree in their specs
  // although the name differs. The 400 in stock cover the 10 wanted.
  const stock = {
    ...elbow,
    itemCode: "D-1",
    nameAr: "كوع كتم صوت 110 مم 90 درجة رمادي",
    price: 14,
    cost: 9,
    available: 400,
    kind: "dead" as const,
    lastSaleMonth: "2025-01",
  };
  const [substitute] = rankSubstitutes(elbow, [stock], 10, "2026-03");
  assert.equal(substitute?.candidate.itemCode, "D-1");

  // Null marks what isn't known, so the price has to come from the cost, the list price and the
  // last sale.
  const guidance = priceGuidance({
    cost: 12,
    landedCost: 12.4,
    listPrice: elbow.price,
    last: { price: 15.5, date: "2026-01-10" },
    usualDiscount: null,
    others: null,
    sold: null,
  });
  // The floor would give away how low a price may go, so it is null for someone who may not see
  // it.
  const shown = maskGuidance(guidance, false);
  assert.equal(shown.floor, null);
  // The first line shows the masked price, while its check uses the unmasked guidance, since the
  // masked floor is null. The other lines take their catalogue price. The zero totals aren't used
  // later; the amounts are worked out from the written lines.
  const draft = QuoteDraftSchema.parse({
    customer: { customerNo: "C-1020", name: "مؤسسة البناء" },
    skipped: [],
    vatRate: 0.15,
    historyMonths: 12,
    deadStockDiscount: 0,
    generatedAt: "2026-03-02T07:00:00Z",
    lines: matches.map((candidates, i) => ({
      index: i,
      sourceLine: lines[i]!.source,
      raw: lines[i]!.raw,
      group: lines[i]!.group,
      qty: lines[i]!.qty,
      unit: lines[i]!.unit,
      status: "matched",
      notes: lines[i]!.notes,
      short: false,
      item: {
        ...candidates[0]!.entry,
        status: "active",
        available: 50,
        elsewhere: null,
        price: i === 0 ? shown : { ...shown, suggested: candidates[0]!.entry.price },
      },
      candidates: candidates.map(({ entry, score, reasons }) => ({
        ...entry,
        available: 50,
        score,
        reasons,
      })),
      priceCheck: i === 0 ? priceCheck(guidance.suggested, guidance.floor) : null,
    })),
    suggestions: [],
    totals: { subtotal: 0, vat: 0, total: 0, priced: 4, unpriced: 0 },
  });

  // Quoted, accepted on the customer's page, converted.
  const written = QuotationWriteSchema.parse({
    customerNo: draft.customer!.customerNo,
    lines: draft.lines.map(({ item, qty, raw }) => ({
      itemCode: item!.itemCode,
      qty,
      unitPrice: item!.price.suggested,
      sourceText: raw,
    })),
  });
  const amounts = quotationAmounts(written.lines);
  // `amounts.lines` has one entry for each written line, in the same order, so each line finds its
  // amounts by position.
  const publicLines = written.lines.map(({ itemCode, qty, unitPrice }, i) => ({
    lineNo: i + 1,
    itemCode,
    nameAr: draft.lines[i]!.item!.nameAr,
    nameEn: null,
    unit: null,
    qty,
    unitPrice,
    ...amounts.lines[i],
    note: null,
  }));
  const { subtotalExcl, vatAmount, totalIncl } = amounts;
  const totals = { vatRate: 0.15, subtotalExcl, vatAmount, totalIncl };
  const number = quotationNumber(2026, 7);
  PublicQuotationSchema.parse({
    number,
    status: "sent",
    customerName: "مؤسسة البناء",
    issuedAt: at,
    validUntil: "2026-03-09",
    ...totals,
    notes: null,
    lines: publicLines,
    terms: QUOTATION_TERMS,
    company: {
      nameAr: "ترفو سلفان",
      nameEn: null,
      crNumber: null,
      vatNumber: null,
      phone: null,
      address: null,
      contacts: [],
      updatedAt: null,
    },
  });
  // `slice(1)` shifts the list by one, so `steps[i]` is the step before `to`: at 0 it checks draft
  // to sent, at 2 accepted to converted.
  const steps = ["draft", "sent", "accepted", "converted"] as const;
  assert.ok(steps.slice(1).every((to, i) => quotationCanMove(steps[i]!, to)));
  const quotation = SalesQuotationSchema.parse({
    id: id(1),
    number,
    status: "converted",
    salesman: null,
    branchCode: "BR-HM1",
    visitId: null,
    visitDate: null,
    validUntil: "2026-03-09",
    ...totals,
    notes: null,
    share: null,
    sentAt: at,
    acceptedAt: at,
    expiredAt: null,
    convertedAt: at,
    convertedRequestId: id(2),
    createdAt: at,
    updatedAt: at,
    customer: { customerNo: written.customerNo, name: "مؤسسة البناء" },
    lines: publicLines.map((line) => ({ ...line, priceCheck: "ok" })),
  });

  // Only codes and quantities are passed on, no prices. No size is given either, so the one used
  // from here on is whatever the parse returns.
  const { size, lines: asked } = DeliveryRequestWriteSchema.parse({
    customerNo: written.customerNo,
    lines: quotation.lines.map(({ itemCode, qty }) => ({ itemCode, qty })),
  });
  // Takes the id that the quotation names as its converted request, so the two point at each
  // other. In the lines the asked fields are spread last and win over the quoted ones.
  const request = DeliveryRequestSchema.parse({
    id: quotation.convertedRequestId,
    number: requestNumber(2026, 42),
    status: "new",
    source: "quotation",
    customer: quotation.customer,
    siteId: null,
    quotation: { id: quotation.id, number },
    size,
    invoiceNumbers: [],
    requestedDate: null,
    note: null,
    salesman: null,
    stopId: null,
    plannedAt: null,
    rejectedAt: null,
    rejectReason: null,
    closedAt: null,
    createdAt: at,
    updatedAt: at,
    lines: asked!.map((line, i) => ({ ...publicLines[i], ...line })),
  });

  // Goods get their sizes, the order its truck.
  const load = {
    id: id(3),
    sequence: 1,
    size: request.size,
    status: "pending" as const,
    lines: request.lines.map(({ itemCode, nameAr, nameEn, unit, qty }) => ({
      itemCode,
      nameAr,
      nameEn,
      qty,
      size: estimateItemSize({ itemCode, nameAr, nameEn, category: null, unit }),
    })),
  };
  // With no category given, sizes rest on the name, code and unit. The longest piece is the
  // 3-metre pipe, hence 300 cm.
  const cargo = stopLoad(load);
  assert.equal(cargo.longestCm, 300);
  // Null measurements leave the values of the vehicle's class in force, which the trip's
  // `usesClassDefaults` states below. The small truck becomes TRK-01, the large one TRK-02.
  const [small, large] = (["truck_small", "truck_6m"] as const).map((vehicleClass, i) => ({
    id: id(10 + i),
    code: `TRK-0${i + 1}`,
    vehicleClass,
    capacityLoads: 2 + i,
    loadSpec: vehicleSpec(VEHICLE_SPECS[vehicleClass], {
      payloadKg: null,
      bedLengthCm: null,
      bedWidthCm: null,
      bedHeightCm: null,
    }),
  }));
  const driver = { code: "E1002", role: "driver" as const, classes: null, recentTrips: 3 };
  // The large truck is listed first and the small one is still expected, so the choice can't
  // simply be the first that fits.
  const plan = planDispatchDay(
    [{ key: request.id, number: request.number, area: "النرجس", load }],
    [large!, small!],
    [driver],
  );
  const [trip] = plan.trips;
  assert.deepEqual([plan.waiting, trip!.vehicle.code, trip!.driver.code], [[], "TRK-01", "E1002"]);
  assert.ok(requestCanMove(request.status, "planned"));
  // Worked out from the planned trip's own stops and truck and not from `load`, so it describes
  // what the planner decided.
  const loaded = tripLoad(
    trip!.stops.map((order) => order.load),
    trip!.vehicle.loadSpec,
  );
  TripLoadSchema.parse({
    ...loaded,
    tripId: id(4),
    vehicle: {
      code: "TRK-01",
      nameAr: "شاحنة",
      nameEn: "Truck",
      vehicleClass: "truck_small",
      spec: trip!.vehicle.loadSpec,
      usesClassDefaults: true,
    },
    stops: loaded.stops.map((stop) => ({ ...stop, customerName: "مؤسسة البناء", size: load.size })),
  });
  // The truck is loaded in reverse: with three stops the first gets load position 3 and the last
  // gets 1. With the single stop here, sequence and position are both 1.
  DispatchDayPlanSchema.parse({
    branchCode: "BR-HM1",
    date: "2026-03-03",
    published: false,
    waiting: plan.waiting,
    trips: [
      {
        id: id(4),
        published: false,
        truckCode: "TRK-01",
        driverCode: "E1002",
        driverName: "عمران",
        source: "straight_line",
        stops: trip!.stops.map((order, i) => ({
          id: order.load.id,
          number: order.number,
          area: order.area,
          customerName: null,
          customerNameEn: null,
          promisedDate: null,
          sequence: i + 1,
          loadPosition: trip!.stops.length - i,
        })),
      },
    ],
  });
});
