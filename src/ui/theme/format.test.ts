import { itemName, pulseDates, withCalendar } from "./format";

const lateEvening = new Date("2026-03-09T22:30:00Z");

test("a late evening in London is the next day in Riyadh, in both calendars", () => {
  expect(pulseDates(lateEvening, "en")).toEqual({
    gregorian: "Tuesday, 10 March 2026",
    hijri: "21 Ramadan 1447 AH",
  });
  expect(pulseDates(lateEvening, "ar").gregorian).toContain("مارس 2026");
  expect(pulseDates(lateEvening, "bn").hijri).toBe("21 রমজান, 1447 হিজরি");
});

test("a phone without the Umm al-Qura calendar says so, in the languages that have a word for it", () => {
  jest
    .spyOn(Intl.DateTimeFormat.prototype, "resolvedOptions")
    .mockReturnValue({ calendar: "islamic" } as Intl.ResolvedDateTimeFormatOptions);
  const hijri = (["ar", "en", "ur", "bn"] as const).map((locale) => pulseDates(lateEvening, locale).hijri);
  jest.restoreAllMocks();
  expect(hijri).toEqual(["غير متاح", "Unavailable", "", ""]);
});

test("a calendar joins what the tag already asks for", () => {
  expect(withCalendar("en-GB", "gregory")).toBe("en-GB-u-ca-gregory");
  expect(withCalendar("ar-SA-u-nu-latn", "gregory")).toBe("ar-SA-u-ca-gregory-nu-latn");
});

test("names come in the language that the reader shares with the records", () => {
  const truck = { nameAr: "شاحنة", nameEn: "Truck" };
  expect([itemName(truck, "bn"), itemName(truck, "ur")]).toEqual(["Truck", "شاحنة"]);
});
