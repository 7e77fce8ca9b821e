import { readItemPhrase } from "../names/item-phrase.ts";
import { isPieceWord } from "../names/quote-units.ts";
import { type MatchLine } from "./score-entry.ts";

/** «40 لوح جبس بورد» without its «لوح», for a firm that names the board without it. */
export function withoutPieceWord({ phrase = "", unit }: MatchLine): MatchLine | null {
  if (unit !== "pc") return null;
  const words = phrase.split(" ");
  const at = [0, words.length - 1].find((place) => isPieceWord(words[place]));
  return at === undefined
    ? null
    : { ...readItemPhrase(words.filter((_, place) => place !== at).join(" ")), unit };
}
