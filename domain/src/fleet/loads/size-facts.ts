import { extractSpecs, type SpecMap } from "../../catalogue/quotes/names/specs.ts";
import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { type SizeBasis } from "./records.ts";
import { type Sides } from "./sides.ts";
import { type ItemShape } from "./vocabulary.ts";

/** What an item's size is told from. */
export interface TypeInput {
  /**
   * Both names as they are written, but with Latin digits. Without them bare sizes are read from `text`, which has no
   * decimal points.
   */
  names?: string;
  /** Both names in one form, their words between single spaces. */
  text: string;
  specs: SpecMap;
  /** The category; empty when the item has none. */
  group: string;
  /** How many pieces are in a pack, if the name tells it: «(كيس 250)». */
  packOf?: number;
}

export interface NamedGoods {
  nameAr: string;
  nameEn?: string | null;
  category?: string | null;
}

/** The series of a steel beam with its height written onto it: "IPE200" and "HEA-160". */
const BEAM_BEFORE_HEIGHT = /(?<!\p{L})(ipe|hea|heb|upn)-?(?=\d)/giu;

/**
 * The sign before a length that alone has the unit, as in «219×5×6 م». In «2×2×1 م» all may be metres, so a side of two
 * digits must stand in front; and a «20×1×2 م» is a slab, so only lengths from 4 m on count. The expression begins with
 * the sign: one that first looks back does so at each digit.
 */
const BEFORE_LENGTH =
  /[×x*](?=\s?(?:[4-9]|\d\d)[\d.]*\s?(?:متر|م|metre|meter|m)(?![\p{L}\d]))(?<=(?<![\d.])\d\d[\d.]*\s?[×x*]\s?[\d.]+\s?[×x*])/giu;

/**
 * Where a space is missing between a word and a number, as in «بلك20سم». The 2 of a unit stays with it, as in «مم2» and
 * «متر2», and so does any number behind a single letter, as in «م2».
 */
const BETWEEN_WORD_AND_NUMBER =
  /(?<=[\u0621-\u064A]{2})(?!(?<=متر|مم|ملم)2)(?=\d)|(?<=\d)(?=[\u0621-\u064A])/g;

/** «عدد كهربائية» and "electric tools" are tools, not electrical supplies. */
const ELECTRIC_TOOLS = /(?<=(?:^| )(?:ال)?عدد )(?:ال)?كهربائيه(?= |$)|electric(?:al)? (?=tool)/u;

/** What English categories are called in Arabic, since the rules look for Arabic words in them. */
const ENGLISH_CATEGORIES = [
  ["electric", "كهرباء"],
  ["plumb", "سباكه"],
  ["sanitary", "ادوات صحيه"],
  ["building material", "مواد بناء"],
  ["block", "بلوك"],
  ["tool", "عدد"],
  ["insulation", "عوازل"],
  ["proofing", "عوازل"],
  ["steel", "حديد"],
  ["hardware", "خردوات"],
] as const;

function groupOf(category: string): string {
  const group = normalizeArabic(category).replace(ELECTRIC_TOOLS, "").trim();
  const arabic = ENGLISH_CATEGORIES.filter(([english]) => group.includes(english)).map(([, name]) => name);
  return [group, ...arabic].join(" ");
}

/**
 * Tells how the goods are packed, not what they are: «(كيس 250)», «(كرتون 10 حبات)». Without «حبات» a number below 100 may
 * be the weight: «(كيس 25)».
 */
const PACK = /\((?:كيس|علب[ةه]|كرتون|bag|box|carton|ctn) ?([1-9]\d*)(?:(?<=\d{3})| ?(?:حب[ةه]|حبات|pcs))\)/iu;

export function typeInput({ nameAr, nameEn, category }: NamedGoods): TypeInput {
  const written = normalizeDigits(`${nameAr} ${nameEn ?? ""}`);
  const packOf = PACK.exec(written)?.[1];
  const names = written
    .replace(PACK, " ")
    .replace(BETWEEN_WORD_AND_NUMBER, " ")
    .replace(BEAM_BEFORE_HEIGHT, "$1 ")
    .replace(BEFORE_LENGTH, " ");
  return {
    names,
    text: normalizeArabic(names),
    specs: extractSpecs(names),
    group: groupOf(category ?? ""),
    ...(packOf && { packOf: Number(packOf) }),
  };
}

/** What a weight and sides stand for: one piece, or so much of the goods. */
export type SizedAmount =
  /** `m2` is the area that one board or block covers. */
  | { kind: "piece"; m2?: number }
  | { kind: "length"; metres: number }
  | { kind: "roll"; metres: number }
  | { kind: "box"; m2: number; pieces: number }
  | { kind: "sack"; kg: number };

export interface SizeFacts {
  weightKg: number;
  /** In cm. Of a box the third side is its height. */
  dims: Sides;
  shape: ItemShape;
  fragile: boolean;
  stackable: boolean;
  per: SizedAmount;
  unitsPerCarton?: number;
  /** What else decides the weight of goods of this type and size: «4 cores», «steel angle». */
  variant?: string;
  /** The name lacks the size on which the rest depends. */
  assumed: boolean;
  basis: SizeBasis[];
}
