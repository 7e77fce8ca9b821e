import { clip, clipToEnd } from "../../clip.ts";
import { offsetDateTime } from "../../fields.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { addCalendarDays, riyadhCalendarDay } from "./calendar-days.ts";
import { normalizeNoticeText } from "./notice-text.ts";
import { normalizePlate } from "./plates.ts";

export const VIOLATION_NOTICE_KINDS = [
  "violation",
  "objection_reminder",
  "objection_closed",
  "unknown",
] as const;
export type ViolationNoticeKind = (typeof VIOLATION_NOTICE_KINDS)[number];

/** What a text message of the traffic authority says; null where it says nothing. */
export interface ViolationNotice {
  kind: ViolationNoticeKind;
  violationNo: string | null;
  description: string | null;
  occurredAt: string | null;
  city: string | null;
  plate: string | null;
  amount: string | null;
  objectionDays: number | null;
  objectionDaysLeft: number | null;
  payDays: number | null;
  discountPercent: number | null;
}

const LETTER = "[\\u0621-\\u064a]";
const labelled = (label: string, value: string) => new RegExp(`(?:${label})\\s*[:：]?\\s*${value}`);
/** The rest of a word. Without a limit a long message without spaces would take minutes to read. */
const ENDING = "\\S{0,20}";
/** Finds a number of days. The word for days has two forms, since from 3 to 10 Arabic counts in the plural. */
const DAYS = `\\(?\\s*(\\d{1,3})\\s*\\)?\\s*(?:يوم${ENDING}|أيام|ايام)`;

const NUMBER_LABEL = /رقم\s*المخالفة/;
const OBJECTION_OVER = /انتهاء\s*مدة\s*الاعتراض/;
const VIOLATION_NO = labelled("رقم\\s*المخالفة|المخالفة\\s*رقم", "(\\d{6,15})(?!\\d)");
const OBJECTION_DAYS_LEFT = new RegExp(`متبق${ENDING}\\s*${DAYS}\\s*من\\s*المدة\\s*المقررة\\s*للاعتراض`);
const OBJECTION_DAYS = new RegExp(`الاعتراض\\s*خلال\\s*مدة\\s*أقصاها\\s*${DAYS}`);
const PAY_DAYS = new RegExp(`بالسداد\\s*خلال\\s*مدة\\s*أقصاها\\s*${DAYS}`);
const DISCOUNT = /تخفيض[^%]{0,40}?(\d{1,2})\s*%/;
/** Finds the date. A Hijri year such as 1447 doesn't fit, since it belongs to another calendar. */
const DATE = labelled("التاريخ", "((?:19|20)\\d{2})[-/](\\d{1,2})[-/](\\d{1,2})");
/** Finds the time, with «م» or «مساء» for the afternoon, «ص» or «صباحا» for the morning. */
const TIME = labelled("الوقت", `(\\d{1,2}):(\\d{2})(?::\\d{2})?(?:\\s*(م|مساءا?|ص|صباحا?)(?!${LETTER}))?`);
const AMOUNT = labelled("القيمة|المبلغ|قيمة\\s*المخالفة", "(\\d+(?:,\\d+)*(?:\\.\\d{1,2})?)");

/**
 * Finds the city, which ends where the next label begins. In «جدة التاريخية» the second word is no label, though it
 * begins like the one for the date.
 */
const CITY = labelled(
  "المدينة",
  "(.*?)\\s*(?=السيارة|المركبة|رقم\\s*اللوحة|القيمة|المبلغ|قيمة\\s*المخالفة|رقم\\s*المخالفة|المخالفة\\s*رقم" +
    `|(?:التاريخ|الوقت)(?!${LETTER})|$)`,
);

/**
 * Neither a longer number nor a word may lend the plate a character: that is another vehicle. «رقم 12» and «12 كم» are
 * a number and a speed, while «ر ق م 12» is a plate.
 */
const LETTERS = `(?!(?:رقم|كل?م)(?!${LETTER}))(?:${LETTER}\\s*){1,3}`;
const PLATE = `(?:رقم\\s*)?(${LETTERS}\\d{1,4}(?!\\d)|\\d{1,4}\\s*${LETTERS}(?!${LETTER}))`;
const PLATE_BY_ITSELF = labelled("رقم\\s*اللوحة", PLATE);
const PLATE_OF_VEHICLE = labelled("السيارة|المركبة", PLATE);

export function parseViolationNotice(message: string): ViolationNotice {
  const text = normalizeNoticeText(message);
  const found = (pattern: RegExp) => pattern.exec(text)?.[1] ?? null;
  const numberIn = (pattern: RegExp) => {
    const digits = found(pattern);
    return digits === null ? null : Number(digits);
  };
  const isOver = OBJECTION_OVER.test(text);
  const objectionDaysLeft = numberIn(OBJECTION_DAYS_LEFT);
  const fields = {
    violationNo: found(VIOLATION_NO),
    occurredAt: readInstant(text),
    plate: normalizePlate(found(PLATE_BY_ITSELF) ?? found(PLATE_OF_VEHICLE) ?? ""),
    amount: readAmount(text),
  };
  return {
    kind: kindOf(fields, isOver, objectionDaysLeft),
    ...fields,
    description: isOver || objectionDaysLeft !== null ? null : readOffence(text),
    city: clip(found(CITY) ?? "", 60) || null,
    objectionDays: numberIn(OBJECTION_DAYS),
    objectionDaysLeft,
    payDays: numberIn(PAY_DAYS),
    discountPercent: numberIn(DISCOUNT),
  };
}

function kindOf(found: Found, isOver: boolean, objectionDaysLeft: number | null): ViolationNoticeKind {
  if (isOver) return "objection_closed";
  if (objectionDaysLeft !== null) return "objection_reminder";
  return found.violationNo && (found.occurredAt || found.plate || found.amount) ? "violation" : "unknown";
}
type Found = Pick<ViolationNotice, "violationNo" | "occurredAt" | "plate" | "amount">;

function readInstant(text: string): string | null {
  const date = DATE.exec(text);
  if (!date) return null;
  const [, year, month, day] = date;
  const [, hour = "0", minute = "00", half] = TIME.exec(text) ?? [];
  const instant = `${year}-${twoDigits(month)}-${twoDigits(day)}T${hourOfDay(hour, half)}:${minute}:00+03:00`;
  return offsetDateTime.safeParse(instant).success ? instant : null;
}

const twoDigits = (digits = "") => digits.padStart(2, "0");

/** An hour of the twelve-hour clock as one of the day; one above 12 stays whatever follows. */
function hourOfDay(hour: string, half: string | undefined): string {
  const hours = Number(hour);
  if (half?.startsWith("م") && hours >= 1 && hours <= 11) return String(hours + 12);
  return half?.startsWith("ص") && hours === 12 ? "00" : twoDigits(hour);
}

function readAmount(text: string): string | null {
  // An Arabic comma between digits belongs to the amount, so it becomes an ordinary comma.
  const written = AMOUNT.exec(normalizeDigits(text).replace(/(?<=\d)،(?=\d)/g, ","))?.[1];
  // A comma before exactly three digits parts thousands; any other is a decimal point.
  const riyals = Number(written?.replace(/,(?=\d{3}(?!\d))/g, "").replace(",", "."));
  return riyals > 0 && Number.isFinite(riyals) ? riyals.toFixed(2) : null;
}

/** What stands before the violation's number, without a heading such as «مخالفة مرورية:». */
function readOffence(text: string): string | null {
  const head = text.slice(0, Math.max(0, text.search(NUMBER_LABEL))).trim();
  const colon = head.lastIndexOf(":");
  const hasHeading = colon < head.length - 1 && head.slice(0, Math.max(0, colon)).includes("مخالف");
  const offence = (hasHeading ? head.slice(colon + 1) : head).trim().replace(/(?<![\s\-–:])[\s\-–:]+$/, "");
  return clipToEnd(offence, 200) || null;
}

export interface NoticeDeadlines {
  objectionBy: string | null;
  objectionClosedOn: string | null;
  payBy: string | null;
}

/** The days that follow from a notice and the day on which it was received. */
export function noticeDeadlines(notice: ViolationNotice, receivedOn: string): NoticeDeadlines {
  const { kind, objectionDays, objectionDaysLeft, payDays, occurredAt } = notice;
  const after = (day: string, days: number | null) => (days === null ? null : addCalendarDays(day, days));
  const none = { objectionBy: null, objectionClosedOn: null, payBy: null };
  if (kind === "objection_closed") {
    return { ...none, objectionClosedOn: receivedOn, payBy: after(receivedOn, payDays) };
  }
  if (kind === "objection_reminder") return { ...none, objectionBy: after(receivedOn, objectionDaysLeft) };

  const occurredOn = occurredAt ? riyadhCalendarDay(occurredAt) : receivedOn;
  const start = occurredOn < receivedOn ? occurredOn : receivedOn;
  return { ...none, objectionBy: after(start, objectionDays) };
}
