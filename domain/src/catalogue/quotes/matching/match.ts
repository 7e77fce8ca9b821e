import { type QuoteToken } from "../names/quote-tokens.ts";
import { isPieceWord } from "../names/quote-units.ts";
import { ATTRIBUTE_CLASSES } from "../names/variant-classes.ts";
import { QUOTE_RULES } from "../rules.ts";
import { type CatalogueItem, catalogueSpelling, type PreparedEntry } from "./entries.ts";
import { asksForThing, attributesOf, describes, leavesThingOut } from "./named-thing.ts";
import { nearestThings } from "./nearest-things.ts";
import { otherReading } from "./other-reading.ts";
import {
  comparedLine,
  describeFit,
  type EntryScore,
  type Fit,
  fitOf,
  mayAskForSize,
  type MatchLine,
} from "./score-entry.ts";
import { bestHit, canHit } from "./word-hits.ts";

export interface MatchCandidate<Item extends CatalogueItem = CatalogueItem> extends EntryScore<Item> {
  /**
   * Whether a person must compare the names, since the entry lacks a word of the line, has it only with another letter
   * or may be another thing than the one asked for.
   */
  needsNameReview: boolean;
}

/**
 * The entries that a line may mean, best first. Of a whole catalogue `entryFinder` finds those worth a look. Where none
 * has all words of the line, the nearest are offered to a person.
 */
export function rankEntries<Item extends CatalogueItem>(
  line: MatchLine,
  entries: readonly PreparedEntry<Item>[],
  count: number = QUOTE_RULES.candidates,
): MatchCandidate<Item>[] {
  const other = otherReading(line);
  if (!hasAllWords(line, entries) && !(other && hasAllWords(other, entries))) {
    return nearestThings(line, entries, count).map((thing) => ({ ...thing, needsNameReview: true }));
  }
  const found = candidatesOf(line, entries, count);
  if (!other || found.some(fitsFully)) return found;
  const others = candidatesOf(other, entries, count).map((candidate) => ({
    ...candidate,
    needsNameReview: line.qty === null || !tellsAll(other, candidate),
  }));
  const isOther = ({ entry }: MatchCandidate<Item>) => others.some((candidate) => candidate.entry === entry);
  return [...others, ...found.filter((candidate) => !isOther(candidate))].slice(0, count);
}

/**
 * Whether a line tells enough of a thing that comes in sheets: its name and a size, as in «جبس 12 مم». In «جبس» the
 * size is missing, and «حديد 12 مم» names only a material.
 */
const tellsAll = ({ tokens }: MatchLine, candidate: MatchCandidate): boolean =>
  isToldInFull(candidate) &&
  candidate.reasons.includes("size") &&
  tokens.some(({ word }) => !describes(word));

interface Found<Item extends CatalogueItem = CatalogueItem> {
  fit: Fit<Item>;
  needsNameReview: boolean;
}

function candidatesOf<Item extends CatalogueItem>(
  line: MatchLine,
  entries: readonly PreparedEntry<Item>[],
  count: number,
): MatchCandidate<Item>[] {
  const details = nameWordsOf(line);
  const compared = comparedLine(line);
  // «18 ملي لوح» may be of any board.
  const namesNothing = line.tokens.every(({ word }) => isPieceWord(word));
  const found: Found<Item>[] = [];
  for (const prepared of entries) {
    const fit = fitOf(compared, prepared);
    if (!fit || fit.score < QUOTE_RULES.candidateMin) continue;
    const support = quoteNameSupport(details, fit.prepared);
    if (support === "missing") continue;
    const needsNameReview =
      namesNothing ||
      support === "spelling" ||
      isSpecialKind(line, fit.prepared) ||
      mayMeanOther(details, fit.prepared) ||
      !asksForThing(line.tokens, fit.prepared);
    found.push({ fit, needsNameReview });
  }
  const isInDoubt = found.some(({ fit }) => mayAskForSize(line, fit));
  const hasOthers = found.some(({ fit, needsNameReview }) => needsNameReview && fit.unit !== "unit_differs");
  for (const candidate of found) {
    candidate.needsNameReview ||= hasOthers && leavesThingOut(line.tokens, candidate.fit.prepared);
  }
  found.sort(
    (a, b) =>
      Number(a.needsNameReview) - Number(b.needsNameReview) ||
      Number(a.fit.needsPipeSpecReview) - Number(b.fit.needsPipeSpecReview) ||
      b.fit.score - a.fit.score ||
      Number(a.fit.saysMore) - Number(b.fit.saysMore) ||
      a.fit.synonyms - b.fit.synonyms,
  );
  const withReasons = ({ fit, needsNameReview }: Found<Item>): MatchCandidate<Item> => ({
    ...describeFit(line, fit),
    needsNameReview: needsNameReview || isInDoubt,
  });
  const first = found.slice(0, count).map(withReasons);
  if (count === 1 || matchStatus(first) !== "matched") return first;
  // Another that may be meant can stand further down, as the second of two rolls of wire does behind wire sold by the
  // metre. It gets the last place, so that a person is asked. What hardly fits is no reason to ask.
  const rival = found
    .slice(count)
    .find((other) => other.fit.score >= QUOTE_RULES.matchMin && isRival(withReasons(other), first[0]!));
  return rival ? [...first.slice(0, -1), withReasons(rival)] : first;
}

/** The plain kinds, such as an elbow of 90° and a single socket. A line that names no kind means a plain one. */
const PLAIN_KINDS: ReadonlySet<string> = new Set(["90", "1"]);
const isSpecialKind = (line: MatchLine, { specs }: PreparedEntry): boolean =>
  ["angle", "thread", "count", "height"].some(
    (cls) => !line.specs.has(cls) && [...(specs.get(cls) ?? [])].some((kind) => !PLAIN_KINDS.has(kind)),
  );

/**
 * The words of a line that name the thing. Colours and other attributes don't, but what it is for does. «فاتح» doesn't
 * name an elbow, where it tells the angle, but it does name a paint.
 */
const nameWordsOf = ({ tokens, specs }: Pick<MatchLine, "tokens" | "specs">): QuoteToken[] =>
  tokens.filter(
    ({ word, canon }) =>
      !specs.has(ATTRIBUTE_CLASSES.get(canon) ?? "") &&
      [...attributesOf(word).keys()].every((cls) => cls === "purpose"),
  );

/** The usual kind of a thing, which few names tell. */
const USUAL: ReadonlySet<string> = new Set(["عادي", "عاديه", "normal", "ordinary"]);
/** Whether an entry may be the thing without having the word: that it is the usual kind, and what it is for. */
const mayGoUnsaid = ({ word }: QuoteToken): boolean => USUAL.has(word) || attributesOf(word).has("purpose");

/** The words that an entry must have to be the thing. */
export const quoteNameDetails = (line: Pick<MatchLine, "tokens" | "specs">): QuoteToken[] =>
  nameWordsOf(line).filter((token) => !mayGoUnsaid(token));

/** Words that mostly mean another thing than their synonyms do: a "primer" is rarely a cleaner. */
const AMBIGUOUS: ReadonlySet<string> = new Set(["primer", "conduit"]);
/** Whether only such a word names an entry. With another word that fits, as in "PVC primer", its meaning is clear. */
const mayMeanOther = (details: readonly QuoteToken[], { tokens }: PreparedEntry): boolean =>
  details.length === 1 &&
  details.some((detail) => AMBIGUOUS.has(detail.word) && bestHit(detail, tokens).way === "synonym");

/** Whether any entry may have all words that a line needs, by the same rules by which `entryFinder` finds it. */
function hasAllWords(line: MatchLine, entries: readonly PreparedEntry[]): boolean {
  const details = quoteNameDetails(line);
  return entries.some(({ nameWords, tokens, english }) =>
    details.every(({ canon }) => {
      const isHit = (other: QuoteToken) => canHit(canon, other.canon);
      return nameWords.has(catalogueSpelling(canon)) || tokens.some(isHit) || english?.tokens.some(isHit);
    }),
  );
}

export type NameSupport = "confirmed" | "spelling" | "missing";

export function quoteNameSupport(details: readonly QuoteToken[], prepared: PreparedEntry): NameSupport {
  let support: NameSupport = "confirmed";
  for (const detail of details) {
    if (prepared.nameWords.has(catalogueSpelling(detail.canon))) continue;
    const { way } = bestHit(detail, prepared.tokens);
    if (way === null && !mayGoUnsaid(detail)) return "missing";
    // An entry with only the first word of a phrase is as doubtful as a misspelt one: a mere «محبس» for a «محبس_زاويه».
    const [, ...rest] = detail.canon.split("_");
    if (way === null || way === "spelling" || !rest.every((word) => prepared.nameWords.has(word)))
      support = "spelling";
  }
  return support;
}

/**
 * Whether the best candidate speaks for itself, or a person must choose. Pass all candidates, since the best
 * one alone never has a rival.
 */
export function matchStatus(candidates: readonly MatchCandidate[]): "none" | "matched" | "ambiguous" {
  const [best, ...others] = candidates;
  if (!best) return "none";
  const isSure = best.score >= QUOTE_RULES.matchMin && fitsFully(best);
  return isSure && !others.some((other) => isRival(other, best)) ? "matched" : "ambiguous";
}

/**
 * Whether another candidate may be meant as well. Who names a thing in full means no other whose name says more or has
 * only another word for it. Where no name is told in full, any that fits may be meant.
 */
function isRival(other: MatchCandidate, best: MatchCandidate): boolean {
  if (other.needsPipeSpecReview) return false;
  // The very word of the line rivals a synonym: «برغي» may mean a «مسمار», but the firm may have a «برغي خشب» as well.
  if (fitsFully(other) && isNamed(other) && !isNamed(best)) return true;
  if (isToldInFull(best) && !(isToldInFull(other) && isNamed(other) === isNamed(best))) return false;
  if (other.needsNameReview) return !lacksDetail(other) && other.score >= best.score;
  const isClose = best.score - other.score < QUOTE_RULES.clearLead;
  return isClose || (best.saysMore === true && mayFit(other, best));
}

const isNamed = ({ reasons }: MatchCandidate) => reasons.includes("name") && !reasons.includes("synonym");
const isToldInFull = (candidate: MatchCandidate) => fitsFully(candidate) && candidate.saysMore === false;
const fitsFully = (candidate: MatchCandidate) => !candidate.needsNameReview && !lacksDetail(candidate);
const lacksDetail = ({ reasons }: MatchCandidate) =>
  reasons.some((reason) => reason === "size_missing" || reason === "unit_differs");

/**
 * Whether a candidate far behind the best one may still be meant. A plain «سخان» may have the 50 litres asked for, but a
 * plain «سيليكون» is no black one. Who asks for a white «مغسلة» may still mean the plain one where the white one is of
 * marble. Any unit may do where the best isn't sold by the one asked for either, and where one is sold by the «سيخ»: three
 * tons of iron may be of bars.
 */
const mayFit = ({ entry, reasons, saysMore, lacksWord }: MatchCandidate, best: MatchCandidate): boolean =>
  !(reasons.includes("size_missing") && (saysMore || (lacksWord && !best.tellsKind))) &&
  !(
    reasons.includes("unit_differs") &&
    best.reasons.includes("unit") &&
    ![entry.unit, best.entry.unit].some(isPieceWord)
  );
