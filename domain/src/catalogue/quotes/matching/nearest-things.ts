import { type QuoteToken } from "../names/quote-tokens.ts";
import { crossSizes } from "./compare-specs.ts";
import { type CatalogueItem, type PreparedEntry } from "./entries.ts";
import { leavesSizeOpen } from "./joined-sizes.ts";
import { thingsAsked } from "./named-thing.ts";
import {
  comparedLine,
  type ComparedLine,
  describeFit,
  type EntryScore,
  type Fit,
  fitOf,
  type MatchLine,
} from "./score-entry.ts";

/**
 * What is offered where no entry has all words of a line, since a word too many, such as the make, mustn't hide the
 * thing. The line must tell which one it means or all of the name, unless there are only a few such things to choose
 * from.
 */
export function nearestThings<Item extends CatalogueItem>(
  line: MatchLine,
  entries: readonly PreparedEntry<Item>[],
  count: number,
): EntryScore<Item>[] {
  const asked = thingsAsked(line);
  const isAsked = ({ canon }: QuoteToken) => asked.includes(canon);
  const ofKind = entries.filter(
    ({ things, english }) => things.some(isAsked) || english?.things.some(isAsked),
  );
  // Without a quantity the line may ask for nothing: «مفتاح المستودع مع الحارس».
  const areFew = line.qty != null && ofKind.length <= count;
  const compared = comparedLine(line);
  return ofKind
    .flatMap((entry) => fitOf(compared, entry) ?? [])
    .filter((fit) => areFew || !fit.saysMore || tellsWhich(compared, fit))
    .sort((a, b) => b.score - a.score)
    .slice(0, count)
    .map((fit) => describeFit(line, fit));
}

/**
 * Whether a line tells which of such things it means: by the size, also in another unit, as 4 inches of a pipe are 110
 * mm, or where it tells no size by another detail, such as the colour.
 */
function tellsWhich(line: ComparedLine, { prepared, specs }: Fit<CatalogueItem>): boolean {
  const told = [...line.told, ...line.hints];
  if (told.length === 0) return specs.shared > 0;
  if (leavesSizeOpen(line, prepared.joined)) return false;
  return (
    prepared.allNumbers.some((number) => told.includes(number)) ||
    crossSizes(line.specs, prepared.specs) === true
  );
}
