/*
 * Tests how a customer's debt becomes one word and how an invoice's payment text becomes a kind,
 * with tables of inputs and expected words.
 */
import { billPaymentKind, debtLight } from "./debt.ts";

test.each([
  [{ known: false }, "unknown"],
  [{ balance: 1000 }, "ok"],
  [{ balance: 1000.01, overdueOpen: 5 }, "over_limit"],
  [{ balance: 9999, creditLimit: 0 }, "ok"],
  [{ creditLimit: null, overdueOpen: 5 }, "overdue"],
])("a debt with %j is %s", (figures, light) => {
  // The row's figures are spread last, so they replace these defaults.
  expect(debtLight({ known: true, creditLimit: 1000, balance: 0, overdueOpen: 0, ...figures })).toBe(light);
});

// "001" is read as the number 1, but the Arabic digit doesn't count as a code. "paid cash" is
// unknown because "cash" must come first, and "Mixed cash" is mixed because that pattern is tried
// earlier.
test.each([
  [null, "unknown"],
  ["  ", "unknown"],
  ["001", "cash"],
  ["2", "cheque"],
  ["5", "unknown"],
  ["٤", "unknown"],
  ["Cash sale", "cash"],
  ["paid cash", "unknown"],
  ["Credit card", "transfer"],
  ["bank account", "from_account"],
  ["Mixed cash", "mixed"],
  ["نقداً", "cash"],
  ["اجل", "credit"],
  ["مدى", "transfer"],
])("%j was paid by %s", (text, kind) => {
  expect(billPaymentKind(text)).toBe(kind);
});
