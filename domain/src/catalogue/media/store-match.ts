import { clip } from "../../clip.ts";
import { compareTexts } from "../../collation.ts";
import { rounded } from "../../foundation/statistics.ts";
import { normalizeArabic, normalizeDigits, singleSpaced } from "../../foundation/text.ts";
import { compareRequestSpecs } from "../quotes/matching/compare-request-specs.ts";
import { isArabic, thingsIn } from "../quotes/matching/named-thing.ts";
import { comparedLine, type ComparedLine, fitOf } from "../quotes/matching/score-entry.ts";
import { bestHit } from "../quotes/matching/word-hits.ts";
import { canonicalTokens, readItemPhrase } from "../quotes/names/item-phrase.ts";
import { colorsDiffer, nameTokens } from "../quotes/names/names.ts";
import { type QuoteToken } from "../quotes/names/quote-tokens.ts";
import { countedUnit, unitOf } from "../quotes/names/quote-units.ts";
import { mayMeanSame } from "../quotes/names/similar-words.ts";
import { numbersDiffer, type SpecMap } from "../quotes/names/specs.ts";
import { type QuoteUnit } from "../quotes/names/vocabulary.ts";
import {
  brandWordsOf,
  type IndexedItem,
  type MatchIndex,
  readWholeName,
  withSizesOf,
} from "./match-index.ts";
import { type MediaAssignBasis, type SallaMatchBasis, type SallaMatchStatus } from "./media-vocabulary.ts";
import { modelCodes, withoutModelCodes } from "./model-codes.ts";

export const SALLA_MATCH_RULES = {
  /** Lowest score, and lead over the next, of a match by name that needs no person. */
  autoName: 0.8,
  clearLead: 0.15,
  /** The lead over the next item with the same model code that a match needs. */
  modelLead: 0.1,
  candidateMin: 0.4,
  candidates: 3,
  /** The most items that are scored by name. */
  namePool: 1000,
  /** The score of an automatic match by model code. */
  modelScore: 0.97,
  brandBonus: 1.05,
  otherBrand: 0.8,
  /** A word that more items share is used only for a listing that has no rarer one. */
  maxPostings: 4000,
} as const;

/** A product of the online store, or one of its options. */
export interface StoreListing {
  name: string;
  optionValue?: string | null;
  brand?: string | null;
  sku?: string | null;
  barcode?: string | null;
}

type MatchBasis = Exclude<SallaMatchBasis, "manual">;

export interface SallaMatchCandidate {
  itemCode: string;
  score: number;
  basis: MatchBasis;
}

export interface SallaMatchResult {
  status: Extract<SallaMatchStatus, "auto" | "suggested" | "unmatched">;
  /** Only of an automatic match, like the basis. */
  itemCode: string | null;
  basis: MatchBasis | null;
  score: number | null;
  candidates: SallaMatchCandidate[];
}

/** Ties a listing to its catalogue item, by the surest sign that it bears; else suggests up to three. */
export function matchSallaListing(listing: StoreListing, index: MatchIndex): SallaMatchResult {
  const sku = listing.sku?.trim();
  if (sku && index.byItemCode.has(sku)) return automatic({ itemCode: sku, score: 1, basis: "sku" });

  const holders = index.byBarcode.get(listing.barcode?.trim() ?? "") ?? [];
  if (holders.length === 1) {
    return automatic({ itemCode: codeAt(index, holders[0]!), score: 1, basis: "barcode" });
  }

  const text = `${listing.name}\n${listing.optionValue ?? ""}`.trim();
  const models = modelCodes(text);
  const itemCodes = models.filter((code) => index.byItemCode.has(code));
  if (itemCodes.length === 1) return automatic({ itemCode: itemCodes[0]!, score: 1, basis: "sku" });

  const subject = readListing(text, listing.brand ?? "");
  const sameModel = new Set(models.flatMap((code) => index.byModel.get(code) ?? []));
  return sameModel.size > 0 ? matchByModel(subject, sameModel, index) : matchByName(subject, index);
}

const codeAt = (index: MatchIndex, position: number) => index.items[position]!.item.itemCode;

const automatic = (
  match: SallaMatchCandidate,
  candidates: SallaMatchCandidate[] = [match],
): SallaMatchResult => ({ status: "auto", ...match, candidates });

const undecided = (candidates: SallaMatchCandidate[]): SallaMatchResult => ({
  status: candidates.length > 0 ? "suggested" : "unmatched",
  itemCode: null,
  basis: null,
  score: candidates[0]?.score ?? null,
  candidates,
});

interface ListingSubject {
  /** With its model codes, which `words` and `lines` leave out, and the option on a line of its own. */
  name: string;
  brand: string;
  words: readonly string[];
  brandWords: readonly string[];
  /** The listing's Arabic half, its Latin half and the whole. */
  lines: readonly ComparedLine[];
  numbers: SpecMap;
}

/** Longer names are cut, since they hold a description, whose words would be compared with a thousand items. */
const LONGEST_NAME = 500;

function readListing(text: string, brand: string): ListingSubject {
  const name = clip(text, LONGEST_NAME);
  const rest = withoutModelCodes(name);
  const { arabic, latin } = splitScripts(rest);
  const { specs, numbers } = readWholeName(rest);
  return {
    name,
    brand,
    words: nameTokens(rest),
    brandWords: brandWordsOf(brand),
    lines: [...new Set([arabic, latin, rest])]
      .map(readItemPhrase)
      .filter(({ tokens }) => tokens.length > 0)
      .map((line) => comparedLine({ ...line, specs: withSizesOf(specs, line.specs), hints: [] })),
    numbers,
  };
}

/** A bilingual text without its Latin letters, and without its Arabic ones. */
export const splitScripts = (text: string): { arabic: string; latin: string } => ({
  arabic: singleSpaced(text.replace(/[A-Za-z]+/g, " ")),
  latin: singleSpaced(text.replace(/[\u0600-\u06FF\u0750-\u077F\uFB50-\uFDFF\uFE70-\uFEFF]+/g, " ")),
});

function matchByModel(
  subject: ListingSubject,
  positions: Iterable<number>,
  index: MatchIndex,
): SallaMatchResult {
  const { candidates: most, modelLead, modelScore } = SALLA_MATCH_RULES;
  const fits = Array.from(positions, (position) => fitItem(subject, index.items[position]!, index));
  const good = ranked(
    fits.filter((fit) => fit.compatible && !fit.isOtherBrand),
    "model",
  );
  const [first, second] = good;
  if (first && (!second || first.score - second.score >= modelLead)) {
    return automatic({ ...first, score: modelScore }, good.slice(0, most));
  }
  return undecided((first ? good : ranked(fits, "model")).slice(0, most));
}

function matchByName(subject: ListingSubject, index: MatchIndex): SallaMatchResult {
  const { autoName, candidateMin, candidates: most, clearLead } = SALLA_MATCH_RULES;
  const fits = namePool(subject, index).map((position) => fitItem(subject, index.items[position]!, index));
  const candidates = ranked(
    fits.filter(({ compatible, score }) => compatible && score >= candidateMin),
    "name",
  ).slice(0, most);
  const [first, second] = candidates;
  const isClear = first && first.score >= autoName && (!second || first.score - second.score >= clearLead);
  if (!isClear) return undecided(candidates);
  const item = index.items[index.byItemCode.get(first.itemCode)!]!;
  const isDoubtful =
    isPackOf(subject, item) || isOtherThing(subject, item) || isNamedOtherwise(subject, item);
  return isDoubtful ? undecided(candidates) : automatic(first, candidates);
}

/**
 * Whether a listing and each name of an item have words that the other lacks, as M8 and M10 do. An Arabic listing is
 * compared with the Arabic names if there are any, since short English ones leave words out. A word that only one of
 * them has may be praise or the maker, whom a listing also names apart from its own name.
 */
function isNamedOtherwise({ name, brand }: ListingSubject, { variants }: IndexedItem): boolean {
  const words = canonicalTokens(name);
  const known = [...words, ...joinedCodes(name), ...canonicalTokens(brand)];
  const arabic = isArabic(words) ? variants.filter(({ tokens }) => isArabic(tokens)) : [];
  return (arabic.length > 0 ? arabic : variants).every(
    ({ tokens, entry }) =>
      lacksWord([...tokens, ...joinedCodes(entry.nameAr)], words) && lacksWord(known, tokens),
  );
}

/**
 * Whether a listing is of what an item is only used with: a basin is no "basin cover". The maker, with whom an English
 * name may end, is no thing.
 */
function isOtherThing({ name, brandWords }: ListingSubject, { variants }: IndexedItem): boolean {
  const isBrand = (word: string) => canonicalTokens(word).some(({ canon }) => brandWords.includes(canon));
  const thingsOf = (text: string) => {
    const rest = text
      .split(/\s+/)
      .filter((word) => !isBrand(word))
      .join(" ");
    return thingsIn(rest, canonicalTokens(rest));
  };
  const named = thingsOf(name);
  return !variants.some(({ entry }) =>
    thingsOf(entry.nameAr).some((thing) => bestHit(thing, named).way !== null),
  );
}

/** The words of a name with its letters joined to the numbers behind them: "GU 10" and "GU-10" are also "GU10". */
const joinedCodes = (name: string): QuoteToken[] =>
  canonicalTokens(name.replace(/(?<=\p{L})[\s-]+(?=\p{Nd})/gu, ""));

/**
 * Whether one of the wanted words is missing. One wrong letter makes no other word, but M10 isn't M12, and a «حنفية» may
 * be another thing than a «خلاط».
 */
const lacksWord = (tokens: readonly QuoteToken[], wanted: readonly QuoteToken[]): boolean =>
  wanted.some((token) => {
    const { way } = bestHit(token, tokens);
    const mayBeOther = /\d/.test(token.canon) || tokens.some(({ canon }) => mayMeanSame(canon, token.canon));
    return way === null || (way === "spelling" && mayBeOther);
  });

/** Whether a listing is of several pieces of an item that the firm sells by the piece. */
const isPackOf = ({ name }: ListingSubject, { item }: IndexedItem): boolean =>
  unitOf(item.unit) === "pc" && namesPack(name) && !namesPack(`${item.nameAr} ${item.nameEn ?? ""}`);

const PACKS: ReadonlySet<QuoteUnit | null> = new Set(["carton", "dozen", "pack"]);

/**
 * Finds the words of a name, each with the number right in front of it on the same line. The 120 of «صنفرة 120 (حبة)» is
 * a size.
 */
const COUNTED_WORDS = /(?:(?<![\d.])(\d+)(?:[^\S\n]*|-))?([\p{L}\p{M}]+)/gu;

/** Whether a name tells of several pieces: «كرتون», "10 pcs". A box may be the tin of a single one. */
const namesPack = (name: string): boolean =>
  Array.from(normalizeDigits(name).matchAll(COUNTED_WORDS)).some(([, number, word]) => {
    const unit = countedUnit(word);
    return PACKS.has(unit) || (unit === "pc" && Number(number) > 1);
  });

const ranked = (fits: readonly ItemFit[], basis: MatchBasis): SallaMatchCandidate[] =>
  fits
    .map(({ itemCode, score }) => ({ itemCode, score, basis }))
    .sort((a, b) => b.score - a.score || compareTexts(a.itemCode, b.itemCode));

/** The items that share the rarest words with a listing. */
function namePool({ lines }: ListingSubject, { byToken }: MatchIndex): number[] {
  const canons = new Set(lines.flatMap(({ tokens }) => tokens.map(({ canon }) => canon)));
  const postings = [...canons].map((canon) => byToken.get(canon) ?? []).sort((a, b) => a.length - b.length);
  const weights = new Map<number, number>();
  for (const positions of postings) {
    if (positions.length > SALLA_MATCH_RULES.maxPostings && weights.size > 0) continue;
    const weight = 1 / Math.log(2 + positions.length);
    for (const position of positions) weights.set(position, (weights.get(position) ?? 0) + weight);
  }
  return [...weights]
    .sort(([a, weightOfA], [b, weightOfB]) => weightOfB - weightOfA || a - b)
    .slice(0, SALLA_MATCH_RULES.namePool)
    .map(([position]) => position);
}

interface ItemFit {
  itemCode: string;
  score: number;
  /** Whether no size or colour speaks against the item. */
  compatible: boolean;
  isOtherBrand: boolean;
}

function fitItem(
  { words, brandWords, lines, numbers }: ListingSubject,
  { item: { itemCode }, variants, plainWords, words: itemWords, numbers: itemNumbers }: IndexedItem,
  index: MatchIndex,
): ItemFit {
  const isAnother = colorsDiffer(words, plainWords) || numbersDiffer(numbers, itemNumbers);
  if (isAnother) return { itemCode, score: 0, compatible: false, isOtherBrand: false };
  let score = 0;
  let compatible = false;
  for (const line of lines) {
    for (const variant of variants) {
      if (!compareRequestSpecs(line.specs, variant.specs).compatible) continue;
      compatible = true;
      score = Math.max(score, fitOf(line, variant)?.score ?? 0);
    }
  }
  const isSameBrand = brandWords.some((word) => itemWords.has(word));
  const isOtherBrand =
    brandWords.length > 0 && !isSameBrand && [...itemWords].some((word) => index.brandWords.has(word));
  if (isSameBrand) score = Math.min(1, score * SALLA_MATCH_RULES.brandBonus);
  if (isOtherBrand) score *= SALLA_MATCH_RULES.otherBrand;
  return { itemCode, score: rounded(score, 3), compatible, isOtherBrand };
}

export interface FileNameMatch {
  itemCode: string;
  basis: Exclude<MediaAssignBasis, "given">;
}

/**
 * The item that an uploaded file shows, told by a code in its name; null when none or several are named.
 * `itemsOfStore` leads from the online store's product ids to item codes.
 */
export function itemForFileName(
  fileName: string,
  index: MatchIndex,
  itemsOfStore: ReadonlyMap<string, string> = new Map(),
): FileNameMatch | null {
  const name = normalizeDigits(fileName).replace(/\.[A-Za-z0-9]{1,8}$/, "");
  const numbers = name.match(/\d+/g) ?? [];
  const models = modelCodes(name.replaceAll("_", " "));
  const found: [FileNameMatch["basis"], string[]][] = [
    ["item_code", numbers.filter((number) => index.byItemCode.has(number))],
    ["salla_id", numbers.flatMap((number) => itemsOfStore.get(number) ?? [])],
    ["model", models.flatMap((code) => index.byModel.get(code) ?? []).map((at) => codeAt(index, at))],
  ];
  for (const [basis, itemCodes] of found) {
    const [itemCode, other] = new Set(itemCodes);
    if (itemCode !== undefined) return other === undefined ? { itemCode, basis } : null;
  }
  return null;
}

/**
 * What a search in the store's listings looks through. Arabic digits stay as typed, so the texts and the search words
 * go through `normalizeDigits` first.
 */
export const sallaSearchText = (...texts: (string | null | undefined)[]): string =>
  normalizeArabic(texts.filter(Boolean).join(" "));
