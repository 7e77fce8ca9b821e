import { normalizeDigits } from "../../../foundation/text.ts";
import { asksFor } from "./line.ts";

const LIST_NUMBER = /^\s*(\d{1,3})(?:\s*[-)–—:_]+|\.(?!\d))\s*(\S.*)$/;

interface Numbered {
  number: number;
  /** What stands behind the number. */
  rest: string;
}

function numberedText(text: string): Numbered | null {
  const match = LIST_NUMBER.exec(normalizeDigits(text));
  return match && { number: Number(match[1]), rest: text.slice(text.length - match[2]!.length) };
}

const asksQuantity = ({ rest }: Numbered) => asksFor(rest, ({ qty }) => qty !== null);

/** A number in front may also be a quantity: it is a list's only where others count on from it. */
function isList(run: readonly Numbered[]): boolean {
  const startsAtOne = run[0]!.number === 1;
  if (run.length === 2) return startsAtOne && run.every(asksQuantity);
  return run.length > 2 && (startsAtOne || run.some(asksQuantity));
}

/** Finds the numbers of lists among the texts; the answer gives a text without its number. */
export function listNumbers(texts: readonly string[]): (at: number) => string {
  const runs: { members: Numbered[]; isList?: boolean }[] = [];
  const places = texts.map((text) => {
    const numbered = numberedText(text);
    if (!numbered) return null;
    const last = runs.at(-1);
    const goesOn = last?.members.at(-1)!.number === numbered.number - 1;
    const run = goesOn ? last! : { members: [] };
    if (!goesOn) runs.push(run);
    run.members.push(numbered);
    return { run, rest: numbered.rest };
  });
  return (at) => {
    const place = places[at];
    if (!place) return texts[at]!;
    // Judged when asked for, because a request may be read only in part.
    place.run.isList ??= isList(place.run.members);
    return place.run.isList ? place.rest : texts[at]!;
  };
}
