/** The first `length` UTF-16 units of a text, one less where the cut would leave half a character. */
export function clip(text: string, length: number): string {
  const cut = text.slice(0, length);
  return cut.length < text.length && endsInHalf(cut) ? cut.slice(0, -1) : cut;
}

const endsInHalf = (text: string) => /[\uD800-\uDBFF]$/.test(text);
