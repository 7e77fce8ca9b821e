import { COUNTED_UNITS, countedUnit } from "../names/quote-units.ts";
import { NUMBER_WORDS } from "../names/vocabulary.ts";
import { ASKING_TALK, ASKING_WORDS, AVAILABLE, GIVING, HOW_MUCH, OPENERS, WANTING } from "./asking-words.ts";
import { MEASURES, startsWithSizeUnit } from "./written-counts.ts";

export interface AskedItem {
  /** The text without the asking around its item. */
  item: string;
  /** It asks for a price, or what there is. A number is a quantity then only if it counts pieces or packs. */
  isQuestion: boolean;
  /** The number in front of "316 sheet" or «45 كوع» belongs to the name. */
  startsWithSize: boolean;
}

/** Nobody asks at greater length. */
const MOST_WORDS = 24;

/**
 * Takes the asking off a prepared text: in front up to the last word behind which an item follows at once, and behind
 * the item from the first word that asks or thanks. Any other word between them belongs to the item. In doubt the text
 * stays as it is.
 */
export function withoutAsking(text: string): AskedItem {
  const unchanged = { item: text, isQuestion: false, startsWithSize: false };
  const words = text.split(" ");
  const opening = OPENING.exec(plainText(words.slice(0, MOST_WORDS)));
  const opened = words.slice(0, countWords(opening?.[0]));
  const start = opened.every((word) => OPENERS.has(plainWord(word))) ? 0 : opened.length;
  const ending = ENDING.exec(plainText(words.slice(start).slice(-MOST_WORDS)));
  const item = words.slice(start, words.length - countWords(ending?.[0]));
  if (item.length === words.length || !item.some(mayName)) return unchanged;

  const asksFirst = start > 0 && opening?.groups?.wants === undefined;
  const asksBehind = ending?.groups?.asks !== undefined;
  const plainItem = plainText(item.slice(0, MOST_WORDS));
  const startsWithNumber = STARTS_WITH_NUMBER.test(plainItem) && !AMOUNT_IN_FRONT.test(plainItem);
  const isSize = startsWithSizeUnit(item.slice(1, 3).join(" "));
  // Nothing tells a "2 piece closet" from others, and «10 كوع بكم» may ask for ten.
  const isUnclear = startsWithNumber && !isSize && (asksFirst ? PIECES_IN_FRONT.test(plainItem) : asksBehind);
  if (isUnclear) return unchanged;
  return {
    item: item.join(" "),
    isQuestion: asksFirst || asksBehind,
    startsWithSize: startsWithNumber && asksFirst,
  };
}

/** In small letters without signs; but "IS" tells a standard, and "US" a country. */
const plainWord = (word: string): string =>
  /^(?:IS|US)$/.test(word) ? word : word.replace(/[^\p{L}\d]+/gu, "").toLowerCase();
/** With a blank around each word, as all patterns here want it. */
const plainText = (words: readonly string[]): string => ` ${words.map(plainWord).join(" ")} `;
const countWords = (plain = " "): number => plain.split(" ").length - 2;

function mayName(word: string): boolean {
  const plain = plainWord(word);
  const isOther = ASKING_TALK.has(plain) || NUMBER_WORDS.has(plain) || countedUnit(plain) !== null;
  return !isOther && /\p{L}/u.test(plain);
}

const oneOf = (...words: (string | Iterable<string>)[]): string =>
  `(?:${words.flatMap((word) => (typeof word === "string" ? word : [...word])).join("|")})`;

const NUMBER = oneOf("\\d+", NUMBER_WORDS.keys());
const PIECES = oneOf(COUNTED_UNITS.filter((unit) => !MEASURES.has(countedUnit(unit))));
/** A "24 pcs tool set" is one, and "35 each" a price. */
const AMOUNT = `${NUMBER} (?!(?:piece|each|ea) )${PIECES} (?!(?:.* )?(?:set|kit|طقم) )`;
const STARTS_WITH_NUMBER = new RegExp(`^ ${NUMBER} `);
const PIECES_IN_FRONT = new RegExp(`^ ${NUMBER} ${PIECES} `);
const AMOUNT_IN_FRONT = new RegExp(`^ ${AMOUNT}`);

// Words that only beside others are words of asking: "we have 10 pipes" asks for none.
const YOU = "(?:you|u|ya)";
const MAY_WE = "(?:can|could|may|shall) (?:i|we)";
const HAVE = `(?:(?<= (?:${YOU}|${MAY_WE}) )(?:have|got|get|sell|keep)|(?:have|got)(?= ${YOU} ))`;
const PRICED = "prices?|rates?|costs?|quot\\S*|qout\\S*|offers?|estimate|much|rfq";
const ABOUT = `(?<= (?:${PRICED}|availability|stock|order|asking|[ei]nquiry) )(?:of|for|on|about)`;
const LOOKING = "(?<= (?:looking|searching|interested) )(?:for|in)";
const BESIDE_OTHERS = "on(?= stock )|ما(?= (?:هو|هي|سعر|اسعار|تكلفه) )|عندي(?= (?:طلب|استفسار|سؤال) )";
const TALK = `(?:${oneOf(ASKING_TALK, HAVE, ABOUT, LOOKING, BESIDE_OTHERS)}? )`;

const ASKS = oneOf(
  ...[HAVE, ABOUT, HOW_MUCH, AVAILABLE],
  "any|rfq|هل|(?<= how )much|(?<= much )(?:is|are|does|do|cost)|(?<= (?:is|are) )there|(?<= have )you|(?<= السعر )كم",
  `(?<=^ |(?:please|pls|plz|kindly|to|${YOU}) )quote`,
  "(?:is|are)(?= .* (?:available|avail|stock) )",
);
const WANTS = oneOf(
  ...[LOOKING, GIVING, `(?<! ${YOU} )${oneOf(WANTING)}`, ASKING_WORDS],
  "(?<= (?:would|id|wed) )like",
  `(?<= (?:to|${MAY_WE}) )(?:get|buy|order|purchase|have|take)`,
  `(?<= ${YOU} )(?:give|provide|arrange)`,
  "(?<= (?:send|give|get|bring|quote|supply|provide|sell|offer) )(?:me|us)",
  `(?<= ${oneOf(GIVING)} )لي(?= ${AMOUNT})`,
);
const THE = "(?:the|an?|any|some|your|ur|this|these|هذا|هذي|هذه|ل)";
/** These may be goods, or tell what somebody has. */
const NOT_BEFORE_AMOUNT = "(?:can|i|an?|we|you|u|it|this|that|our|stock|ready|thanks?|thankyou|thx|tnx|لي)";
/** Behind a price or an order an item follows only with "of" or "for", or with an amount. */
const OPENING = new RegExp(
  `^ (?!(?:price|rate|cost) \\d)${TALK}*(?:(?:${ASKS}|(?<wants>${WANTS})) (?:${THE} )?(?=\\S)|(?!${NOT_BEFORE_AMOUNT} )${TALK}(?=${AMOUNT}))`,
);

const PRICE = "(?:prices?|rates?|costs?|quotation)";
const PRICE_AR = "(?:السعر|سعر|سعره|سعرها|سعرهم|التكلفه|الحساب|يكلف|تكلف|يطلع|تطلع)";
const ASKS_BEHIND = oneOf(
  ...[PRICE, AVAILABLE],
  "available|avail|availability|[io]n(?= stock )|any(?= stock )|how(?= much )",
  `(?:best|last|final|lowest|your|ur|unit|total)(?= (?:\\S+ )?${PRICE} )|whats?(?= (?:\\S+ ){0,4}${PRICE} )`,
  `do(?= ${YOU} have )|${YOU}(?= have )|have(?= ${YOU} )`,
  `k[aie](?= (?:${PRICE}|kya) )|kitn[aei]|hai|milega|mil(?= jay?ega )`,
  "بكم|بكام|بقديش|قديش|قديه|اديش|اديه|قداش|بيش|ولا لا|السعر|سعره|سعرها|سعرهم",
  `(?:و?كم|وش|ايش|شو|ايه|اخر)(?= ${PRICE_AR} )`,
);
const THANKS = oneOf(
  "thanks|thank|thankyou|thx|tnx|pls|plz|please|kindly|urgent|urgently|asap|today|tomorrow|sir|bro|bhai|madam",
  "needed|required|wanted|need|want|i(?= (?:need|want) )|(?:best|kind)(?= regards )|chahiye|chaiye|chahie|chaheye",
  "و?شكرا|مشكور|مشكورين|تسلم|تسلمون|جزاك|جزاكم|يعطيك|يعطيكم|رجاء|تكفي|تكفون|الله(?= ي)|لو(?= سمحت)|من(?= فضل)",
  "ضروري|عاجل|مستعجل|بسرعه|اليوم|الان|الحين|ابغي|ابي|مع(?= الشكر)",
);
const NOT = "(?:not|no|dont|without|غير|مو|مش|ما|لا|بدون)";
const CARD = "(?:بطاقه|بطاقات|كرت|كروت|ملصق|ملصقات|لوحه|لوحات|حامل|ستيكر|استيكر)";
const ENDING = new RegExp(
  ` (?<! ${NOT} )(?<! ${CARD} (?=السعر|شكرا))(?:(?<asks>${ASKS_BEHIND})|${THANKS}) ${TALK}*$`,
);
