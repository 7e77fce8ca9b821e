import { createHash } from "node:crypto";

/** The same id for the same names, so that a restarted stand-in still knows what a phone speaks of. */
export function namedId(...names: (string | number)[]): string {
  const digits = createHash("sha256").update(names.join("\n")).digest("hex");
  const part = (from: number, length: number) => digits.slice(from, from + length);
  return `${part(0, 8)}-${part(8, 4)}-8${part(12, 3)}-a${part(15, 3)}-${part(18, 12)}`;
}
