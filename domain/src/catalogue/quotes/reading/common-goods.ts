import { canonicalWord, SYNONYM_INDEX } from "../names/vocabulary.ts";

/**
 * The commonest goods beside those in `SYNONYMS`, as `canonicalWord` leaves them. They tell goods from persons, so words
 * that are also names or belong to asking have no place here.
 */
const COMMON_GOODS: ReadonlySet<string> = new Set(
  [
    "اسمنت بلوك طوب رمل بحص حديد تسليح خشب بلايوود جبس دهان معجون تنر ترويبه بلاط سيراميك بورسلان رخام جرانيت",
    "عازل فوم سيليكون باب ابواب شباك كيلون قفل مفصله مسكه مفتاح فيش لمبه لمب كشاف سبوت مروحه مكيف سخان خزان",
    "خلاط مغسله مغاسل مجلي مرحاض كرسي شطاف حنفيه سيفون دريل صاروخ شاكوش منشار فرشه فرش فرشاه",
    "brick steel thinner tile marble granite adhesive window lock handle switch lamp sink faucet toilet",
    "ladder nail bolt roller",
  ].flatMap((words) => words.split(" ")),
);

/** Whether a word in small letters is known to name goods. The plural «خلاطات» becomes «خلاطه», and not «خلاط». */
export function namesGoods(word: string): boolean {
  const single = canonicalWord(word);
  return (
    SYNONYM_INDEX.has(single) || [single, single.replace(/ه$/, "")].some((form) => COMMON_GOODS.has(form))
  );
}
