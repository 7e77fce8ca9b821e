/** The letters of a pattern as all keyboards write them, and a space for any space. */
const typed = (pattern: string) =>
  pattern
    .replaceAll("ا", "[اأإ]")
    .replaceAll("ي", "[يىی]")
    .replaceAll("ك", "[كک]")
    .replaceAll("ه", "[هةہۃ]")
    .replaceAll(" ", "\\s+");

/**
 * What may come before a label: bullets, numbers and emoji. The stars of bold text may be around it: "📍 *العنوان:*".
 */
const START = "^[^\\p{L}]*";
const STARS = "[*_]*";
/** A dash or slash between two letters belongs to a word and ends no label: "name-plate", "street/road light". */
const WITHIN_WORD = "(?<=[a-z])[/-](?=[a-z])";
const SEPARATOR = `${STARS}\\s*(?!${WITHIN_WORD})[:：/=–—-]${STARS}`;

const ADDRESS = "(?:(?:ال)?عنواني?|address)(?!\\p{L})";
/** «موقع التوصيل», but not «موقع التركيب»: that is where in a house something goes. */
const OF_DELIVERY = " (?:ال)?(?:توصيل|تسليم|استلام|مشروع|عمي?ل|بيت|منزل)";
const PLACE =
  `(?:ال)?(?:(?:موقع|لوكيشي?ن)(?:${OF_DELIVERY})?|مكان${OF_DELIVERY}|توصيل الي|حي|شارع|مدينه)` +
  "|location|street|district|city|(?:deliver|ship) to";
const PLACE_LABEL = `(?:${ADDRESS}|${PLACE})${SEPARATOR}`;
export const LABELLED_PLACE = typed(PLACE_LABEL);

/** The label in front of an address, which goes on to the end of the line. */
export const ADDRESS_LABEL = new RegExp(
  [
    // With a colon also further on in the line: "عنوان التوصيل:", "Address line 1:".
    `(?:${START}|(?<!\\p{L}))${ADDRESS}(?: \\(?\\p{L}+\\)?)?(?: \\d)?${STARS}\\s*[:：]${STARS}(?!\\s*\\[address\\])`,
    // At the beginning also without a sign: «العنوان حي النزهة».
    `${START}(?:ال)?عنواني?(?!\\p{L})(?:${SEPARATOR})?`,
    `${START}(?:(?:[a-z]+|اسم) )?${PLACE_LABEL}`,
    "^[^\\p{L}\\p{N}]*(?:address|location)-",
  ]
    .map(typed)
    .join("|"),
  "iu",
);

/** A title is a label only where nothing but a name follows; in «المهندس/ سالم يبغى كوع نحاس» an order does. */
const TITLE = "(?:مهندس|سيد|استاذ)(?!\\s*/(?:[^/]{0,60}/|\\s*\\p{L}+(?: \\p{L}+){3}))";
const PERSON = `عميل|زبون|مستلم|مرسل|مشتري|مس[ؤئ]ول|مقاول|مالك|مندوب|سائق|مدير|${TITLE}`;
const NAME =
  `(?:اسم )?(?:ال)?(?:${PERSON})(?: ال\\p{L}+)?|(?:ال)?اسمي?(?: (?:ال|بال)(?:كامل|ثلاثي|رباعي|كريم))?` +
  "|للتواصل|(?:جهه|شخص) ال(?:اتصال|تواصل)" +
  "|(?:(?:customer|client|contact|full|first|last|recipient|receiver|buyer) )?name" +
  "|customer|client|recipient|receiver|buyer|attn|attention|contact(?: person)?|(?:order|receiv|request)ed by";

/** A label behind which a person's name stands, at the beginning of a line or behind a sign, and all that follows. */
export const LABELLED_NAME = new RegExp(typed(`((?:^|[^\\p{L}\\s])\\s*(?:${NAME})${SEPARATOR})(.*)`), "isu");
