import { displayDistrict, displayName, secondaryName } from "./names.ts";

test.each([
  [{ nameAr: "سالم", nameEn: "Salem" }, "سالم", "Salem"],
  [{ nameAr: "  ", name: " سالم ", nameEn: "Salem" }, "سالم", "Salem"],
  [{ nameAr: "سالم", nameEn: null }, "سالم", null],
  [{ nameEn: "Salem" }, "Salem", null],
  [{ name: "SKF", nameEn: "SKF" }, "SKF", null],
  [{}, "", null],
])("%j shows as %p beside %p on an Arabic screen", (record, main, other) => {
  expect(displayName(record, "ar")).toBe(main);
  expect(secondaryName(record, "ar")).toBe(other);
  expect(displayName(record, "en")).toBe(other ?? main);
  expect(secondaryName(record, "en")).toBe(other && main);
});

test("a district shows like a name", () => {
  const district = { district: "العليا", districtEn: "Al Olaya" };
  expect(["ar", "en"].map((locale) => displayDistrict(district, locale))).toEqual(["العليا", "Al Olaya"]);
});
