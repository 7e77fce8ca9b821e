import { type PreparedEntry, prepareEntry } from "../quotes/matching/entries.ts";
import { canonicalTokens, readItemPhrase } from "../quotes/names/item-phrase.ts";
import { nameTokens } from "../quotes/names/names.ts";
import { addSpec, type SpecMap, tellingNumbers } from "../quotes/names/specs.ts";
import { namesGoods } from "../quotes/reading/common-goods.ts";
import { isRoundedNumber } from "./barcodes.ts";
import { modelCodes, withoutModelCodes } from "./model-codes.ts";

export interface StoreItem {
  itemCode: string;
  nameAr: string;
  nameEn?: string | null;
  unit?: string | null;
  /** Compared with a listing's as written, so both must come from `normalizeBarcode`. */
  barcode?: string | null;
  /** Further codes, such as its suppliers'. */
  codes?: readonly string[];
}

export interface IndexedItem {
  item: StoreItem;
  /** The Arabic name, the English one and both together: listings are written in any of these ways. */
  variants: readonly PreparedEntry[];
  /** Canonical forms of all words of the variants. */
  words: ReadonlySet<string>;
  plainWords: readonly string[];
  numbers: SpecMap;
}

const COUNTS = ["pole", "ways", "gang", "outlets", "count"];

/**
 * What a name in both languages tells: its specs, and the numbers that tell it from others. Counts such as «3 قطب» are
 * among these numbers without their word, since another name may leave the word out.
 */
export function readWholeName(text: string): { specs: SpecMap; numbers: SpecMap } {
  const { specs } = readItemPhrase(text);
  const numbers = tellingNumbers(text);
  for (const count of COUNTS.flatMap((cls) => [...(specs.get(cls) ?? [])])) addSpec(numbers, "", count);
  return { specs, numbers };
}

/**
 * The specs of one half of a name, completed by those of the whole, since sizes often stand in one language only: «خزان
 * Tank 24 L».
 */
export const withSizesOf = (whole: SpecMap, half: SpecMap): SpecMap => new Map([...whole, ...half]);

type Positions = ReadonlyMap<string, readonly number[]>;

/** A catalogue prepared for any number of listings and file names; positions are places in `items`. */
export interface MatchIndex {
  items: readonly IndexedItem[];
  byItemCode: ReadonlyMap<string, number>;
  byBarcode: Positions;
  byModel: Positions;
  byToken: Positions;
  brandWords: ReadonlySet<string>;
}

/**
 * Pass every maker you know as `brands`, also those whom only listings name, since an item counts as another maker's
 * only if its name holds one of them.
 */
export function buildMatchIndex(
  catalogue: readonly StoreItem[],
  brands: Iterable<string | null> = [],
): MatchIndex {
  const items = catalogue.map(indexItem);
  return {
    items,
    byItemCode: new Map(catalogue.map(({ itemCode }, position) => [itemCode, position])),
    byBarcode: positionsBy(items, ({ item }) =>
      [item.barcode?.trim() ?? ""].filter((barcode) => barcode !== "" && !isRoundedNumber(barcode)),
    ),
    byModel: positionsBy(items, ({ item }) => modelsOf(item)),
    byToken: positionsBy(items, ({ words }) => words),
    brandWords: new Set(Array.from(brands, brandWordsOf).flat()),
  };
}

/**
 * The words by which a brand is known, each once. Words for goods tell only a brand that has no others, since «كابلات» is
 * in the names of many makers.
 */
export function brandWordsOf(brand: string | null | undefined): string[] {
  const canons = canonicalTokens(brand ?? "").map(({ canon }) => canon);
  const words = [...new Set(canons)].filter((canon) => canon.length >= 3);
  const names = words.filter((word) => !namesGoods(word));
  return names.length > 0 ? names : words;
}

function indexItem(item: StoreItem): IndexedItem {
  const bothNames = `${item.nameAr} ${item.nameEn ?? ""}`;
  const { specs, numbers } = readWholeName(withoutModelCodes(bothNames));
  const texts = [item.nameAr, item.nameEn ?? "", bothNames].map((text) => text.trim());
  const variants = [...new Set(texts.filter(Boolean))]
    .map((nameAr) => prepareEntry({ nameAr, nameEn: null, unit: item.unit }))
    .map((variant) => ({ ...variant, specs: withSizesOf(specs, variant.specs) }));
  return {
    item,
    variants,
    words: new Set(variants.flatMap(({ tokens }) => tokens.map(({ canon }) => canon))),
    plainWords: nameTokens(bothNames),
    numbers,
  };
}

function modelsOf({ itemCode, nameAr, nameEn, codes = [] }: StoreItem): Set<string> {
  const models = new Set([`${nameAr} ${nameEn ?? ""}`, ...codes].flatMap(modelCodes));
  models.delete(itemCode);
  return models;
}

/** The positions of the items that have each key. `keysOf` must name each key of an item only once. */
function positionsBy(
  items: readonly IndexedItem[],
  keysOf: (item: IndexedItem) => Iterable<string>,
): Positions {
  const positions = new Map<string, number[]>();
  items.forEach((item, position) => {
    for (const key of keysOf(item)) {
      const known = positions.get(key);
      if (known) known.push(position);
      else positions.set(key, [position]);
    }
  });
  return positions;
}
