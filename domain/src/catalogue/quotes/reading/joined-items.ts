import { normalizeArabic } from "../../../foundation/text.ts";
import { ASKING_WORDS } from "./asking-words.ts";
import { asksCount, asksFor } from "./line.ts";
import { namesItem } from "./order-fields.ts";

/** «10 ماسوره مع اضافه 5 كوع» asks for two items. */
const ADDITION = /(?<!\s)\s+(?:مع\s+[اإأ]ضاف[ةهہۃ]|و[اإأ]ضاف[ةهہۃ]|بال[اإأ]ضاف[ةهہۃ]\s+[اإأ]ل[ىيی])\s+/;

/** What may join two items, as in «5 كوع و 3 تي» and "elbow 5 pcs, tee 3 pcs"; the و of «وصله» is its own. */
const JOINT =
  /((?<!\s)\s+(?:و\s+|(?=(?:وصل|ورد|ورق|ورنيش|وزر|واي|وحد))|و|(?:and|[&+/])(?=\s))|(?<!\s)\s*,(?!(?<=\p{Nd},)\p{Nd}))/u;
/** "2 boards with 3 switches and 1 socket" are only the boards. */
const HOLDS_OTHERS = /\([^)]*$|(?<!\p{L})(?:with|مع)(?!\p{L})/iu;

/**
 * «خلاط حار و بارد 5 حبات» and "closet, 2 piece, white" are one item. Behind a quantity in front, which may be a size,
 * another must stand in front, too.
 */
function joinedItems(text: string): string[] {
  const [first = "", ...rest] = text.split(JOINT);
  if (rest.length === 0 || HOLDS_OTHERS.test(first)) return [text];
  const isInFront = asksForItem(first, true);
  if (!isInFront && !asksForItem(first)) return [text];
  const items = [first];
  for (let at = 0; at < rest.length; at += 2) {
    const next = rest[at + 1]!;
    items.push(asksForItem(next, isInFront) ? next : `${items.pop()}${rest[at]}${next}`);
  }
  return items;
}

const asksForItem = (text: string, onlyInFront = false) =>
  asksFor(text, (asked) => asksCount(asked) && !(onlyInFront && asked.note === "qty_at_end")) &&
  namesItem(text);

/** «السلام عليكم ابي 10 كوع» asks for something, too. A "Hi" without a comma may belong to a "Hi bay lamp". */
const GREETING =
  /^(?:\s*(?:(?:hi|hello|hey|dear(?: \w+)?|good (?:morning|afternoon|evening|day))\s*[,!]+|(?:ال)?سلام(?: عليكم)?(?: ورحم[هة] الله)?(?: وبركاته)?|(?:صباح|مساء) ال\p{L}+|مرحبا|هلا(?: والله)?|شكرا|(?:الله )?يع\p{L}+(?: العافي[هة])?|الله ي\p{L}+|عاجل)(?!\p{L}))+/iu;

function withoutGreeting(text: string): string {
  const rest = text.replace(GREETING, "").trim();
  return /\p{Nd}/u.test(rest) || ASKING_WORDS.has(normalizeArabic(rest.split(" ", 1)[0]!)) ? rest : text;
}

/** The parts of a text that each ask for an item. */
export const itemsIn = (text: string): string[] => withoutGreeting(text).split(ADDITION).flatMap(joinedItems);
