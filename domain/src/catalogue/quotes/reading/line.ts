import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { type ItemPhrase, readItemPhrase } from "../names/item-phrase.ts";
import { NON_ITEM_PREFIXES, type QuoteUnit } from "../names/vocabulary.ts";
import { wholeWords } from "../names/whole-words.ts";
import { type Asked, askedIn } from "./asked-quantity.ts";

/** With which a line signs, or tells how the goods are paid or where they go. */
const TERMS = [
  "regards, best regards, kind regards, thanks regards, payment, cash on delivery, total budget, delivery to",
  "delivery time, location, الدفع, التسليم, الاستلام, العنوان, الجوال",
].flatMap((terms) => terms.split(", "));

/** How a line's quantity was found; a "variant" took its item from the line above. */
export const LINE_NOTES = ["no_qty", "qty_at_end", "number_word", "variant"] as const;
export type LineNote = (typeof LINE_NOTES)[number];

/** One item that a customer asks for. */
export interface RequestLine extends ItemPhrase {
  index: number;
  /** Of the request text, counted from 1. */
  source: number;
  raw: string;
  /** The customer's project for which the item is. */
  group: string | null;
  qty: number | null;
  /** Whether the quantity may as well be a size, as in a list of «سلك - 4» and the like that tells no other sizes. */
  mayBeSize?: boolean;
  unit: QuoteUnit | null;
  phrase: string;
  /** Classes of specs whose values are alternatives: half an inch or three quarters. */
  anyOf: ReadonlySet<string>;
  notes: LineNote[];
}

/** Whether a text is the name of an item, whatever it looks like. */
export type KnownText = (text: string) => boolean;

/** Reads one line of a request; null when the line names no item or asks for 0 of one. */
export function parseLine(...given: Parameters<typeof readLine>): RequestLine | null {
  const line = readLine(...given);
  return line?.qty === 0 ? null : line;
}

/** `told` is the quantity and name that a table gives for the text. */
function readLine(
  text: string,
  index: number,
  group: string | null,
  source = index,
  known?: KnownText,
  told?: Asked,
): RequestLine | null {
  const raw = text.trim();
  const isWholeKnown = known?.(raw) ?? false;
  const asked = told ?? (known && askedOfKnown(text, isWholeKnown, known)) ?? askedIn(text);
  if (!asked) return null;
  const phrase = isWholeKnown ? raw : asked.words.join(" ");
  const isKnown = isWholeKnown || known?.(phrase);
  const normal = normalizeArabic(phrase);
  const isOrder = asked.qty !== null || asked.unit !== null || asked.note !== undefined;
  if (!isOrder && isChat(normal) && !holdsOrder(normal)) return null;
  const isSold = told !== undefined || isKnown || (asked.unit !== null && asksCount(asked));
  if (!isSold && tellsTerms(normal)) return null;
  const item = readItemPhrase(phrase);
  const isNamed = isKnown || (item.tokens.length > 0 && /\p{L}/u.test(normal));
  // A size without a name is kept, so that a person can tell the item, as of «32 مم 5 حبات» below another size.
  if (!isNamed && item.specs.size === 0) return null;
  return {
    index,
    source,
    raw,
    group,
    qty: asked.qty,
    unit: asked.unit,
    phrase,
    ...item,
    anyOf: alternatives(normal, item),
    notes: notesOf(asked),
  };
}

/** «توصيل» is a delivery, but «توصيله» a connector, and «توصيلات» are several. */
const isChat = (normal: string) =>
  !/^(?:ال)?توصيل(?:ه|ات)/.test(normal) && NON_ITEM_PREFIXES.some((prefix) => normal.startsWith(prefix));
const tellsTerms = (normal: string) => TERMS.some((term) => `${normal} `.startsWith(`${term} `));

/** A known name keeps its words of asking, such as those of a "Thank you card". */
function askedOfKnown(text: string, isWhole: boolean, known: KnownText): Asked | null {
  const asked = askedIn(text, isWhole, true);
  return asked && (isWhole || known(asked.words.join(" "))) ? asked : null;
}

/** Whether a text names an item and its quantity passes the test, which comes first since it is cheap. */
export function asksFor(text: string, test: (asked: Asked) => boolean): boolean {
  const asked = askedIn(text);
  return asked !== null && test(asked) && readLine(text, 1, null) !== null;
}

/** Whether a heading also asks for an item, from its first digit on: «مشروع فيلا النخيل 10 كوع». */
export function holdsOrder(text: string): boolean {
  const [counted] = /\d.*/s.exec(normalizeDigits(text)) ?? [];
  return counted !== undefined && asksFor(counted, ({ qty }) => qty !== null);
}

/** Whether a text is sure to tell a quantity, be it an unclear one; metres behind a name may be the item's length. */
export const asksCount = ({ qty, unit, note, isUnclear }: Asked): boolean =>
  isUnclear || (qty !== null && !(unit === "m" && note === "qty_at_end"));

const notesOf = ({ qty, note }: Asked): LineNote[] => {
  if (qty === null) return ["no_qty"];
  return note ? [note] : [];
};

const OR = wholeWords("او|or", "u");

function alternatives(normalPhrase: string, { specs }: ItemPhrase): ReadonlySet<string> {
  if (!OR.test(normalPhrase)) return new Set();
  return new Set([...specs].filter(([, values]) => values.size > 1).map(([cls]) => cls));
}
