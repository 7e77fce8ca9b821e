import { fromHalalas, subtractMoney, toHalalas } from "../../foundation/money.ts";

/** The kinds that a cashier records by hand; sales and refunds bring their own movements. */
export const MANUAL_CASH_MOVEMENT_KINDS = ["float", "pay_in", "pay_out", "drop"] as const;

export const CASH_MOVEMENT_KINDS = ["float", "sale", "refund", "pay_in", "pay_out", "drop"] as const;
export type CashMovementKind = (typeof CASH_MOVEMENT_KINDS)[number];

export const CASH_MOVEMENT_SIGN: Readonly<Record<CashMovementKind, 1 | -1>> = {
  float: 1,
  sale: 1,
  refund: -1,
  pay_in: 1,
  pay_out: -1,
  drop: -1,
};

/**
 * What the drawer should hold, below zero when more was taken out than it had. The opening float is not among
 * the movements.
 */
export function expectedCash(
  openingFloat: string,
  movements: readonly { kind: CashMovementKind; amount: string }[],
): string {
  let cash = toHalalas(openingFloat);
  for (const { kind, amount } of movements) {
    const halalas = toHalalas(amount);
    if (halalas < 0n) throw new Error("A cash movement amount is positive; its kind gives the sign");
    cash += halalas * BigInt(CASH_MOVEMENT_SIGN[kind]);
  }
  return fromHalalas(cash);
}

/** Below zero when the drawer is short. */
export const cashDifference = (counted: string, expected: string): string => subtractMoney(counted, expected);
