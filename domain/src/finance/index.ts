export * from "./checkout/amounts.ts";
export * from "./checkout/approvals.ts";
export * from "./checkout/buyers.ts";
export * from "./checkout/counter-payments.ts";
export * from "./checkout/crossings.ts";
export * from "./checkout/customers.ts";
export * from "./checkout/documents.ts";
export * from "./checkout/drawer.ts";
export * from "./checkout/handover.ts";
export * from "./checkout/invoice-view.ts";
export * from "./checkout/items.ts";
export * from "./checkout/location-switches.ts";
export * from "./checkout/mobile-search.ts";
export * from "./checkout/numbers.ts";
export * from "./checkout/order-checkout.ts";
export * from "./checkout/order-states.ts";
export * from "./checkout/orders.ts";
export * from "./checkout/payments.ts";
export * from "./checkout/refusals.ts";
export * from "./checkout/return-pricing.ts";
export * from "./checkout/return-rules.ts";
export * from "./checkout/returns.ts";
export * from "./checkout/routes.ts";
export * from "./checkout/shared-records.ts";
export * from "./checkout/shift-movements.ts";
export * from "./checkout/shifts.ts";
export * from "./checkout/vocabulary.ts";
export * from "./ledger/account-category.ts";
export * from "./ledger/arrangement-matcher.ts";
export * from "./ledger/arrangement-records.ts";
export * from "./ledger/arrangement-rules.ts";
export * from "./ledger/balances.ts";
export * from "./ledger/cash-closing.ts";
export * from "./ledger/cash-flow.ts";
export * from "./ledger/ledger-accounts.ts";
export * from "./ledger/ledger-check.ts";
export * from "./ledger/parties.ts";
export * from "./ledger/payroll-check.ts";
export * from "./ledger/pnl-categories.ts";
export * from "./ledger/profit-and-loss.ts";
export * from "./ledger/vat-documents.ts";
export * from "./ledger/vat-summary.ts";
export {
  ARRANGEMENT_KINDS,
  type ArrangementAccountSettings,
  arrangementExpectedAccount,
  type ArrangementKind,
  configureArrangementAccounts,
  isArrangementAccount,
} from "./ledger/arrangement-accounts.ts";
export { ARRANGEMENT_PERIODS, type ArrangementPeriod } from "./ledger/arrangement-period.ts";
export { PnlCategorySchema } from "./ledger/report-forms.ts";
export * from "./tax/books-review.ts";
export * from "./tax/bridge-conversion.ts";
export * from "./tax/bridge-paths.ts";
export * from "./tax/bridge-records.ts";
export * from "./tax/documents.ts";
export * from "./tax/engine-records.ts";
export * from "./tax/engine-refs.ts";
export * from "./tax/vocabulary.ts";
