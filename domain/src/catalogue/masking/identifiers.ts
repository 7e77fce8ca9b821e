import { DIRECTION_MARK } from "../../direction-marks.ts";
import { hostPattern, SHORT_LINK_HOSTS } from "../../foundation/settings.ts";
import { ACCOUNT_NUMBER, IBAN, LABELLED_ID, replacePhones, VAT_NUMBER } from "./personal-numbers.ts";

/** Gives the text that stands in place of an identifier. */
type Replace = (kind: IdentifierKind, found: string) => string;
type IdentifierKind = "EMAIL" | "LINK" | "MENTION" | "IBAN" | "VAT" | "PHONE" | "ID";

/**
 * Finds short links, also without "https://", since people often leave it out. `run` is the pattern of what follows the
 * host.
 */
export const shortLink = (run: string) => new RegExp(`\\b${hostPattern(SHORT_LINK_HOSTS)}/${run}`, "gi");

/**
 * One character of a link. The placeholder of an e-mail address counts as one, since an address inside a link has been
 * replaced before.
 */
const LINK_CHARACTER = "(?:\\[\\[[A-Z]+_\\d+\\]\\]|[^\\s\\])])";

/** Chat apps put the name of a mentioned contact, spaces included, between two direction marks. */
export const MENTIONED_CONTACT = "\u2068[^@[\\]\u2069]+\u2069";

/** A comma or full stop behind a link belongs to the sentence. */
const LINK_END = `(?<![.,:;!?،؛؟۔…'"»]|${DIRECTION_MARK})`;

/** Longer forms first: what one has taken is gone for the next. */
const PATTERNS: readonly [IdentifierKind, RegExp][] = [
  ["LINK", new RegExp(`(?:https?://|www\\.)${LINK_CHARACTER}+${LINK_END}`, "gi")],
  ["LINK", shortLink(`${LINK_CHARACTER}*${LINK_END}`)],
  ["MENTION", new RegExp(`(?<![\\p{L}\\p{N}._%+-])@(?:${MENTIONED_CONTACT}|[^\\s@[\\]]+)`, "gu")],
  ["IBAN", IBAN],
  ["VAT", VAT_NUMBER],
];

/** One line with every e-mail address, link, mention, account, tax, phone and labelled ID number replaced. */
export function replaceIdentifiers(line: string, replace: Replace): string {
  const withoutEmails = replaceEmails(line, (address) => replace("EMAIL", address));
  const withPhones = PATTERNS.reduce(
    (text, [kind, pattern]) => text.replace(pattern, (found) => replace(kind, found)),
    withoutEmails,
  );
  const replaceId = (number: string) => replace("ID", number);
  return replacePhones(withPhones, (phone) => replace("PHONE", phone))
    .replace(ACCOUNT_NUMBER, replaceId)
    .replace(LABELLED_ID, replaceId);
}

/** Starts from the "@": looking for the part before it first would read a long text again from every letter. */
const EMAIL = /(?=@)(?<=([\p{L}\p{N}._%+-]+))@[\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+/gu;

export function replaceEmails(line: string, replace: (address: string) => string): string {
  let done = 0;
  let text = "";
  for (const { 0: domain, 1: name, index } of line.matchAll(EMAIL)) {
    const start = Math.max(done, index - name!.length);
    if (start === index) continue;
    const end = index + domain.length;
    text += line.slice(done, start) + replace(line.slice(start, end));
    done = end;
  }
  return text + line.slice(done);
}
