import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { DPO_EMAIL } from "../../../ui/frame/policy-labels";
import { type PolicyText } from "./policy-section";
import { arabicPolicy } from "./policy-text-ar";
import { englishPolicy } from "./policy-text-en";

/** The version of the text below, to be raised with every change that users must accept anew. */
export const TERMS_VERSION = "2026-11-24-draft-4";

/** The version that users must have accepted before they work: `TERMS_VERSION`, or null while the text is a draft. */
export const ACTIVE_TERMS_VERSION = process.env.EXPO_PUBLIC_TERMS_VERSION || null;

export const legalPolicy: Readonly<Record<Locale, PolicyText>> = {
  en: numbered(englishPolicy(DPO_EMAIL)),
  ar: numbered(arabicPolicy(DPO_EMAIL)),
};

/** Numbers the sections, since the text refers to them by their numbers. */
function numbered(policy: PolicyText): PolicyText {
  const sections = policy.sections.map((one, index) => ({ ...one, title: `${index + 1}. ${one.title}` }));
  return { ...policy, sections };
}
