/*
 * Holds the texts on terms, privacy and optional measurement in two languages, along with the
 * address for privacy questions. The English table sets the shape: the Arabic one is typed after
 * it, so a missing key in Arabic is a type error. The address and the officer's name come from the
 * company's configuration when the module loads, not from the session. Callers with one of the
 * app's other locales first reduce it with `sharedLocale`, then pick a table.
 */
import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { company } from "../../config";

/** The address for questions about privacy. */
export const DPO_EMAIL = company.privacyMail;

/**
 * Goes into the `contact` sentence of both languages.
 */
const { privacyOfficer: officer } = company;

/**
 * With an empty officer's name the insertion in `contact` is empty too, and the sentence goes
 * straight on to the data protection officer. With a name, the name and a comma come first. No
 * name has to mean an empty string, as undefined would be printed as a word.
 */
const en = {
  contactShort: "Privacy questions: email the DPO",
  contact: `For privacy questions, corrections or deletion requests, email ${officer && `${officer}, `}Velmora's data protection officer.`,
  copyEmail: "Copy this address into your mail app.",
  link: "Terms and privacy",
  draft: "Draft for review. Acceptance and optional measurement are closed.",
  review: "Read, then accept or sign out.",
  accept: "I agree to the workplace terms",
  decline: "Decline and sign out",
  back: "Return to work",
  retry: "Try again",
  error: "Not confirmed · reconnect and retry",
  changed: "Terms changed · update or reload the app",
  accepted: "Workplace terms accepted",
  optional: "Identifiable product diagnostics (optional)",
  feedbackTitle: "Identifiable pilot feedback (optional)",
  feedbackPurpose:
    "Allow the pilot administrators to see the suggestions you choose to send, your work identity and the page involved. Please leave out customer details. You can withdraw permission and delete these pilot submissions here.",
  allowFeedback: "Allow pilot feedback",
  continue: "Continue to work",
  purpose:
    "Allow Velmora to measure how often named work screens are used and the approximate time spent completing actions to improve those screens. This excludes message contents and employee rankings. This choice is optional. You may change it here at any time.",
  off: "Permission is off",
  on: "Permission is on",
  grant: "Allow workflow measurement",
  withdraw: "Withdraw permission",
  loading: "Checking…",
  saved: "Saved",
  version: "Version",
};

/**
 * The compiler compares only the keys, not the meaning. `purpose` and `feedbackPurpose` say what
 * the user permits, so a change to one language has to be made in the other as well. The insertion
 * in `contact` brings the Arabic comma with it.
 */
const ar: typeof en = {
  contactShort: "للخصوصية: راسل مسؤول حماية البيانات",
  contact: `لأسئلة الخصوصية أو طلبات التصحيح أو الحذف، راسل ${officer && `${officer}، `}مسؤول حماية البيانات في شركة Velmora عبر البريد الإلكتروني.`,
  copyEmail: "انسخ العنوان إلى تطبيق البريد.",
  link: "الشروط والخصوصية",
  draft: "مسودة للمراجعة. لم يُفتح بعد باب قبول الشروط أو الموافقة على القياس الاختياري.",
  review: "اقرأ ثم وافق أو سجّل الخروج.",
  accept: "أوافق على شروط استخدام منصة العمل",
  decline: "أرفض وأسجّل الخروج",
  back: "العودة إلى العمل",
  retry: "إعادة المحاولة",
  error: "لم يتأكد الحفظ · اتصل بالشبكة وأعد المحاولة",
  changed: "تغيّرت الشروط · حدّث التطبيق أو أعد تحميله",
  accepted: "تم قبول شروط منصة العمل",
  optional: "تشخيص استخدام المنتج المرتبط بحسابك (اختياري)",
  feedbackTitle: "ملاحظات التجربة المرتبطة بحسابك (اختياري)",
  feedbackPurpose:
    "أسمح لمسؤولي التجربة بالاطلاع على الاقتراحات التي أختار إرسالها مع هوية حساب العمل والصفحة المعنية. يرجى عدم إدخال بيانات العملاء. يمكنني سحب الإذن وحذف ملاحظات التجربة هذه من هنا.",
  allowFeedback: "السماح بإرسال ملاحظات التجربة",
  continue: "المتابعة إلى العمل",
  purpose:
    "أسمح لشركة Velmora بقياس عدد مرات استخدام شاشات عمل محددة والوقت التقريبي لإتمام الإجراءات فيها بهدف تحسينها. لا يشمل ذلك محتوى الرسائل أو ترتيب الموظفين حسب أدائهم. هذا الخيار طوعي ويمكن تغييره هنا في أي وقت.",
  off: "الإذن غير مفعّل",
  on: "الإذن مفعّل",
  grant: "السماح بقياس الاستخدام",
  withdraw: "سحب الإذن",
  loading: "جارٍ التحقق…",
  saved: "تم الحفظ",
  version: "الإصدار",
};

/** Texts about terms and privacy, which exist in Arabic and English only. */
export const policyLabels: Readonly<Record<Locale, typeof en>> = { ar, en };
