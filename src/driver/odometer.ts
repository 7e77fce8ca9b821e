import { foldDigits } from "../i18n/numbers-in-order";

const ODOMETER_MAX = 10_000_000;
/** One or two digits behind the last point or comma are tenths, while three are thousands. */
const TENTHS = /[.,٫][0-9]{1,2}[^0-9]*$/;

/** A reading as the driver typed it, with separators, tenths or a unit; null when it can't be one. */
export function parseOdometer(text: string): number | null {
  const digits = foldDigits(text)
    .replace(TENTHS, "")
    .replace(/[^0-9]/g, "");
  const reading = Number(digits);
  return digits !== "" && reading <= ODOMETER_MAX ? reading : null;
}
