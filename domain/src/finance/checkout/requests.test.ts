import { complaints } from "../../testing/complaints.ts";
import {
  ApprovalAskSchema,
  ApprovalReturnSchema,
  ApprovalsQuerySchema,
  CounterApprovalAnswerSchema,
} from "./approvals.ts";
import { CounterPaymentWriteSchema } from "./counter-payments.ts";
import { BuyerWriteSchema } from "./customers.ts";
import { expectedCash } from "./drawer.ts";
import { CheckoutRequestSchema, PaymentLineWriteSchema } from "./order-checkout.ts";
import { OrderWriteSchema } from "./orders.ts";
import { ReturnWriteSchema } from "./returns.ts";
import { CashMovementWriteSchema, CashShiftSchema, ShiftCloseSchema } from "./shifts.ts";

const clientId = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
const locationCode = "BR-HM1";
const orderLine = { itemCode: " A1 ", qty: "2", unit: "كيس", unitPrice: "18.5" };
const order = { clientId, locationCode, lines: [orderLine] };
const transferNeedsReference = "reference: A transfer needs its reference";

test("an order takes its defaults, and may still be empty", () => {
  expect(OrderWriteSchema.parse(order)).toEqual({
    clientId,
    locationCode,
    customerNo: null,
    saleDiscount: "0",
    lines: [{ ...orderLine, itemCode: "A1", packSize: "1", discount: "0", fulfilment: "now" }],
  });
  expect(complaints(OrderWriteSchema, { ...order, lines: [] })).toEqual([]);
  expect(complaints(OrderWriteSchema, { ...order, lines: Array(101).fill(orderLine) })).toHaveLength(1);
});

test("a request is refused for a field it doesn't know, on every level", () => {
  const buyer = {
    clientId,
    locationCode,
    name: "مؤسسة البناء",
    vatNumber: "310000000000003",
    address: { buildingNo: "1", street: "س", district: "ح", city: "م", postalCode: "1" },
  };
  expect(BuyerWriteSchema.parse(buyer).address.country).toBe("SA");
  const unknown = 'Unrecognized key: "floor"';
  expect(complaints(BuyerWriteSchema, { ...buyer, address: { ...buyer.address, floor: 1 } })).toEqual([
    `address: ${unknown}`,
  ]);
  expect(complaints(OrderWriteSchema, { ...order, lines: [{ ...orderLine, floor: 1 }] })).toEqual([
    `lines.0: ${unknown}`,
  ]);
  const refunds = [{ method: "cash", amount: "1", floor: 1 }];
  const goods = { system: "tarvo", invoiceNumber: "1", lines: [{ lineNo: 1, qty: "1" }] };
  expect(complaints(ApprovalReturnSchema, { ...goods, refunds })).toEqual([`refunds.0: ${unknown}`]);
});

test.each([
  [{ method: "transfer", amount: "5" }, [transferNeedsReference]],
  [{ method: "transfer", amount: "5", reference: "  " }, [transferNeedsReference]],
  [{ method: "transfer", amount: "5", reference: "FT1" }, []],
  [{ method: "card", amount: "0.00" }, []],
])("paying by %j", (payment, expected) => {
  expect(complaints(PaymentLineWriteSchema, payment)).toEqual(expected);
});

test("an order is paid in one to five ways, none of them held money", () => {
  const cash = { method: "cash", amount: "5" };
  const accepts = (...payments: object[]) =>
    CheckoutRequestSchema.safeParse({ clientId, shiftId: clientId, expectedTotal: "5", payments }).success;
  expect([accepts(cash), accepts(), accepts(...Array(6).fill(cash))]).toEqual([true, false, false]);
  expect(accepts({ ...cash, method: "held" })).toBe(false);
});

test("money paid in at the counter is more than zero, and so is each document's part", () => {
  const payment = {
    clientId,
    shiftId: clientId,
    locationCode,
    kind: "on_account",
    customerNo: "C1",
    tender: "cash",
    amount: "5",
  };
  expect(CounterPaymentWriteSchema.parse(payment).allocations).toEqual([]);
  const allocations = [{ documentNumber: "1", amount: "0.00" }];
  expect(complaints(CounterPaymentWriteSchema, { ...payment, amount: "0", allocations })).toEqual([
    "amount: An amount must be more than zero",
    "allocations.0.amount: An allocation is more than zero",
  ]);
  expect(complaints(CounterPaymentWriteSchema, { ...payment, tender: "transfer" })).toEqual([
    transferNeedsReference,
  ]);
});

test.each([
  [{ kind: "pay_in", amount: "5" }, []],
  [{ kind: "pay_out", amount: "5", reason: " " }, ["reason: A pay-out needs a reason"]],
  [{ kind: "pay_out", amount: "0.00" }, ["amount: An amount must be more than zero"]],
])("the movement %j", (movement, expected) => {
  expect(complaints(CashMovementWriteSchema, { clientId, ...movement })).toEqual(expected);
});

test("a shift can be closed that gave more back than it took in", () => {
  const close = { clientId, countedCash: "0", cardBatchTotal: "-57.50" };
  expect(complaints(ShiftCloseSchema, close)).toEqual([]);
  expect(complaints(ShiftCloseSchema, { ...close, countedCash: "-1" })).toHaveLength(1);
  const closed = {
    expectedCash: expectedCash("0", [{ kind: "refund", amount: "20" }]),
    expectedCard: "-57.50",
  };
  const figures = CashShiftSchema.pick({ expectedCash: true, expectedCard: true, cardBatchTotal: true });
  expect(complaints(figures, { ...closed, cardBatchTotal: close.cardBatchTotal })).toEqual([]);
});

test("a refund by transfer may lack its reference, and goods go back to the shelf", () => {
  const request = {
    clientId,
    shiftId: clientId,
    locationCode,
    system: "onyx",
    invoiceNumber: "7",
    lines: [{ lineNo: 1, qty: "1" }],
    reason: "مكسور",
    refunds: [{ method: "transfer", amount: "0.00" }],
  };
  expect(ReturnWriteSchema.parse(request).lines[0]!.restock).toBe("shelf");
  expect(complaints(ReturnWriteSchema, { ...request, reason: " " })).toHaveLength(1);
});

test("a manager's PIN is 4 to 8 plain digits, and no complaint repeats it", () => {
  const answer = { decision: "approved", reason: "عميل قديم", managerUserId: clientId };
  const about = (pin: string) => complaints(CounterApprovalAnswerSchema, { ...answer, pin }).join();
  expect([about("0123"), about("12345678")]).toEqual(["", ""]);
  for (const pin of ["123", "123456789", "١٢٣٤", "12 34", "1234\n"]) {
    expect(about(pin)).toMatch(/^pin: /);
    expect(about(pin)).not.toContain(pin);
  }
});

test("approvals are asked for with little, and listed page by page", () => {
  const ask = { clientId, kind: "stock", locationCode, detail: "آخر كيس" };
  expect(complaints(ApprovalAskSchema, ask)).toEqual([]);
  expect(complaints(ApprovalAskSchema, { ...ask, detail: "  " })).toHaveLength(1);

  const after = `1:-1735689600000.25:${clientId}`;
  expect(ApprovalsQuerySchema.parse({ after, limit: "100", page: "2" })).toEqual({
    after,
    order: "newest",
    limit: 100,
    offset: 0,
    database: "main",
  });
  const refused = [{ limit: "101" }, { limit: "0" }, { offset: "-1" }, { after: clientId }];
  expect(refused.filter((query) => ApprovalsQuerySchema.safeParse(query).success)).toEqual([]);
});
