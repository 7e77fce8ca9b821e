import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { memoized } from "../../../memo.ts";
import { foldLetters } from "../names/prepare-text.ts";
import { asksOnlyQuantity } from "./asked-quantity.ts";
import { type Column, columnOf } from "./columns.ts";
import { parseLine } from "./line.ts";
import { isVariantLine } from "./variants.ts";
import { RIYALS } from "./written-counts.ts";

/** What stands in front of a colon or a number, as in «سعر الوحدة: 35 ريال» and "Grand total: 210". */
const LABEL = /^\P{L}*(?:(?:grand|sub|net)[ -])?(\p{L}[^:\p{Nd}]*)(:?)/iu;

/** A text that begins with an amount, or with "units", may ask for an item, as in "3 units 1.5 ton split AC". */
const MAY_COUNT = /^(?:\P{L}*\p{Nd}\s*\p{L}|units )/iu;

/** What a text's label says of the rest. The last answer is remembered, since several rules in a row ask for it. */
export const labelOf = memoized(readLabel, 1);

function readLabel(text: string): Column | undefined {
  const [start = "", label = "", colon] = LABEL.exec(text) ?? [];
  const words = label.match(/\p{L}\S*/gu) ?? [];
  const first = columnOf(words[0] ?? "");
  // Without a colon only an Arabic word for a total opens a label («اجمالي السباكة 500»), since "Total drill 5" is an
  // item.
  const opensLabel = first === "total" && /[\u0621-\u064A]/.test(label);
  if (!first || !(colon || opensLabel || words.every(columnOf))) return undefined;
  const column = columnOf(label);
  const rest = text.slice(start.length);
  const counts = column === "unit" && rest !== "" && MAY_COUNT.test(text) && !AMOUNTS.test(rest);
  return counts ? undefined : column;
}

const behindLabel = (text: string) => text.slice(text.search(/[:\p{Nd}]/u));

const AMOUNTS = new RegExp(`^(?=.*\\p{Nd})(?:\\P{L}|x|${RIYALS})*$`, "iu");

/** Prices, totals and numbers of an order, which ask for nothing. */
export function isAside(text: string): boolean {
  const label = labelOf(text);
  const told = label ? behindLabel(text) : text;
  if (label === "total" && asksOnlyQuantity(told)) return true;
  return AMOUNTS.test(told) || (label === "serial" && /^:\s*\S+$/.test(told));
}

const IN_RIYALS = new RegExp(
  `^\\P{L}*(?:unit |all )?(?:prices?|rates?|(?:ال)?(?:سعر|اسعار))(?: (?:is|are|all|each|in|كلها))* (?:${RIYALS}|بالريال)(?: ?(?:ال)?سعودي)?\\P{L}*$`,
  "iu",
);

/** "Price each in SAR" tells what the numbers of a message are. */
export const tellsPrices = (text: string): boolean => IN_RIYALS.test(foldLetters(text));

const PROJECT = /^(?:مشروع|project)(?= |$)/;
export const isProject = (text: string): boolean => PROJECT.test(normalizeArabic(normalizeDigits(text)));

/** Whether a text names an item of its own: a colour or a size by itself does not. */
export function namesItem(text: string): boolean {
  const line = isProject(text) ? null : parseLine(text, 1, null);
  return line !== null && line.tokens.length > 0 && !isVariantLine(line);
}

/** Whether a text tells how many, by what unit or of what size, but not of what: «10 حبات» or «المقاس: 25 مم». */
export function belongsToItem(text: string): boolean {
  const label = labelOf(text);
  return asksOnlyQuantity(text) || label === "unit" || (label === "detail" && !namesItem(behindLabel(text)));
}

/** Whether a text by itself asks for nothing. */
export const isField = (text: string): boolean => isAside(text) || belongsToItem(text);

/** «كوع» of «الصنف: كوع». */
export function withoutItemLabel(text: string): string {
  const [label = "", ...rest] = text.split(":");
  const words = normalizeArabic(label).split(" ");
  const isLabel = words.every((word) => word === "اسم" || word === "name" || columnOf(word) === "item");
  return isLabel && rest.length > 0 ? rest.join(":").trim() : text;
}
