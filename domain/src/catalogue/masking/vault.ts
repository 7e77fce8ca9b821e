import { clip } from "../../clip.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { findNames } from "./find-names.ts";
import { foldName } from "./fold-name.ts";
import { replaceIdentifiers } from "./identifiers.ts";
import { type NameIndex } from "./name-index.ts";
import { replaceSpokenNames } from "./spoken-names.ts";

/** What a placeholder may stand for, as in "[[PHONE_1]]". */
export const PLACEHOLDER_KINDS = [
  "PERSON",
  "CUSTOMER",
  "PHONE",
  "EMAIL",
  "LINK",
  "IBAN",
  "VAT",
  "ID",
  "ADDRESS",
  "MENTION",
] as const;

/** From placeholder to the text it stands for; stored beside a masked text. */
export type PlaceholderMap = Record<string, string>;

const PLACEHOLDER = /^\[\[([A-Z]+)_(\d+)\]\]$/;
/** Finds placeholders in an answer of the AI model, which may add spaces to them. */
const QUOTED_PLACEHOLDER = /\[\[\s*([A-Z]+)_(\d+)\s*\]\]/g;
const MAX_VALUE = 500;
const isPlaceholderKind = memberOf(PLACEHOLDER_KINDS);

/**
 * Hands out one placeholder for each personal detail and remembers what it stands for. Texts of one conversation
 * share a vault, so that the reader of the masked texts can still tell that two lines speak of one person.
 */
export class PlaceholderVault {
  readonly map: PlaceholderMap;
  readonly byValue = new Map<string, string>();
  readonly counts = new Map<string, number>();

  constructor(map: Readonly<PlaceholderMap> = {}) {
    this.map = { ...map };
    for (const [placeholder, value] of Object.entries(map)) {
      const [, kind, number] = PLACEHOLDER.exec(placeholder) ?? [];
      if (!kind) continue;
      this.byValue.set(identity(kind, value), placeholder);
      this.counts.set(kind, Math.max(this.counts.get(kind) ?? 0, Number(number)));
    }
  }

  /** A value too long for a stored map gets several placeholders, side by side. */
  token(kind: string, value: string): string {
    let rest = value;
    let placeholders = "";
    do {
      const piece = clip(rest, MAX_VALUE);
      placeholders += this.placeholderOf(kind, piece);
      rest = rest.slice(piece.length);
    } while (rest);
    return placeholders;
  }

  /** What looks like a placeholder but isn't this vault's was typed, and must come back as it was. */
  maskTyped(text: string): string {
    const isTyped = (quoted: string) => unmaskText(quoted, this.map) === quoted;
    const typed = new Set(text.match(QUOTED_PLACEHOLDER)?.filter(isTyped));
    return text.replace(QUOTED_PLACEHOLDER, (quoted, kind: string) =>
      typed.has(quoted) && isPlaceholderKind(kind) ? this.token(kind, quoted) : quoted,
    );
  }

  stats(): Record<string, number> {
    return Object.fromEntries(this.counts);
  }

  private placeholderOf(kind: string, value: string): string {
    const key = identity(kind, value);
    const known = this.byValue.get(key);
    if (known) return known;
    const number = (this.counts.get(kind) ?? 0) + 1;
    const placeholder = `[[${kind}_${number}]]`;
    this.counts.set(kind, number);
    this.byValue.set(key, placeholder);
    this.map[placeholder] = value;
    return placeholder;
  }
}

/**
 * The kinds in which another dot, dash or slash leads to a different place; in all others such signs are only a way of
 * writing.
 */
const EXACT = new Set(["EMAIL", "LINK", "MENTION"]);

/**
 * The key of a value, which is the same for all its writings with the same gaps: "055 123 4567" and "055-123-4567" have
 * one key, "0551234567" has another.
 */
function identity(kind: string, value: string): string {
  const folded = EXACT.has(kind) ? normalizeDigits(value).normalize("NFKC").toLowerCase() : foldName(value);
  return `${kind}\0${folded || value}${kind === "ADDRESS" ? signsInNumbers(value) : ""}`;
}

/** The signs between the numbers of an address, since «شارع 1/2» is not «شارع 1-2». */
const signsInNumbers = (address: string) =>
  address
    .replace(/\s/g, "")
    .match(/(?<=\p{Nd})[^\p{L}\p{N}]+(?=\p{Nd})/gu)
    ?.join(" ") ?? "";

export interface MaskedText {
  text: string;
  vault: PlaceholderVault;
}

const NO_NAMES: NameIndex = new Map();

/**
 * Hides every personal detail that can be told from the text or from `names`, as `maskRequest` does. A line of
 * `parseRequest` needs this, too, before an outside model sees it.
 */
export function maskText(
  text: string,
  { vault = new PlaceholderVault(), names = NO_NAMES }: { vault?: PlaceholderVault; names?: NameIndex } = {},
): MaskedText {
  const maskLine = (line: string) =>
    replaceSpokenNames(maskKnownNames(maskLineIdentifiers(line, vault), names, vault), (name) =>
      vault.token("PERSON", name),
    ).replace(/(?<!\s)\s{2,}(?=\[\[)/g, " ");
  return { text: eachLine(vault.maskTyped(text), maskLine), vault };
}

/**
 * Hides addresses, links and numbers, but no names. Whether the text held any, or a typed placeholder, is told by the
 * `stats()` of a new vault; comparing the texts tells less, since their line ends may differ.
 */
export function maskIdentifiers(
  text: string,
  { vault = new PlaceholderVault() }: { vault?: PlaceholderVault } = {},
): MaskedText {
  const maskLine = (line: string) => maskLineIdentifiers(line, vault);
  return { text: eachLine(vault.maskTyped(text), maskLine), vault };
}

const eachLine = (text: string, mask: (line: string) => string) =>
  text
    .split(/\r?\n/)
    .map((line) => line && mask(line))
    .join("\n");

const maskLineIdentifiers = (line: string, vault: PlaceholderVault) =>
  replaceIdentifiers(line, (kind, found) =>
    vault.token(kind, kind === "LINK" ? unmaskText(found, vault.map) : found),
  );

function maskKnownNames(line: string, names: NameIndex, vault: PlaceholderVault): string {
  if (names.size === 0) return line;
  let done = 0;
  let masked = "";
  for (const { kind, start, end } of findNames(line, names)) {
    masked += line.slice(done, start) + vault.token(kind, line.slice(start, end));
    done = end;
  }
  return masked + line.slice(done);
}

/** Puts the real text back; a placeholder that the map doesn't hold stays. */
export const unmaskText = (text: string, map: Readonly<PlaceholderMap>): string =>
  text.replace(
    QUOTED_PLACEHOLDER,
    (quoted, kind: string, number: string) => map[`[[${kind}_${number}]]`] ?? quoted,
  );

/** The same in every text of a list or plain object, however deep; keys stay. */
export function unmaskDeep<Value>(value: Value, map: Readonly<PlaceholderMap>): Value;
export function unmaskDeep(value: unknown, map: Readonly<PlaceholderMap>): unknown {
  if (typeof value === "string") return unmaskText(value, map);
  if (Array.isArray(value)) return value.map((element) => unmaskDeep(element, map));
  if (!isPlainObject(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, unmaskDeep(field, map)]));
}

function isPlainObject(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

/** Whether a stored value can be trusted as a map of placeholders. */
export const isPlaceholderMap = (value: unknown): value is PlaceholderMap =>
  typeof value === "object" &&
  value !== null &&
  !Array.isArray(value) &&
  Object.entries(value).every(
    ([key, text]) => PLACEHOLDER.test(key) && typeof text === "string" && text.length <= MAX_VALUE,
  );
