type Text = string | null | undefined;

export type BilingualRecord = {
  nameAr?: Text;
  /** The Arabic side where `nameAr` is missing. */
  name?: Text;
  nameEn?: Text;
};

/** The name in the viewer's language, else the other one; the locale is "ar" or "en". */
export function displayName(record: BilingualRecord, locale: string): string {
  const { arabic, english } = namesOf(record);
  return locale === "en" ? english || arabic : arabic || english;
}

/** The name in the other language, to stand beside the main one; null when it would say nothing new. */
export function secondaryName(record: BilingualRecord, locale: string): string | null {
  const other = displayName(record, locale === "en" ? "ar" : "en");
  return other && other !== displayName(record, locale) ? other : null;
}

export function displayDistrict(record: { district?: Text; districtEn?: Text }, locale: string): string {
  return displayName({ name: record.district, nameEn: record.districtEn }, locale);
}

function namesOf({ nameAr, name, nameEn }: BilingualRecord) {
  return { arabic: nameAr?.trim() || name?.trim() || "", english: nameEn?.trim() || "" };
}
