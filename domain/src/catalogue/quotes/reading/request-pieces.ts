import { withoutDirectionMarks } from "../../../direction-marks.ts";
import { type Asked } from "./asked-quantity.ts";
import { onlyAsks } from "./asking.ts";
import { withoutSender } from "./chat-prefix.ts";
import { withoutAnd, withoutFirstAnd } from "./joined-items.ts";
import { withoutListNumbers } from "./list-numbers.ts";
import { belongsToItem, isAside, namesItem, withoutItemLabel } from "./order-fields.ts";
import { type RequestTables } from "./request-table.ts";
import { withoutOrnaments } from "./written-counts.ts";

/** What lies between line ends, Arabic commas and semicolons: one item, usually. */
export interface RequestPiece {
  /** Counted from 1. */
  index: number;
  /** The number of the request's line that holds the piece, counted from 1. */
  source: number;
  /** Without who sent it when, and without its number in a list. */
  text: string;
  /** What a table's row asks for. */
  asked?: Asked;
}

interface Spoken {
  source: number;
  /** The text without its time and sender. */
  said: string;
}

/** In reading order, a table's rows read only when their turn comes. */
export function* readPieces(lines: readonly string[], { rows }: RequestTables): Generator<RequestPiece> {
  const spoken = withFieldsAbove(lines.flatMap((line, at) => (rows.has(at) ? [] : spokenIn(line, at + 1))));
  const listed = withoutListNumbers(spoken.map(({ said }) => said));
  let index = 0;
  let place = 0;
  for (const at of lines.keys()) {
    const source = at + 1;
    for (; spoken[place]?.source === source; place++) {
      for (const text of listed[place]!) {
        yield { index: ++index, source, text: withoutItemLabel(text) };
      }
    }
    for (const { text, asked } of rows.get(at)?.() ?? []) {
      // A row whose quantity is known is one item, so it isn't cut at commas.
      const pieces = asked ? [text] : spokenIn(text, source).map(({ said }) => said);
      for (const piece of pieces) yield { index: ++index, source, text: piece, asked };
    }
  }
}

/** «*خلاط*» in a chat; "2*3" is a size. */
const EMPHASIS = /\*(?!(?<=\S\*)\S)(?:(?<!\p{Nd}\s*\*)|(?!\s*\p{Nd}))/gu;

/** An Arabic keyboard has the sign that stretches letters where others have a dash: «كوع ـ 10». */
const STRETCH_ALONE = /(?<=\s)\u0640+(?=\s)/g;

/** «المطلوب: 6» */
const REQUIRED = /^\P{L}*(?:المطلوب|required)[ :]*(?=\p{Nd})/iu;

const spokenIn = (line: string, source: number): Spoken[] =>
  // The sender's name may hold a comma, too.
  withoutSender(line.trim())
    .split(/[،؛;|]/)
    .map((piece, at) => {
      const written = withoutDirectionMarks(withoutSender(piece.trim())).replace(EMPHASIS, "");
      const plain = withoutOrnaments(written).replace(STRETCH_ALONE, "-").trim();
      const item = (at > 0 ? withoutAnd : withoutFirstAnd)(plain);
      // «المطلوب» may also ask for items, as in «المطلوب: 1- 5 كوع».
      const field = item.replace(REQUIRED, "الكمية ");
      return { source, said: belongsToItem(field) ? field : item };
    })
    .filter(({ said }) => said !== "");

/**
 * Joins pieces that only tell a quantity, unit or size, such as «الكمية: 6» or «10 حبات», to the item above. If the
 * first is above all items, each may belong to the item below it, so nothing is joined and a person tells.
 */
function withFieldsAbove(pieces: readonly Spoken[]): readonly Spoken[] {
  const isField = pieces.map(({ said }) => belongsToItem(said));
  const first = isField.indexOf(true);
  if (first < 0 || !pieces.slice(0, first).some(({ said }) => namesItem(said))) return pieces;
  const items: Spoken[] = [];
  let above: Spoken | undefined;
  for (const [at, piece] of pieces.entries()) {
    if (isField[at] && above) {
      above.said += ` ${piece.said.replace(/^[^\p{L}\p{Nd}]+/u, "")}`;
    } else {
      items.push({ ...piece });
      if (!isAside(piece.said) && !onlyAsks(piece.said)) above = isField[at] ? undefined : items.at(-1);
    }
  }
  return items;
}

/**
 * What a reader of documents has marked as crossed out, with the blanks around it. Without a bracket at its end the mark
 * takes the rest of the text, so that a long row of them is searched only once.
 */
const CROSSED_OUT = /(?:(?<![^\S\n])[^\S\n]+)?\[crossed out\b[^\]]*(?:$|\][^\S\n]*)/gi;

export const withoutCrossedOut = (text: string): string =>
  text.replace(CROSSED_OUT, (marked) => (marked.includes("]") ? " " : marked));
