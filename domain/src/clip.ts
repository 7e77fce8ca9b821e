/** The first `length` UTF-16 units of a text, one less where the cut would leave half a character. */
export function clip(text: string, length: number): string {
  const cut = text.slice(0, length);
  return cut.length < text.length && endsInHalf(cut) ? cut.slice(0, -1) : cut;
}

/** The last `length` UTF-16 units, cut with the same care. */
export function clipToEnd(text: string, length: number): string {
  const cut = length > 0 ? text.slice(-length) : "";
  return cut.length < text.length && /^[\uDC00-\uDFFF]/.test(cut) ? cut.slice(1) : cut;
}

const endsInHalf = (text: string) => /[\uD800-\uDBFF]$/.test(text);
