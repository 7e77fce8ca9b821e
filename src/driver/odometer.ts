import { foldDigits } from "../i18n/numbers-in-order";

const ODOMETER_MAX = 10_000_000;

/** A reading as the driver typed it, with separators or a unit; null when it can't be one. */
export function parseOdometer(text: string): number | null {
  const digits = foldDigits(text).replace(/[^0-9]/g, "");
  const reading = Number(digits);
  return digits !== "" && reading <= ODOMETER_MAX ? reading : null;
}
