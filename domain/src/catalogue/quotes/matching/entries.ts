import { canonicalTokens, readItemPhrase } from "../names/item-phrase.ts";
import { type QuoteToken } from "../names/quote-tokens.ts";
import { unitOf } from "../names/quote-units.ts";
import { type SpecMap } from "../names/specs.ts";
import { CATALOG_SPELLING, type QuoteUnit } from "../names/vocabulary.ts";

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
  /** Canonical words of both names, as the catalogue spells them. */
  nameWords: ReadonlySet<string>;
  specs: SpecMap;
  /** Bare numbers and the sides of all sizes. */
  numbers: readonly number[];
  unit: QuoteUnit | null;
}

export const catalogueSpelling = (canon: string): string => CATALOG_SPELLING.get(canon) ?? canon;

const SIZE_CLASSES = ["len", "inch", "dims", "area"];

export function prepareEntry<Item extends CatalogueItem>(entry: Item): PreparedEntry<Item> {
  const arabic = readItemPhrase(entry.nameAr);
  const english = canonicalTokens(entry.nameEn ?? "");
  const { tokens, specs, hints } = arabic.tokens.length > 0 ? arabic : readItemPhrase(entry.nameEn ?? "");
  const sides = SIZE_CLASSES.flatMap((cls) => [...(specs.get(cls) ?? [])])
    .flatMap((size) => size.split("x").map(Number))
    .filter(Number.isFinite);
  return {
    entry,
    tokens,
    nameWords: new Set([...arabic.tokens, ...english].map(({ canon }) => catalogueSpelling(canon))),
    specs,
    numbers: [...new Set([...hints, ...sides])],
    unit: unitOf(entry.unit),
  };
}

/** All that an item's names tell; the English one adds only what the first doesn't speak of. */
export function catalogQuoteSpecs(item: CatalogueItem): SpecMap {
  const { specs } = prepareEntry(item);
  const english = readItemPhrase(item.nameEn ?? "").specs;
  return new Map([...specs, ...[...english].filter(([cls]) => !specs.has(cls))]);
}
