import { foldWord, isYear, monthNamed } from "./narrative.ts";

const FIRM = /^(?:شركه|مؤسسه)$/;
/** Words that come right before a payee's name. */
const BEFORE_NAME = /^(?:ال)?(?:سباك|كهربائي|موظف|بائع|بياع|خارجي|اداء)$/;
/** Words with which a payee begins where nothing else tells him: «للمندوب فهد», «مصنع الجزيرة». */
const BEGINS_PAYEE = /^(?:لل(?:مندوب|سائق)|مصنع)$/;
/**
 * Words with which a payee begins only near the word for the deal: in «عمولة المعلم حسن - المندوب فهد» Fahd only
 * brought the craftsman who is paid.
 */
const STAFF = /^(?:ال)?(?:مندوب|سائق)$/;
/** Spares most ledger lines a look at each word, so it must have all words above. */
const MAY_NAME_PAYEE = /شركه|مؤسسه|سباك|كهربائي|موظف|بائع|بياع|خارجي|اداء|مندوب|سائق|مصنع/;
const ARRANGEMENT = /خصم|عموله|عمولات|حافز|حوافز/;
const AFTER_NAME =
  /^(?:(?:ل|لل|ال)?(?:ربع|نصف|شهر|عام|سنه)|عن|ب?(?:مبلغ|قيمه|نسبه|رقم|فاتوره|شيك|تحويل|حواله|دفعه|حسب))$|^(?:مقابل|بسبب|لسداد|بتاريخ|وذلك|\d)/;

/** Names of men that begin with «حسب», which otherwise means "according to". */
const HASAB = /^حسب (?:الله|الرسول|النبي)$/;

/**
 * Whether one of a text's folded words says for when, for what or how much somebody is paid, so that the name ends
 * before it. But the word behind «شركة» always belongs to the name («شركة رقم واحد»), and «حسب الله» is a name.
 */
export function endsName(word: string, at: number, words: readonly string[]): boolean {
  if (FIRM.test(words[at - 1] ?? "") || HASAB.test(`${word} ${words[at + 1]}`)) return false;
  return AFTER_NAME.test(word) || ARRANGEMENT.test(word) || monthNamed(word) > 0;
}

/**
 * The marks between a name and the period behind it, as in «شركة الخليج (الربع الثاني)». «ـ» is one, since many write
 * it for a dash.
 */
const BEFORE_PERIOD = /(?<![\s\p{Pd}\p{Ps},،؛:ـ])[\s\p{Pd}\p{Ps},،؛:ـ]+$/u;

export interface NarrativeAndPayee {
  narrative: string;
  /** The name as it was written. */
  payee: string | null;
}

/**
 * Parts a ledger description into what it is about and whom it is for: "… / name", else a name among the words.
 * `folded` is the whole description, folded by `foldNarrative`.
 */
export function splitNarrative(description: string, folded: string, entryDate: string): NarrativeAndPayee {
  for (let slash = description.lastIndexOf("/"); slash !== -1; slash = previousSlash(description, slash)) {
    if (isInDate(description, slash)) continue;
    const payee = description.slice(slash + 1).trim();
    return { narrative: description.slice(0, slash).trim(), payee: /\p{L}/u.test(payee) ? payee : null };
  }
  return { narrative: description, payee: payeeAmongWords(description, folded, entryDate) };
}

const previousSlash = (text: string, slash: number) => (slash === 0 ? -1 : text.lastIndexOf("/", slash - 1));

/** Whether a slash belongs to a date, that is, has a digit of any script on both sides, spaces aside. */
function isInDate(text: string, slash: number): boolean {
  const nextTo = (step: 1 | -1) => {
    let at = slash + step;
    while (/\s/.test(text[at] ?? "")) at += step;
    return /\p{Nd}/u.test(text[at] ?? "");
  };
  return nextTo(-1) && nextTo(1);
}

function payeeAmongWords(description: string, folded: string, entryDate: string): string | null {
  if (!MAY_NAME_PAYEE.test(folded) && !ARRANGEMENT.test(folded)) return null;
  const found = [...description.matchAll(/[\p{L}\p{M}\p{N}]+/gu)];
  const words = found.map(([word]) => foldWord(word));
  const start = startOfName(words, entryDate);
  if (start === null || !beginsName(words, start)) return null;
  const length = words.slice(start).findIndex(endsName);
  const end = length === -1 ? undefined : found[start + length]!.index;
  return description.slice(found[start]!.index, end).replace(BEFORE_PERIOD, "").trim();
}

const beginsName = (words: readonly string[], at: number): boolean =>
  at < words.length && !endsName(words[at]!, at, words);

function startOfName(words: readonly string[], entryDate: string): number | null {
  const firm = words.findIndex((word) => FIRM.test(word));
  if (firm !== -1) return firm;
  const role = words.findLastIndex((word) => BEFORE_NAME.test(word));
  if (role !== -1) return role + 1;
  const deal = words.findIndex((word) => ARRANGEMENT.test(word));
  const period = words.findLastIndex((word) => isYear(word, entryDate) || monthNamed(word) > 0);
  if (deal !== -1 && period !== -1 && beginsName(words, period + 1)) return period + 1;
  // In a line without a word for the deal, the first word counts as one.
  const dealAt = Math.max(deal, 0);
  // Words such as «شهر 3» name nobody, so they don't part a payee from the deal.
  let distance = 0;
  const payee = words.findIndex((word, at) => {
    if (at > dealAt && !endsName(word, at, words)) distance++;
    return (BEGINS_PAYEE.test(word) || (STAFF.test(word) && distance <= 2)) && beginsName(words, at + 1);
  });
  return payee === -1 ? null : payee;
}
