import { canonicalWord, SYNONYM_INDEX } from "../names/vocabulary.ts";

/**
 * The commonest goods for which the vocabulary has no synonyms. They tell goods from persons, so words that are also names
 * or belong to asking have no place here.
 */
const COMMON_GOODS: ReadonlySet<string> = new Set(
  [
    "اسمنت بلوك طوب رمل بحص حديد خشب بلايوود جبس دهان بويه معجون تنر ترويبه بلاط سيراميك بورسلان رخام جرانيت",
    "عازل فوم سيليكون باب ابواب شباك شبابيك كيلون قفل مفصله مسكه مفتاح مفاتيح فيش لمبه لمب كشاف سبوت مروحه مكيف",
    "سخان خزان خلاط مغسله مغاسل مجلي مرحاض كرسي شطاف حنفيه سيفون دريل صاروخ شاكوش منشار فرشه فرش فرشاه",
    "sand brick steel rebar wood plywood timber gypsum paint putty thinner tile ceramic marble granite grout",
    "adhesive silicone foam door window lock handle hinge switch bulb lamp fan heater tank mixer basin sink faucet",
    "toilet ladder drill hammer nail bolt brush roller",
  ].flatMap((words) => words.split(" ")),
);

/** Whether a word in small letters is known to name goods. The plural «خلاطات» becomes «خلاطه», and not «خلاط». */
export function namesGoods(word: string): boolean {
  const single = canonicalWord(word);
  return (
    SYNONYM_INDEX.has(single) || [single, single.replace(/ه$/, "")].some((form) => COMMON_GOODS.has(form))
  );
}
