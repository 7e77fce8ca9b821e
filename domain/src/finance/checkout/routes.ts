/** Paths of the counter, without the version prefix. */
export const CHECKOUT_ROUTES = {
  today: "/checkout/today",
  shifts: "/checkout/shifts",
  shiftClose: "/checkout/shifts/{id}/close",
  shiftMovements: "/checkout/shifts/{id}/movements",
  items: "/checkout/items",
  customers: "/checkout/customers",
  customer: "/checkout/customers/{no}",
  buyers: "/checkout/buyers",
  orders: "/checkout/orders",
  order: "/checkout/orders/{id}",
  orderHold: "/checkout/orders/{id}/hold",
  orderResume: "/checkout/orders/{id}/resume",
  orderCheckout: "/checkout/orders/{id}/checkout",
  orderHandover: "/checkout/orders/{id}/handover",
  invoices: "/checkout/invoices",
  invoice: "/checkout/invoices/{id}",
  documents: "/checkout/documents",
  returns: "/checkout/returns",
  payments: "/checkout/payments",
  approvals: "/checkout/approvals",
  approval: "/checkout/approvals/{id}",
  approvalAnswer: "/checkout/approvals/{id}/answer",
} as const;

/** Paths of the managers' console, outside the counter's workspace. */
export const CHECKOUT_MANAGEMENT_ROUTES = {
  approvals: "/approvals",
  approvalAnswer: "/approvals/{id}/answer",
  locationSwitches: "/locations/switches",
  locationSwitch: "/locations/{code}/switch",
} as const;
