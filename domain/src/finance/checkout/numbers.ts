export const ORDER_NUMBER_PATTERN = /^O-\d{4}-\d{5,}$/;
export const RECEIPT_NUMBER_PATTERN = /^R-\d{4}-\d{5,}$/;

/** The numbers of customers who were created on the platform, not in the ERP. */
export const TARVO_CUSTOMER_PATTERN = /^T-\d{6,}$/;

export const orderNumber = (year: number, sequence: number): string =>
  `O-${year}-${digitsOf("order", sequence, 5)}`;

export const receiptNumber = (year: number, sequence: number): string =>
  `R-${year}-${digitsOf("receipt", sequence, 5)}`;

export const tarvoCustomerNumber = (sequence: number): string => `T-${digitsOf("customer", sequence, 6)}`;

export const isTarvoCustomerNumber = (text: string): boolean => TARVO_CUSTOMER_PATTERN.test(text);

/** Raises for anything but a whole number from 1, so that no document gets a number that another may have. */
function digitsOf(kind: string, sequence: number, width: number): string {
  if (!Number.isSafeInteger(sequence) || sequence < 1) {
    throw new Error(`Not a ${kind} sequence value: ${String(sequence)}`);
  }
  return String(sequence).padStart(width, "0");
}
