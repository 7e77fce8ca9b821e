import { type SpecMap } from "../names/specs.ts";
import { nominalPipeSizes } from "./compare-specs.ts";
import { type CatalogueItem, type PreparedEntry } from "./entries.ts";
import {
  comparedLine,
  describeFit,
  type EntryScore,
  type Fit,
  fitOf,
  type MatchLine,
} from "./score-entry.ts";

/**
 * What is offered where no entry has all words of a line, since a word too many, such as the make, mustn't hide the
 * thing: the entries that have the most of what the line tells, and at least half of it. Where a line tells an entry's
 * whole name, it may also say a lot besides: "mcb 32a schneider original made in france".
 */
export function nearestThings<Item extends CatalogueItem>(
  line: MatchLine,
  entries: readonly PreparedEntry<Item>[],
  count: number,
): EntryScore<Item>[] {
  // Without a quantity one of the bare numbers may be it.
  const compared = comparedLine(line.qty == null ? { ...line, hints: [] } : line);
  const { tokens, specs, hints } = compared;
  const half = (tokens.length + specs.size + hints.length) / 2;
  const found = entries
    .flatMap((entry) => fitOf(compared, entry) ?? [])
    .map((fit) => ({ fit, shared: sharedWith(specs, fit) }))
    .filter(({ fit, shared }) => shared >= half || !fit.saysMore);
  const most = found.reduce((max, { shared }) => Math.max(max, shared), 0);
  // A line without any number may ask for nothing: «مفتاح المستودع مع الحارس».
  if (most <= half && line.qty == null && !/\d/.test(line.phrase ?? "")) return [];
  return found
    .filter(({ shared }) => shared === most)
    .sort((a, b) => b.fit.score - a.fit.score)
    .slice(0, count)
    .map(({ fit }) => describeFit(line, fit));
}

/** How much of what a line tells an entry has: words, details such as sizes, and bare numbers. */
function sharedWith(specs: SpecMap, fit: Fit<CatalogueItem>): number {
  const isPipeOfSize = nominalPipeSizes(specs, fit.prepared.specs) === true;
  return fit.words + fit.specs.shared + Number(isPipeOfSize) + fit.numbers.confirmed;
}
