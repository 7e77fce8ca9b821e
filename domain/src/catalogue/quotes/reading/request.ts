import { memberOf } from "../../../member-of.ts";
import { canonicalTokens } from "../names/item-phrase.ts";
import { foldLetters } from "../names/prepare-text.ts";
import { peopleIn } from "./asking.ts";
import { itemsIn } from "./joined-items.ts";
import { holdsOrder, type KnownText, parseLine, type RequestLine } from "./line.ts";
import { withMarkedQuantities } from "./marked-quantities.ts";
import { isField, isProject, tellsPrices } from "./order-fields.ts";
import { readPieces, type RequestPiece, withoutCrossedOut } from "./request-pieces.ts";
import { linesOf, readTables } from "./request-table.ts";
import { resolveVariants, withoutQuantity } from "./variants.ts";

/** For callers outside. */
export const QUOTE_SOURCE_ISSUES = ["quote_source_limit", "quote_source_zero"] as const;
export type QuoteSourceIssue = (typeof QUOTE_SOURCE_ISSUES)[number];
export const isQuoteSourceIssue = memberOf(QUOTE_SOURCE_ISSUES);

export interface QuoteRequest {
  lines: RequestLine[];
  /** Headings of tables, then whatever named no item. */
  skipped: string[];
}

const PROJECT_LABEL = /^\s*(?:مشروع|project)\s*[:：-]?\s*/i;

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
    const aside = asideIn(piece, known);
    if (aside !== null) {
      isDoubtful ||= tellsPrices(aside);
      skipped.push(aside);
    } else if (isProject(piece.text)) {
      group = piece.text.replace(PROJECT_LABEL, "").trim() || null;
      // It may ask for something, so a person should see that it was taken for a heading.
      if (holdsOrder(piece.text)) skipped.push(piece.text.trim());
    } else {
      for (const item of readItems(piece, group, known)) {
        if (lines.length >= limit) break;
        isDoubtful = reopen(lines, item.text) || isDoubtful;
        if (item.line) lines.push(item.line);
        if (item.line && item.isSettled) settled.add(item.line);
        if (item.unread) skipped.push(item.unread);
      }
    }
  }
  // Where a message corrects itself or tells prices, a person tells which of its numbers are quantities.
  return { lines: resolveVariants(isDoubtful ? lines : withMarkedQuantities(lines, settled)), skipped };
}

const CONTACT_MARKER = /^\[contact details\]$/i;
/** A link to a map with nothing else, or behind «الموقع:». */
const MAP_LINK = /^(?:الموقع[ :]*)?(?=\S+$)https?:\S*\bmaps\b/i;

/** What a piece tells beside items, such as a link to a map or a total; null where it may ask for something. */
function asideIn({ text, asked }: RequestPiece, known?: KnownText): string | null {
  const folded = foldLetters(text).trim();
  if (CONTACT_MARKER.test(folded) || folded.startsWith("@") || MAP_LINK.test(folded)) return folded;
  return !asked && (tellsPrices(text) || (isField(text) && !known?.(text))) ? text.trim() : null;
}

interface ReadItem {
  text: string;
  line: RequestLine | null;
  /** Whether a table or the caller has told what the line means. */
  isSettled: boolean;
  /** What the line leaves out. */
  unread: string;
}

function* readItems(piece: RequestPiece, group: string | null, known?: KnownText): Generator<ReadItem> {
  const { index, source, asked } = piece;
  const isWhole = asked !== undefined || known?.(piece.text.trim());
  for (const text of isWhole ? [piece.text] : itemsIn(piece.text)) {
    const line = parseLine(text, index, group, source, known, asked);
    const isSettled = asked !== undefined || (line !== null && known?.(line.phrase) === true);
    const unread = line ? (isWhole ? "" : peopleIn(text)) : text.trim();
    yield { text, line, isSettled, unread };
  }
}

/** Begins a line that corrects the one above, as in «لا خليها 5» and "sorry, make it 4". «لا هنت» means "please". */
const CORRECTION =
  /^\P{L}*(?:لا\s+هنت\p{L}*\s+)?(?:لا(?!\s+هنت)|خليها?|خلها?|عفوا|اسف|بدل|اقصد|قصدي|تعديل|الغيه?|الغاء|(?:no,? )?sorry|(?:make|change) (?:it|that|this)|cancel|i mean)(?!\p{L})/iu;

/** "No need clamp", «ما نحتاج قفيز». */
const TAKEN_BACK =
  /^\P{L}*و?(?:no need(?: for| of)?|(?:i |we )?(?:do not|don['’]?t) (?:need|want)|(?:ما|لا|مو) (?:نحتاج|احتاج|نبغي|ابغي|نبي|ابي|نريد|اريد))(?!\p{L})/iu;

/**
 * Removes the quantities of the lines that a text corrects or takes back, since a person must tell what holds. Returns
 * whether it does either.
 */
function reopen(lines: RequestLine[], text: string): boolean {
  const said = foldLetters(text);
  const above = CORRECTION.test(said) ? lines.pop() : undefined;
  if (above) lines.push(withoutQuantity(above));
  if (!TAKEN_BACK.test(said)) return above !== undefined;
  const item = canonicalTokens(said.replace(TAKEN_BACK, ""));
  if (item.length === 0) return true;
  for (const [at, line] of lines.entries()) {
    const isMeant = item.every(({ canon }) => line.tokens.some((token) => token.canon === canon));
    if (isMeant) lines[at] = withoutQuantity(line);
  }
  return true;
}
