/** No phone number or bank account is longer, even with the blanks between its groups. */
const LONGEST = 48;

const GROUPS =
  /^(?=[+(]|[0589]|SA|AE)(?:\+?\(\+?\d{1,5}\)\d*|(?:\+\s?|SA|AE)?\d+)(?:[\s()+./\u2013-]{1,3}\d+){0,7}/i;

/** Phone numbers and bank accounts without their blanks: the beginning tells how many digits there are. */
const WHOLE = [
  /^(?:\+|00)?9660?\d{9}$/,
  /^(?:\+|00)(?!966)\d{11,13}$/,
  /^0[15]\d{8,9}$/,
  /^03\d{9}$/,
  /^9200\d{5}$/,
  /^800\d{7}$/,
  /^SA\d{22}$/i,
  /^AE\d{21}$/i,
];

/** A mobile number without its zero, as "50 123 4567", but not the sizes "50 100 3000". */
const WITHOUT_ZERO = /^5\d\s\d{3}\s\d\d(?!00)\d\d(?!\d)/;

/** A date is no phone number, although "05/12/2026 50" has as many digits as one. */
const DATE = /^\d\d?\W{1,3}\d\d?\W{1,3}20\d\d(?!\d)|^\d\d([./-])\d\d\1\d\d(?![\d./-])/;

/**
 * The phone number or bank account that begins at `start`, or null if none does. In "050 123 4567 25 bags" only the
 * length of a phone number tells that the 25 is another number.
 */
export function groupedNumberAt(text: string, start: number): string | null {
  const ahead = text.slice(start, start + LONGEST);
  const groups = GROUPS.exec(ahead)?.[0];
  if (!groups || DATE.test(ahead)) return null;
  const mobile = WITHOUT_ZERO.exec(ahead);
  if (mobile) return mobile[0];
  for (const { index, 0: digits } of groups.matchAll(/\d+/g)) {
    const number = groups.slice(0, index + digits.length);
    const compact = number.replace(/[^+\da-z]/gi, "");
    if (WHOLE.some((whole) => whole.test(compact))) return number;
  }
  return null;
}
