import { COUNTED_UNITS, countedUnit, PIECE_WORDS } from "../names/quote-units.ts";
import { NUMBER_WORDS } from "../names/vocabulary.ts";
import {
  ADDRESSING,
  ASKING_TALK,
  ASKING_WORDS,
  AVAILABLE,
  GIVING,
  HOW_MUCH,
  WANTING,
} from "./asking-words.ts";
import { MEASURES } from "./written-counts.ts";

// All patterns here are for small letters without signs, with one blank around each word.

const oneOf = (...words: (string | Iterable<string>)[]): string =>
  `(?:${words.flatMap((word) => (typeof word === "string" ? word : [...word])).join("|")})`;

const NUMBER = oneOf("\\d+(?:\\.\\d+)?", NUMBER_WORDS.keys());
const PIECES = oneOf(
  COUNTED_UNITS.filter((unit) => !MEASURES.has(countedUnit(unit))),
  PIECE_WORDS,
);
/** A "24 pcs tool set" is one, and "35 each" a price. */
const AMOUNT = `${NUMBER} (?!(?:piece|each|ea) )${PIECES} (?!(?:.* )?(?:set|kit|طقم) )`;
export const STARTS_WITH_NUMBER = new RegExp(`^ ${NUMBER} `);
export const STARTS_WITH_PIECES = new RegExp(`^ ${NUMBER} ${PIECES} `);
/** "Socket set 12 pcs" may be one of twelve, and a «كرسي قطعتين» one of two. */
export const ENDS_WITH_SET = new RegExp(
  ` (?:(?:set|kit|طقم) (?:\\S+ )?${NUMBER} ${PIECES}|قطعتين|[23] (?:قطع|pieces)) $`,
);
export const STARTS_WITH_AMOUNT = new RegExp(`^ ${AMOUNT}`);

const YOU = "(?:you|u|ya)";
const MAY_WE = "(?:can|could|may|shall) (?:i|we)";
/** "We have 10 pipes" asks for none, "can we have 10 pipes" does. */
const HAVE = `(?:(?<= ${YOU} (?:still )?)(?:have|got|sell|keep)|(?<= do ${YOU} )stock|(?:have|got)(?= ${YOU} ))`;
const PRICED =
  "prices?|pirce|rates?|costs?|charges?|quot\\S*|quat\\S*|qout\\S*|offers?|estimate|much|rfq|availability|stock|order";
const FOR = `(?<= (?:${PRICED}|asking|[ei]nquiry) )(?:of|for|on)`;
const LOOKING_FOR = "(?<= (?:looking|searching) )for";
/** An "add on block" is a good. */
const ADD = "add(?! on )";
/** Words that ask only beside others. No word may be in two of these lists: a long run of it would take for ever. */
const BESIDE_OTHERS = oneOf(
  ...[
    HAVE,
    FOR,
    LOOKING_FOR,
    "on(?= stock )",
    ADD,
    "check(?:ing)?(?= (?:if|(?:the |your )?(?:price|rate|cost|stock|availability)) )",
  ],
  ...[
    "ما(?= (?:هو|هي|سعر|اسعار|تكلفه) )",
    "عندي(?= (?:طلب|استفسار|سؤال) )",
    "جيب(?= (?:لي|لنا) )",
    "ابو \\S+",
  ],
);
const TALK = `(?:${oneOf(ASKING_TALK, BESIDE_OTHERS)}? )`;

const WANTS = oneOf(
  ...[WANTING, GIVING, ASKING_WORDS, LOOKING_FOR, ADD, "(?<= interested )in", "(?<= (?:im|am) )after"],
  `(?<= (?:would|id|wed) )like|(?<= (?:to|${MAY_WE}) )(?:get|buy|order|purchase|have|take)`,
  `(?<= ${YOU} )(?:give|provide|arrange|deliver)|(?<= (?:send|give|get|bring|quote|supply|provide|sell|offer) )(?:me|us)`,
  `(?<= ${oneOf(GIVING, "جيب")} )لي(?= ${AMOUNT})`,
);
const ASKS = oneOf(
  ...[
    HAVE,
    FOR,
    HOW_MUCH,
    AVAILABLE,
    "any",
    "rfq",
    "هل",
    "(?<= السعر )كم",
    "اعرف|نعرف",
    "(?<=(?:اسال|اسالك|استفسر|استفسار) )عن",
  ],
  "(?<= how )much|(?<= much )(?:is|are|does|do|cost)|(?<= (?:is|are) )there|(?<= have )(?:you|available)",
  `(?<=^ |(?:please|pls|plz|kindly|to|${YOU}) )quote|(?:is|are)(?= .* (?:available|avail|stock) )`,
);
const THE = "(?:the|an?|any|some|your|ur|this|these|هذا|هذي|هذه|ل)";
/** Told prices, and what a seller asks or offers. */
const NO_REQUEST = `(?:(?:price|rate|cost) \\d|.* ${YOU} (?:need|want) |(?:i|we) (?:can )?(?:offer|supply|provide|deliver) )`;
/** These may be goods, or tell what somebody has. */
const NOT_BEFORE_AMOUNT = "(?:can|i|an?|we|you|u|it|this|that|our|stock|ready|thanks?|thankyou|thx|tnx|لي)";
/**
 * What asks in front of an item. A price or an order may also be part of its name, so behind those stands "of" or
 * "for", or an amount.
 */
export const OPENING = new RegExp(
  `^ (?!${NO_REQUEST})${TALK}*` +
    `(?:(?:${ASKS}|(?<wants>${WANTS})) (?<the>${THE} )?(?=\\S)|${TALK}(?<! ${NOT_BEFORE_AMOUNT} +)(?=${AMOUNT}))`,
);

const PRICE = "(?:prices?|rates?|costs?|quotation)";
const ITS_PRICE = "(?:السعر|سعر|سعره|سعرها|سعرهم|التكلفه|الحساب|يكلف|تكلف|يطلع|تطلع)";
const EACH = "(?:الحبه|القطعه|الواحد|الواحده)";
const ASKS_BEHIND = oneOf(
  ...[
    PRICE,
    AVAILABLE,
    "available|avilable|availble|avaliable|avail|availability|[io]n(?= stock )|any(?= stock )|still(?= (?:available|[io]n stock) )|how(?= much )",
  ],
  `(?:best|last|final|lowest|your|ur|unit|total)(?= (?:\\S+ )?${PRICE} )|whats?(?= (?:\\S+ ){0,4}${PRICE} )`,
  `do(?= ${YOU} have )|${YOU}(?= have )|have(?= ${YOU} )`,
  `k[aie](?= (?:${PRICE}|kya) )|kitn[aei]|hai|milega|mil(?= jay?ega )`,
  "بكم|بكام|بقديش|قديش|قديه|اديش|اديه|قداش|بيش|ولا(?= (?:لا|خلص) )|(?:وال|ال)سعر|و?سعر(?:ه|ها|هم)",
  `(?:و?كم|وش|ايش|شو|ايه|اخر)(?= (?:(?:اخر )?${ITS_PRICE}|${EACH}) )`,
);
const THANKS = oneOf(
  "thanks|thank|thankyou|thx|tnx|pls|plz|please|kindly|urgent|urgently|asap|today|tomorrow|sir|bro|bhai|madam",
  "needed|required|wanted|need|want|i(?= (?:need|want) )|(?:best|kind)(?= regards )|chahiye|chaiye|chahie|chaheye",
  "و?شكرا|مشكور|مشكورين|تسلم|تسلمون|جزاك|جزاكم|يعطيك|يعطيكم|رجاء|تكفي|تكفون|الله(?= ي)|لو(?= سمحت)|من(?= فضل)",
  "(?:with|including)(?= delivery )|to(?= (?:my|our|the) (?:order|list) )|(?:مع|شامل)(?= (?:ال)?توصيل )",
  "يا|اذا(?= (?:بتريد|سمحت|ممكن|امكن) )|ضروري|عاجل|مستعجل|بسرعه|اليوم|الان|الحين|ابغي|ابي|مع(?= الشكر)",
);
const NOT = "(?:not|no|never|dont|didnt|cant|isnt|without|غير|مو|مش|ما|لا|بدون)";
/** On which a price or thanks may be printed. */
const CARD = "(?:card|sign|stamp|sticker|بطاقه|بطاقات|كرت|كروت|حامل|ملصق|ملصقات|لوحه|لوحات|ستيكر|استيكر)";
/** What asks or thanks behind an item, up to the end. */
export const ENDING = new RegExp(
  ` (?<! ${NOT} )(?<! ${CARD} (?=thank|urgent|السعر|شكرا))(?:(?<asks>${ASKS_BEHIND})|${THANKS}) ${TALK}*$`,
);

/** In front of an item these alone ask for nothing. "Hi" may be part of a "Hi bay lamp", and Brother and Boss are makers. */
export const ADDRESS = new RegExp(
  `^ (?!brother |boss )(?:${oneOf(ADDRESSING, "my|السلام|عليكم|يا \\S+|حضرتك|هو|هي")} )+`,
);
