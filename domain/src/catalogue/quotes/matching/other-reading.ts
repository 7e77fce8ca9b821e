import { readItemPhrase } from "../names/item-phrase.ts";
import { isPieceWord } from "../names/quote-units.ts";
import { type MatchLine } from "./score-entry.ts";

/** How a line may be meant where no entry fits it as it stands. */
export const otherReading = (line: MatchLine): MatchLine | null =>
  line.qty === null ? withoutLastNumber(line) : withoutPieceWord(line);

const PIECES = /^[-(]?[1-9]\d{0,3}[.)؟?]?$/;

/** Reads «كوع 25 20» as a «كوع 25», since the last number may be the quantity. */
function withoutLastNumber({ phrase = "" }: MatchLine): MatchLine | null {
  const words = phrase.split(" ").filter((word) => /[\p{L}\p{N}]/u.test(word));
  const rest = words.slice(0, -1).join(" ");
  return PIECES.test(words.at(-1) ?? "") && /\d/.test(rest) ? readItemPhrase(rest) : null;
}

/** Reads «40 لوح جبس بورد» without its «لوح», since the catalogue may name the board without it. */
function withoutPieceWord({ phrase = "", unit }: MatchLine): MatchLine | null {
  if (unit !== "pc") return null;
  const words = phrase.split(" ");
  const at = [0, words.length - 1].find((place) => isPieceWord(words[place]));
  return at === undefined
    ? null
    : { ...readItemPhrase(words.filter((_, place) => place !== at).join(" ")), unit };
}
