import { type ItemPhrase, readItemPhrase } from "../names/item-phrase.ts";
import { type QuoteToken } from "../names/quote-tokens.ts";
import { isPieceWord, unitOf } from "../names/quote-units.ts";
import { type SpecMap } from "../names/specs.ts";
import { canonicalWord, CATALOG_SPELLING, type QuoteUnit } from "../names/vocabulary.ts";
import { joinedSizes, ratingsIn, sizesIn } from "./joined-sizes.ts";
import { thingsIn } from "./named-thing.ts";

export interface CatalogueItem {
  nameAr: string;
  nameEn?: string | null;
  /** As the catalogue writes it. */
  unit?: string | null;
}

/** A catalogue item read once, to be matched with any number of request lines. */
export interface PreparedEntry<Item extends CatalogueItem = CatalogueItem> {
  entry: Item;
  tokens: readonly QuoteToken[];
  /** The words that say what the thing is; a line that asks for the thing has one of them. */
  things: readonly QuoteToken[];
  /** Canonical words of both names, as the catalogue spells them. */
  nameWords: ReadonlySet<string>;
  specs: SpecMap;
  /** Bare numbers and the sides of all sizes. */
  numbers: readonly number[];
  /** The `numbers` and all others, such as amperes. */
  allNumbers: readonly number[];
  /** Sizes that only together tell which item it is. */
  joined: readonly number[];
  unit: QuoteUnit | null;
  /** The item by its English name, where it has an Arabic one as well. */
  english?: PreparedEntry<Item>;
}

export const catalogueSpelling = (canon: string): string =>
  canonicalWord(CATALOG_SPELLING.get(canon) ?? canon);

export function prepareEntry<Item extends CatalogueItem>(entry: Item): PreparedEntry<Item> {
  const first = readItemPhrase(entry.nameAr);
  const second = readItemPhrase(entry.nameEn ?? "");
  const nameWords = new Set([...first.tokens, ...second.tokens].map(({ canon }) => catalogueSpelling(canon)));
  const prepare = (name: string, { tokens, specs, hints }: ItemPhrase): PreparedEntry<Item> => {
    const things = thingsIn(name, tokens);
    const numbers = [...hints, ...sizesIn(specs)];
    const allNumbers = [...numbers, ...ratingsIn(specs)];
    const joined = joinedSizes(specs, things);
    // Three tons aren't three bars, so what is sold by the «سيخ» counts as sold by the piece.
    const unit = unitOf(entry.unit) ?? (isPieceWord(entry.unit) ? "pc" : null);
    return { entry, tokens, things, nameWords, specs, numbers, allNumbers, joined, unit };
  };
  if (first.tokens.length === 0) return prepare(entry.nameEn ?? "", second);
  const prepared = prepare(entry.nameAr, first);
  return second.tokens.length === 0 ? prepared : { ...prepared, english: prepare(entry.nameEn!, second) };
}

/** All that an item's names tell; the English name adds only what the Arabic one doesn't speak of. */
export function catalogQuoteSpecs(item: CatalogueItem): SpecMap {
  const { specs } = prepareEntry(item);
  const english = readItemPhrase(item.nameEn ?? "").specs;
  return new Map([...specs, ...[...english].filter(([cls]) => !specs.has(cls))]);
}
