import { clip } from "../../clip.ts";
import { DIRECTION_MARK } from "../../direction-marks.ts";
import { singleSpaced } from "../../foundation/text.ts";
import { withoutSender } from "../quotes/reading/chat-prefix.ts";
import { ADDRESS_LABEL, LABELLED_PLACE } from "./form-labels.ts";
import { MENTIONED_CONTACT, replaceEmails, shortLink } from "./identifiers.ts";
import { type NameIndex } from "./name-index.ts";
import { IBAN, replacePhones, VAT_NUMBER } from "./personal-numbers.ts";
import { type MaskedText, maskText, PlaceholderVault, unmaskText } from "./vault.ts";

/** Phones put direction marks in front of a line that mixes scripts. */
const BLANKS = `(?:\\s|${DIRECTION_MARK})*`;
const START = `^${BLANKS}`;

const linesOf = (text: string) => text.split(/\r?\n/);

/**
 * A request for an outside model that may see its personal details only as numbered placeholders. Give the names of all
 * customers and staff (`indexNames`), or most names stay readable.
 */
export function maskRequest(
  text: string,
  { vault = new PlaceholderVault(), names }: { vault?: PlaceholderVault; names?: NameIndex } = {},
): MaskedText {
  const maskLine = (line: string) => {
    const said = withoutSender(line);
    const trimmed = said.trim();
    if (/^@\S+$/.test(trimmed)) return vault.token("MENTION", unmaskText(trimmed, vault.map));
    return replaceAddress(said, (written) => {
      const address = unmaskText(written, vault.map);
      return address && ` ${vault.token("ADDRESS", address)}`;
    });
  };
  const lines = linesOf(vault.maskTyped(text));
  return maskText(lines.map(maskLine).join("\n"), { vault, names });
}

/** A request with its contact details replaced for good. Names and identity numbers stay in it. */
export const redactRequest = (text: string): string => linesOf(text).map(redactLine).join("\n");

const STARTS_WITH_MENTION = new RegExp(`${START}@`);
const MENTION = new RegExp(`@(?:${MENTIONED_CONTACT}|[^\\s@]+)`, "g");
const REDACTIONS: readonly [RegExp, string][] = [
  [/(?:https?:\/\/|www\.)\S+/gi, "[link]"],
  [shortLink("\\S*"), "[link]"],
  [IBAN, "[iban]"],
  [VAT_NUMBER, "[vat]"],
];

function redactLine(line: string): string {
  const said = withoutSender(line);
  if (STARTS_WITH_MENTION.test(said)) return "@[mention]";
  const named = replaceEmails(said, () => "[email]").replace(MENTION, "@[mention]");
  const withPhones = REDACTIONS.reduce(
    (text, [pattern, replacement]) => text.replace(pattern, replacement),
    replaceAddress(named, () => " [address]"),
  );
  return replacePhones(withPhones, () => "[phone]");
}

/** Whatever follows the label of an address belongs to it. */
function replaceAddress(line: string, replace: (address: string) => string): string {
  const label = ADDRESS_LABEL.exec(line);
  if (!label) return line;
  const end = label.index + label[0].length;
  return line.slice(0, end) + replace(line.slice(end).trim());
}

/** The lines that say something, under their number in the request. */
export const requestLines = (text: string): { line: number; text: string }[] =>
  linesOf(text)
    .map((line, place) => ({ line: place + 1, text: line.trim() }))
    .filter((line) => line.text !== "");

export const TRANSCRIPT_LIMITS = { lines: 400, line: 300 } as const;

/**
 * The messages of a chat, short and without contact details; whatever is no text is left out. Each becomes one line, so
 * `parseRequest` must read the messages themselves.
 */
export function cleanTranscript(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return value
    .filter((line): line is string => typeof line === "string")
    .slice(0, TRANSCRIPT_LIMITS.lines)
    .map(cleanMessage);
}

const MENTION_OR_NOTHING = new RegExp(`${START}(?:@|$)`);
/**
 * The part of a line with mentions that stands before its details: up to the label of an address, else up to the last
 * "@".
 */
const BEFORE_DETAILS = new RegExp(`^(?:[^]*?(?=${LABELLED_PLACE})|[^]*@)`, "iu");

/**
 * A message on one line, short and without contact details. Mentions at the beginning hide their own lines; the text
 * below is hidden only if an address or a phone goes on in it. The message is cut last, since a phone that was cut off
 * could no longer be found.
 */
function cleanMessage(message: string): string {
  const lines = linesOf(message).map(singleSpaced);
  const start = lines.findIndex((line) => !MENTION_OR_NOTHING.test(withoutSender(line)));
  const mentions = start === -1 ? lines : lines.slice(0, start);
  const below = redactTogether(lines.slice(mentions.length));
  const details = mentions.map(withoutSender).join("\n").trim().replace(BEFORE_DETAILS, "");
  const goesOn = details !== "" && !redactTogether([details, below]).endsWith(below);
  const shown = [...mentions.map(redactLine), goesOn ? "" : below];
  return clip(singleSpaced(shown.join(" ")), TRANSCRIPT_LIMITS.line);
}

/** Line by line and then as one, since an address or a phone may go on in the next line. */
const redactTogether = (lines: readonly string[]): string =>
  redactLine(singleSpaced(lines.map(redactLine).join(" ")));
