import { memberOf } from "../../../member-of.ts";
import { readItemPhrase } from "../names/item-phrase.ts";
import { foldLetters } from "../names/prepare-text.ts";
import { peopleIn } from "./asking.ts";
import { itemsIn } from "./joined-items.ts";
import { holdsOrder, type KnownText, parseLine, type RequestLine } from "./line.ts";
import { withMarkedQuantities } from "./marked-quantities.ts";
import { isField, isProject, tellsPrices } from "./order-fields.ts";
import { readPieces, withoutCrossedOut } from "./request-pieces.ts";
import { linesOf, readTables } from "./request-table.ts";
import { resolveVariants } from "./variants.ts";

/** For callers outside. */
export const QUOTE_SOURCE_ISSUES = ["quote_source_limit", "quote_source_zero"] as const;
export type QuoteSourceIssue = (typeof QUOTE_SOURCE_ISSUES)[number];
export const isQuoteSourceIssue = memberOf(QUOTE_SOURCE_ISSUES);

export interface QuoteRequest {
  lines: RequestLine[];
  /** Headings of tables, then whatever named no item. */
  skipped: string[];
}

const CONTACT_MARKER = /^\[contact details\]$/i;
/** A link to a map with nothing else, or behind «الموقع:». */
const MAP_LINK = /^(?:الموقع[ :]*)?(?=\S+$)https?:\S*\bmaps\b/i;
const PROJECT_LABEL = /^\s*(?:مشروع|project)\s*[:：-]?\s*/i;

/** Begins a line that corrects the one above, as in «لا خليها 5» and "sorry, make it 4". «لا هنت» means "please". */
const CORRECTION =
  /^\P{L}*(?:لا\s+هنت\p{L}*\s+)?(?:لا(?!\s+هنت)|خليها?|خلها?|عفوا|اسف|بدل|اقصد|قصدي|تعديل|الغيه?|الغاء|(?:no,? )?sorry|(?:make|change) (?:it|that|this)|cancel|i mean)(?!\p{L})/iu;

/** "No need clamp", «ما نحتاج قفيز». */
const TAKEN_BACK =
  /^\P{L}*و?(?:no need(?: for| of)?|(?:i |we )?(?:do not|don['’]?t) (?:need|want)|(?:ما|لا|مو) (?:نحتاج|احتاج|نبغي|ابغي|نبي|ابي|نريد|اريد))(?!\p{L})/iu;

/**
 * Removes the quantities of the items that a later line takes back, since a person must tell whether it means all of
 * them.
 */
function reopen(lines: RequestLine[], said: string): void {
  const item = TAKEN_BACK.test(said) ? readItemPhrase(said.replace(TAKEN_BACK, "")) : null;
  if (!item || item.tokens.length === 0) return;
  for (const [at, line] of lines.entries()) {
    const isMeant = item.tokens.every(({ canon }) => line.tokens.some((token) => token.canon === canon));
    if (isMeant) lines[at] = { ...line, qty: null, notes: ["no_qty"] };
  }
}

/** Reads a customer's message, chat or table, up to `limit` lines. */
export function parseRequest(text: string, limit = Infinity, known?: KnownText): QuoteRequest {
  const written = linesOf(withoutCrossedOut(text));
  const tables = readTables(written);
  const lines: RequestLine[] = [];
  const skipped = [...tables.headers];
  const settled = new Set<RequestLine>();
  let isDoubtful = false;
  let group: string | null = null;
  for (const piece of readPieces(written, tables)) {
    if (lines.length >= limit) break;
    const folded = foldLetters(piece.text).trim();
    if (CONTACT_MARKER.test(folded) || folded.startsWith("@") || MAP_LINK.test(folded)) {
      skipped.push(folded);
    } else if (isProject(piece.text)) {
      group = piece.text.replace(PROJECT_LABEL, "").trim() || null;
      // It may ask for something, so a person should see that it was taken for a heading.
      if (holdsOrder(piece.text)) skipped.push(piece.text.trim());
    } else if (!piece.asked && tellsPrices(piece.text)) {
      isDoubtful = true;
      skipped.push(piece.text.trim());
    } else if (!piece.asked && isField(piece.text) && !known?.(piece.text)) {
      skipped.push(piece.text.trim());
    } else {
      const isWhole = piece.asked !== undefined || known?.(piece.text.trim());
      for (const part of isWhole ? [piece.text] : itemsIn(piece.text)) {
        if (lines.length >= limit) break;
        const line = parseLine(part, piece.index, group, piece.source, known, piece.asked);
        const said = foldLetters(part);
        const above = CORRECTION.test(said) ? lines.pop() : undefined;
        reopen(lines, said);
        isDoubtful ||= above !== undefined || TAKEN_BACK.test(said);
        if (above) lines.push({ ...above, qty: null, notes: ["no_qty"] });
        if (line && (piece.asked || known?.(line.phrase))) settled.add(line);
        if (line) lines.push(line);
        const unread = line ? (isWhole ? "" : peopleIn(part)) : part.trim();
        if (unread !== "") skipped.push(unread);
      }
    }
  }
  // Where a message corrects itself or tells prices, a person tells which of its numbers are quantities.
  return { lines: resolveVariants(isDoubtful ? lines : withMarkedQuantities(lines, settled)), skipped };
}
