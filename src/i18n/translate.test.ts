import { ar } from "./ar";
import { type TranslationKey } from "./en";
import { nextWorkspaceLocale, parseLocale, preferredLocale, workspaceLocale } from "./locales";
import { formatDateTime, translate } from "./translate";

const isolated = (text: string) => `\u2068${text}\u2069`;

describe("translate", () => {
  it("falls back to Arabic, then to the key", () => {
    expect(translate("ur", "owner.unavailable")).toBe(ar["owner.unavailable"]);
    expect(translate("en", "no.such.key" as TranslationKey)).toBe("no.such.key");
    expect(translate("en", "constructor" as TranslationKey)).toBe("constructor");
  });

  it.each([
    ["a name", "Ali", `Customer ${isolated("Ali")}`],
    ["a plain numeral as text", "512", "Customer 512"],
    ["a decimal as text", "-1,5", "Customer -1,5"],
    ["a clock time", "12:30", `Customer ${isolated("12:30")}`],
    ["a number", 12.5, "Customer 12.5"],
    ["null", null, "Customer null"],
    ["an empty text", "", "Customer "],
    ["nothing", undefined, "Customer {code}"],
    ["text that looks like a placeholder or a pattern", "{code}$&", `Customer ${isolated("{code}$&")}`],
  ])("fills in %s", (_what, code, text) => {
    expect(translate("en", "driver.customerCode", { code })).toBe(text);
  });

  it("sets text apart in driver texts only, and numerals too outside English", () => {
    expect(translate("en", "work.next", { step: "Ali" })).toBe("Next: Ali");
    expect(translate("ar", "driver.customerCode", { code: "512" })).toContain(isolated("512"));
    expect(translate("ar", "driver.customerCode", { code: 512 })).not.toContain("\u2068");
  });
});

describe("the locale", () => {
  it.each([
    ["bn", "en-US", "bn"],
    [undefined, "EN_us", "en"],
    ["EN", "bn_BD", "bn"],
    [null, "fr-FR", "ar"],
    [undefined, undefined, "ar"],
  ])("chosen as %s on a phone set to %s is %s", (stored, tag, locale) => {
    expect(parseLocale(stored, tag)).toBe(locale);
  });

  it("is Arabic when the phone's language cannot be read", () => {
    const broken = jest.spyOn(Intl, "DateTimeFormat").mockImplementation(() => {
      throw new RangeError("no locale data");
    });
    expect(preferredLocale()).toBe("ar");
    expect(preferredLocale("ur")).toBe("ur");
    broken.mockRestore();
  });

  it.each([
    ["ar", "ar", "en", "en"],
    ["en", "en", "ar", "ur"],
    ["ur", "ar", "en", "bn"],
    ["bn", "en", "ar", "ar"],
  ] as const)(
    "%s shows as %s and leads to %s, or to %s where all four may be used",
    (chosen, shown, next, nextOfFour) => {
      expect(workspaceLocale(chosen, false)).toBe(shown);
      expect(workspaceLocale(chosen, true)).toBe(chosen);
      expect(nextWorkspaceLocale(chosen, false)).toBe(next);
      expect(nextWorkspaceLocale(chosen, true)).toBe(nextOfFour);
    },
  );
});

describe("formatDateTime", () => {
  it("gives back what is no time", () => {
    expect(formatDateTime("en", "soon")).toBe("soon");
  });

  it("writes the ISO time when the phone cannot format it", () => {
    const broken = jest.spyOn(Intl, "DateTimeFormat").mockImplementation(() => {
      throw new RangeError("no such style");
    });
    expect(formatDateTime("en", "2026-12-05T10:00:00+03:00")).toBe("2026-12-05T07:00:00.000Z");
    broken.mockRestore();
    expect(formatDateTime("en", "2026-12-05T12:00:00Z")).toMatch(/^[56] Dec 2026, \d\d:\d\d$/);
  });
});
