import { bothCalendars, withCalendar } from "./both-calendars";

const lateEvening = new Date("2026-03-09T22:30:00Z");

test("a late evening in London is the next day in Riyadh, in both calendars", () => {
  expect(bothCalendars(lateEvening, "en")).toEqual({
    gregorian: "Tuesday, 10 March 2026",
    hijri: "21 Ramadan 1447 AH",
  });
  expect(bothCalendars(lateEvening, "ar").gregorian).toContain("مارس 2026");
  expect(bothCalendars(lateEvening, "bn").hijri).toBe("21 রমজান, 1447 হিজরি");
});

test("a phone without the Umm al-Qura calendar says so, in the languages that have a word for it", () => {
  jest
    .spyOn(Intl.DateTimeFormat.prototype, "resolvedOptions")
    .mockReturnValue({ calendar: "islamic" } as Intl.ResolvedDateTimeFormatOptions);
  const hijri = (["ar", "en", "ur", "bn"] as const).map((locale) => bothCalendars(lateEvening, locale).hijri);
  jest.restoreAllMocks();
  expect(hijri).toEqual(["غير متاح", "Unavailable", "", ""]);
});

test("the Hijri date reads in order on a phone that mixes up its day, month and year", () => {
  const { DateTimeFormat } = Intl;
  jest.spyOn(Intl, "DateTimeFormat").mockImplementation((tag, options) => {
    const format = new DateTimeFormat(tag, options);
    if (options?.day) Object.defineProperty(format, "format", { value: () => "ہجری 1447 رمضان 21" });
    return format;
  });
  const { hijri } = bothCalendars(lateEvening, "ur");
  jest.restoreAllMocks();
  expect(hijri).toBe("21 رمضان، 1447 ہجری");
});

test("a calendar joins what the tag already asks for", () => {
  expect(withCalendar("en-GB", "gregory")).toBe("en-GB-u-ca-gregory");
  expect(withCalendar("ar-SA-u-nu-latn", "gregory")).toBe("ar-SA-u-ca-gregory-nu-latn");
});
