import { isMisspelt } from "../../catalogue/quotes/matching/word-hits.ts";
import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { endsName } from "./arrangement-payee.ts";

/**
 * Finds «على» (on) before what a deal is about: «على مشتريات مارس» means the same as «عن مشتريات مارس». Elsewhere «على»
 * is often the name «علي».
 */
const ON_DEAL = /(?<=^|\s)على(?=\s+(?:ال)?(?:مشتريات|مبيعات|فاتور[ةه]|فواتير|كمي[ةه]|كميات|تحصيل))/g;

const wordsOf = (text: string | null | undefined): string[] =>
  normalizeArabic(normalizeDigits((text ?? "").replace(ON_DEAL, "عن")))
    .split(" ")
    .filter(Boolean);

/** Whether a word has more than one letter: initials and «و» don't count. */
const isWord = (word: string): boolean => word.length > 1;

const COMPANY_WORDS = new Set(
  [
    ...["شركة", "الشركة", "مؤسسة", "المؤسسة", "التجارية", "تجارية", "للتجارة", "التجارة"],
    ...["مصنع", "المصنع", "والمحدودة", "المحدودة", "محدودة"],
  ].flatMap(wordsOf),
);
const TITLES = new Set(
  [
    ...["مندوب", "المندوب", "للمندوب", "مبيعات", "المبيعات", "بائع", "البائع", "بياع", "البياع"],
    ...["سائق", "السائق", "للسائق", "الموظف", "موظف", "السيد"],
  ].flatMap(wordsOf),
);

/**
 * Whether a word is a title. «السيد» is a title only at the beginning or behind another title, since behind a name it
 * is a name, too.
 */
const isTitle = (word: string, before?: string): boolean =>
  TITLES.has(word) && (word !== "السيد" || before === undefined || TITLES.has(before));

const supplierWords = (text: string | null | undefined) =>
  wordsOf(text).filter((word) => isWord(word) && !COMPANY_WORDS.has(word));

/** A name's words without what follows it: «النخبة فرع الرياض», «محمد عن شهر مارس». */
function untilNameEnds(words: readonly string[]): readonly string[] {
  const end = words.findIndex((word, at) => word === "فرع" || endsName(word, at, words));
  return end === -1 ? words : words.slice(0, end);
}

const CITIES = new Set(
  [
    ...["الرياض", "جدة", "مكة المكرمة", "المدينة المنورة", "الدمام", "الخبر", "الظهران", "الجبيل", "القطيف"],
    ...["الأحساء", "الهفوف", "الخرج", "القصيم", "بريدة", "عنيزة", "حائل", "تبوك", "ينبع", "الطائف", "الباحة"],
    ...["أبها", "نجران", "جازان", "جيزان"],
  ].flatMap(wordsOf),
);
const isCity = (word: string): boolean => CITIES.has(word);

/**
 * Whether a city behind the first word of a firm's name only tells where the firm is: «المرساة الرياض» is «المرساة
 * للأدوات الصحية». The city is part of the name behind a word that needs another, since «مصابيح الرياض» is not «مصابيح
 * الربيع», and where the firm has a city in its name, since «المدى جدة» is not «المدى الرياض».
 */
const isSameInAnyCity = (own: readonly string[]): boolean =>
  /^(?:ال|\S+ ل)/.test(own.join(" ")) && !own.some(isCity);

/**
 * Whether a word behind a firm's name can be part of the name, like «للنقليات», «العقارية» and a city. Other words
 * without an article, like «حسب» and «فاتورة», say something else.
 */
const isNameWord = (word: string): boolean => /^(?:ال|لل)/.test(word) || isCity(word);

/**
 * Whether a text that shares a word with a supplier's name means this supplier: «الفهد للنقليات» is not «الفهد للأدوات
 * الصحية». The text must have the first word of the name with no other firm's word behind it, or nothing but words of
 * the name.
 */
function meansSupplier(words: readonly string[], name: string): boolean {
  const own = supplierWords(name);
  const isOwn = (word: string) => own.some((other) => word === other || isMisspelt(word, other));
  const start = words.indexOf(own[0]!);
  const behind = untilNameEnds(words.slice(start + 1));
  const next = behind.find((word) => !isCity(word) || !isSameInAnyCity(own)) ?? "";
  const isOther = own.length > 1 && isNameWord(next) && !isOwn(next);
  return (start !== -1 && !isOther) || words.every(isOwn);
}

/** Parts of names that tell nobody apart, since many people have them: «علاء الدين سعد» and «علاء الدين خالد». */
const NAME_PARTS = new Set(["بن", "ابن", "بنت", "ابو", "ام", "ال", "الدين", "الله"]);

/**
 * A person's names in one form, since «عبد الله» is also written «عبدالله», «ابو بكر» «ابوبكر» and «نور الدين»
 * «نورالدين». Further names lose their article («العتيبي», «عتيبي»), but not the first: «الوليد» and «وليد» are two
 * men.
 */
function personNames(text: string | null | undefined): { first: string; further: string[] } {
  const words = wordsOf(text).filter((word, at, all) => isWord(word) && !isTitle(word, all[at - 1]));
  const [first = "", ...further] = untilNameEnds(words)
    .join(" ")
    .replace(/(?<=(?:^| )(?:عبد(?= ال)|ابو)) /g, "")
    .replace(/(?<=[^ ]{2})(?<!عبد)(?=(?:الدين|الله)(?: |$))/g, " ")
    .split(" ");
  const names = further.filter((word) => !NAME_PARTS.has(word));
  return { first, further: names.map((word) => word.replace(/^ال/, "")) };
}

/** Words behind a first name that are no family name: they tell how somebody is paid. */
const REMARKS = new Set(["نقدا", "كاش"]);

/**
 * The family names among the names behind the first. «محمد قسم السباكة» (Mohammed of the plumbing department) has no
 * family name.
 */
function familyNames(further: readonly string[]): string[] {
  const department = further.indexOf("قسم");
  return (department === -1 ? further : further.slice(0, department)).filter((word) => !REMARKS.has(word));
}

/** Tells whom a key names; null once two have claimed the same key. */
type Index<Value> = Map<string, Value | null>;

function claim<Value>(index: Index<Value>, key: string, value: Value): void {
  if (key === "") return;
  index.set(key, index.has(key) && index.get(key) !== value ? null : value);
}

export interface ArrangementPerson {
  employeeId: string | null;
  /** The code of a salesman who is no employee. */
  repCode: string | null;
  name: string;
}

/**
 * Finds the suppliers, staff and customers whom ledger lines name. Ask with the `payee` of `classifyArrangement`, since
 * nobody is found in a whole narrative; only `supplier` takes that as its second text. Pass the customers, or their
 * discounts count as rebates from suppliers.
 */
export function createArrangementMatcher<Supplier extends { name: string }>(
  suppliers: readonly Supplier[],
  employees: readonly { id: string; name: string; status: string }[],
  salesReps: readonly { code: string; name: string; isActive: boolean; employeeId?: string | null }[],
  customers: readonly { name: string }[] = [],
) {
  const supplierNames: Index<Supplier> = new Map();
  const supplierByWord: Index<Supplier> = new Map();
  for (const supplier of suppliers) {
    const words = supplierWords(supplier.name);
    claim(supplierNames, words.join(" "), supplier);
    for (const word of words) claim(supplierByWord, word, supplier);
  }

  const suppliersNamedBy = (words: readonly string[]) =>
    new Set(words.filter((word) => supplierByWord.has(word)).map((word) => supplierByWord.get(word)!));

  const customerCounts = new Map<string, number>();
  for (const { name } of customers) {
    const key = wordsOf(name).join(" ");
    customerCounts.set(key, (customerCounts.get(key) ?? 0) + 1);
  }

  const staffByFirstName = new Map<string, Set<ArrangementPerson>>();
  const people = new Map<string, ArrangementPerson>();
  const furtherNames = new Map<ArrangementPerson, string[]>();
  const claimStaff = (name: string, person: ArrangementPerson) => {
    const { first, further } = personNames(name);
    if (first === "") return;
    staffByFirstName.set(first, (staffByFirstName.get(first) ?? new Set()).add(person));
    furtherNames.set(person, [...(furtherNames.get(person) ?? []), ...further]);
  };
  for (const { id, name, status } of employees) {
    if (status !== "active") continue;
    const person = { employeeId: id, repCode: null, name };
    people.set(id, person);
    claimStaff(name, person);
  }
  for (const { code, name, isActive, employeeId } of salesReps) {
    // A salesman who is an employee has the employee's record, since two records would make his name ambiguous.
    const person = employeeId ? people.get(employeeId) : { employeeId: null, repCode: code, name };
    if (isActive && person) claimStaff(name, person);
  }
  const allFurtherNames = new Set([...furtherNames.values()].flat());

  return {
    /**
     * The supplier whose full name the first text is. Otherwise the only one whom words of the first text name or, if
     * these name none, words of the second.
     */
    supplier(text: string | null | undefined, second?: string | null): Supplier | null {
      const words = supplierWords(text);
      // «رقم» ends a name, but not in «شركة رقم واحد», so the name is found before «شركة» is left out.
      const name = supplierWords(untilNameEnds(wordsOf(text)).join(" "));
      for (const each of [words, name, name.filter((word) => !isCity(word))]) {
        const key = each.join(" ");
        if (supplierNames.has(key)) return supplierNames.get(key)!;
      }
      const named = suppliersNamedBy(words.filter((word, at) => at === 0 || !isCity(word)));
      const found = named.size > 0 ? named : suppliersNamedBy(supplierWords(second));
      const supplier = found.size === 1 ? [...found][0]! : null;
      return supplier && (named.size === 0 || meansSupplier(words, supplier.name)) ? supplier : null;
    },

    /**
     * The member of staff with the first name in the text; of several, the one who alone shares the most further names.
     */
    staff(text: string | null | undefined): ArrangementPerson | null {
      const { first, further } = personNames(text);
      const names = familyNames(further);
      const namesakes = [...(staffByFirstName.get(first) ?? [])].map((person) => {
        const known = furtherNames.get(person)!;
        return { person, known, shared: names.filter((name) => known.includes(name)).length };
      });
      const most = Math.max(...namesakes.map(({ shared }) => shared));
      const [best, other] = namesakes.filter(({ shared }) => shared === most);
      if (!best || other) return null;
      // The text means somebody else when both have a name that the other lacks. Once they share a further name, a word
      // that is nobody's name may be a remark and doesn't count.
      const isAnother =
        best.known.some((name) => !names.includes(name)) &&
        names.some((name) => !best.known.includes(name) && (most === 0 || allFurtherNames.has(name)));
      return isAnother ? null : best.person;
    },

    /** Whether exactly one customer has this name, and no supplier a word of it. */
    isCustomer(payee: string | null | undefined): boolean {
      const words = wordsOf(payee);
      const isNamed = words.length > 0 && customerCounts.get(words.join(" ")) === 1;
      return isNamed && !words.some((word) => supplierByWord.has(word));
    },
  };
}
export type ArrangementMatcher = ReturnType<typeof createArrangementMatcher>;
