import { readItemPhrase } from "../names/item-phrase.ts";
import { isPieceWord } from "../names/quote-units.ts";
import { wordsForUnit } from "../names/written-sizes.ts";
import { type MatchLine } from "./score-entry.ts";

/** How a line may be meant where no entry fits it as it stands. */
export const otherReading = (line: MatchLine): MatchLine | null =>
  line.qty === null ? withoutCount(line) : withoutPieceWord(line);

const PIECES = /^[-(]?[1-9]\d{0,3}[.)؟?]?$/;

/**
 * Reads a line without the number at its end, or else without the one in front, since either may be the quantity:
 * «كوع 25 20» as a «كوع 25», and «2 مسامير 5 سم 100 حبه» as «مسامير 5 سم 100 حبه».
 */
function withoutCount({ phrase = "", hints }: MatchLine): MatchLine | null {
  const words = phrase.split(" ").filter((word) => /[\p{L}\p{N}]/u.test(word));
  const [first = "", ...others] = words;
  // In front a number may also belong to the word behind it, as in «20 مم ماسورة».
  const isCounted = PIECES.test(first) && Number(first) === hints[0];
  const rest = PIECES.test(words.at(-1) ?? "") ? words.slice(0, -1) : isCounted ? others : [];
  return rest.some((word) => /\d/.test(word)) ? readItemPhrase(rest.join(" ")) : null;
}

const GALLONS = wordsForUnit("gallon", 1);

/**
 * Reads «40 لوح جبس بورد» without its «لوح», since the catalogue may name the board without it, and «2 جالون دهان» as two
 * pieces of paint, since no bucket may stand for a gallon.
 */
function withoutPieceWord({ phrase = "", unit }: MatchLine): MatchLine | null {
  const words = phrase.split(" ");
  if (GALLONS.includes(words[0]!)) return { ...readItemPhrase(words.slice(1).join(" ")), unit: "pc" };
  if (unit !== "pc") return null;
  const at = [0, words.length - 1].find((place) => isPieceWord(words[place]));
  return at === undefined
    ? null
    : { ...readItemPhrase(words.filter((_, place) => place !== at).join(" ")), unit };
}
