/*
 * Draws the disclosure for each kind of sharing and checks in which languages its text appears.
 */
import { screen } from "@testing-library/react-native";
import { type AppLocale } from "../../../i18n/locales";
import { translate } from "../../../i18n/translate";
import { renderForDriver } from "../../../ui/testing/render";
import { type DisclosureKind, DriverDisclosure } from "./disclosures";

// An English or Arabic driver gets two languages, as his own is already among the fixed ones.
test.each<{ locale: AppLocale; kind: DisclosureKind; languages: AppLocale[] }>([
  { locale: "ar", kind: "trip", languages: ["ar", "en"] },
  { locale: "en", kind: "wall", languages: ["ar", "en"] },
  { locale: "ur", kind: "duty", languages: ["ar", "en", "ur"] },
  { locale: "bn", kind: "safety", languages: ["ar", "en", "bn"] },
])("a $locale driver reads what $kind sharing means in $languages", async ({ locale, kind, languages }) => {
  const telling = {
    duty: "driver.duty.notice.receipt.body",
    trip: "driver.tracking.disclosure",
    wall: "driver.tracking.wallDisclosure",
    safety: "driver.safety.disclosure",
  } as const;
  await renderForDriver(<DriverDisclosure kind={kind} />, { locale });
  // The match is partial because the paragraphs of `wall` are joined into one text. The result
  // follows the order of this list, so it says nothing about the order on the screen.
  const shown = ["ar", "en", "ur", "bn"].filter((language) =>
    screen.queryByText(translate(language as AppLocale, telling[kind]), { exact: false }),
  );
  expect(shown).toEqual(languages);
});
