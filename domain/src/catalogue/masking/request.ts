import { clip } from "../../clip.ts";
import { singleSpaced } from "../../foundation/text.ts";
import { withoutSender } from "../quotes/chat-prefix.ts";
import {
  IBAN,
  INTERNATIONAL_PHONE,
  MENTIONED_CONTACT,
  replaceEmails,
  SAUDI_PHONE,
  shortLink,
  VAT_NUMBER,
} from "./identifiers.ts";
import { type NameIndex } from "./name-index.ts";
import { type MaskedText, maskText, PlaceholderVault } from "./vault.ts";

/** Phones put direction marks in front of a line that mixes scripts. */
const START = "^[\\s\u200E\u200F\u202A-\u202E\u2066-\u2069]*";
const ADDRESS_LABEL = new RegExp(
  `${START}(?:(?:ال)?(?:عنوان|موقع|لوكيشن|لوكيشين)|address|location)\\s*[:：-]`,
  "i",
);

const linesOf = (text: string) => text.split(/\r?\n/);

/** A request for an outside model that may see its personal details only as numbered placeholders. */
export function maskRequest(
  text: string,
  { vault = new PlaceholderVault(), names }: { vault?: PlaceholderVault; names?: NameIndex } = {},
): MaskedText {
  const maskLine = (line: string) => {
    const said = withoutSender(line);
    const trimmed = said.trim();
    if (/^@\S+$/.test(trimmed)) return vault.token("MENTION", trimmed);
    const [label] = ADDRESS_LABEL.exec(said) ?? [];
    if (label === undefined) return said;
    const address = said.slice(label.length).trim();
    return address ? `${label} ${vault.token("ADDRESS", address)}` : label;
  };
  return maskText(linesOf(text).map(maskLine).join("\n"), { vault, names });
}

/** A request with its contact details replaced for good. */
export const redactRequest = (text: string): string => linesOf(text).map(redactLine).join("\n");

const STARTS_WITH_MENTION = new RegExp(`${START}@`);
const MENTION = new RegExp(`@(?:${MENTIONED_CONTACT}|[^\\s@]+)`, "g");
const REDACTIONS: readonly [RegExp, string][] = [
  [/(?:https?:\/\/|www\.)\S+/gi, "[link]"],
  [shortLink("\\S*"), "[link]"],
  [IBAN, "[iban]"],
  [VAT_NUMBER, "[vat]"],
  [INTERNATIONAL_PHONE, "[phone]"],
  [SAUDI_PHONE, "[phone]"],
];

function redactLine(line: string): string {
  const said = withoutSender(line);
  if (STARTS_WITH_MENTION.test(said)) return "@[mention]";
  const named = replaceEmails(said, () => "[email]").replace(MENTION, "@[mention]");
  const [label] = ADDRESS_LABEL.exec(named) ?? [];
  if (label !== undefined) return `${label} [address]`;
  return REDACTIONS.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), named);
}

/** The lines that say something, under their number in the request. */
export const requestLines = (text: string): { line: number; text: string }[] =>
  linesOf(text)
    .map((line, place) => ({ line: place + 1, text: line.trim() }))
    .filter((line) => line.text !== "");

export const TRANSCRIPT_LIMITS = { lines: 400, line: 300 } as const;

/** The messages of a chat, short and without contact details; whatever is no text is left out. */
export function cleanTranscript(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return value
    .filter((line): line is string => typeof line === "string")
    .slice(0, TRANSCRIPT_LIMITS.lines)
    .map((line) => redactLine(clip(singleSpaced(line), TRANSCRIPT_LIMITS.line)));
}
