import { withoutDirectionMarks } from "../direction-marks.ts";

/** Reads a Saudi national short address, four letters and four digits, however it was typed. */
export function parseShortAddress(text: string | null | undefined): string | null {
  const typed = withoutDirectionMarks(text ?? "")
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x660))
    .replace(/[\s-]/g, "")
    .toUpperCase();
  return /^[A-Z]{4}[0-9]{4}$/.test(typed) ? typed : null;
}
