import { clip } from "../../clip.ts";
import { singleSpaced } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { QUOTE_UNIT_KEYS, type QuoteUnit } from "../quotes/names/vocabulary.ts";
import { QUOTE_RULES } from "../quotes/rules.ts";

export const READ_CONFIDENCES = ["high", "medium", "low"] as const;
export type ReadConfidence = (typeof READ_CONFIDENCES)[number];

/** Why a line of a request holds no item. */
export const READ_SKIP_KINDS = ["greeting", "heading", "delivery", "note", "question", "other"] as const;
export type ReadSkipKind = (typeof READ_SKIP_KINDS)[number];

/** Characters of an item, a note or question and a heading, and how many questions a reading may ask. */
export const READ_LIMITS = { item: 200, note: 300, group: 120, questions: 10 } as const;

const MAX_QTY = 1_000_000;
const MAX_SKIPPED = 200;

export interface CleanReadItem {
  line: number;
  group: string | null;
  qty: number | null;
  unit: QuoteUnit | null;
  item: string;
  confidence: ReadConfidence;
  note: string | null;
  question: string | null;
}

export interface CleanReading {
  items: CleanReadItem[];
  skipped: { line: number; kind: ReadSkipKind }[];
  questions: string[];
}

/**
 * What an outside model made of a request, in bounds: what can't be used is dropped or becomes null. Null for an
 * answer without a list of items.
 */
export function cleanReading(value: unknown): CleanReading | null {
  const { items, skipped, questions } = fieldsOf(value);
  if (!Array.isArray(items)) return null;
  return {
    items: firstOf(items, QUOTE_RULES.maxLines, cleanItem),
    skipped: firstOf(listOf(skipped), MAX_SKIPPED, cleanSkipped),
    questions: firstOf(listOf(questions), READ_LIMITS.questions, (text) => cleanText(text, READ_LIMITS.note)),
  };
}

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const fieldsOf = (value: unknown) =>
  (typeof value === "object" && value !== null ? value : {}) as Partial<Record<string, unknown>>;

/** The first `count` elements that can be used. */
function firstOf<Clean>(
  values: readonly unknown[],
  count: number,
  clean: (value: unknown) => Clean | null,
): Clean[] {
  const kept: Clean[] = [];
  for (const value of values) {
    if (kept.length === count) break;
    const cleaned = clean(value);
    if (cleaned !== null) kept.push(cleaned);
  }
  return kept;
}

const isUnit = memberOf(QUOTE_UNIT_KEYS);
const isConfidence = memberOf(READ_CONFIDENCES);
const isSkipKind = memberOf(READ_SKIP_KINDS);
const isQty = (value: unknown): value is number => typeof value === "number" && value > 0 && value <= MAX_QTY;

function cleanItem(value: unknown): CleanReadItem | null {
  const { line: lineNumber, group, qty, unit, item: name, confidence, note, question } = fieldsOf(value);
  const line = cleanLine(lineNumber);
  const item = cleanText(name, READ_LIMITS.item);
  if (line === null || item === null) return null;
  return {
    line,
    group: cleanText(group, READ_LIMITS.group),
    qty: isQty(qty) ? qty : null,
    unit: isUnit(unit) ? unit : null,
    item,
    confidence: isConfidence(confidence) ? confidence : "low",
    note: cleanText(note, READ_LIMITS.note),
    question: cleanText(question, READ_LIMITS.note),
  };
}

function cleanSkipped(value: unknown): { line: number; kind: ReadSkipKind } | null {
  const { line: lineNumber, kind } = fieldsOf(value);
  const line = cleanLine(lineNumber);
  return line === null ? null : { line, kind: isSkipKind(kind) ? kind : "other" };
}

/** Models also write line numbers as text. */
function cleanLine(value: unknown): number | null {
  const line = typeof value === "string" && /^\s*\d+(?:\.\d+)?\s*$/.test(value) ? Number(value) : value;
  return Number.isSafeInteger(line) && (line as number) >= 1 ? (line as number) : null;
}

const cleanText = (value: unknown, length: number): string | null =>
  typeof value === "string" ? clip(singleSpaced(value), length) || null : null;
