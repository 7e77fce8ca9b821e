/*
 * Builds the texts that tell a driver what sharing his position means, in two forms. For his
 * agreement, one kind is shown once per language, each part translated and directed for its own
 * language. For looking things up, all sections are joined in the language of the app. Both forms
 * draw on the same section list for duty, so a topic added there appears in both.
 */
import { StyleSheet, View } from "react-native";
import { type TranslationKey } from "../../../i18n/en";
import { type AppLocale, isRtl } from "../../../i18n/locales";
import { translate } from "../../../i18n/translate";
import { SheetStart, TextAsWritten, TitledSections } from "../../../ui/kit";
import { DirectedView } from "../../../ui/theme/directed-view";
import { useI18n } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";

export type DisclosureKind = "duty" | "trip" | "wall" | "safety";

/**
 * The order here is the order on the screen. `as const` keeps the literal names, so that the keys
 * built from them are checked against the known translations.
 */
const TOPICS = [
  "sent",
  "often",
  "viewers",
  "checks",
  "kept",
  "ends",
  "noLocation",
  "choice",
  "receipt",
] as const;

/**
 * Nine topics and the diagnostics make ten sections; the last is written out because its keys
 * don't follow the pattern.
 */
const DUTY_SECTIONS: readonly { title: TranslationKey; body: TranslationKey }[] = [
  ...TOPICS.map(
    (topic) =>
      ({ title: `driver.duty.notice.${topic}.title`, body: `driver.duty.notice.${topic}.body` }) as const,
  ),
  { title: "driver.duty.notice.diagnosticsTitle", body: "driver.diagnostics.notice" },
];

const TRIP_SECTIONS = [
  { title: "driver.tracking.title", body: "driver.tracking.disclosure" },
  { title: "driver.sheet.officeTv.title", body: "driver.tracking.wallDisclosure" },
] as const;

const SAFETY_SECTION = { title: "driver.safety.summary", body: "driver.safety.disclosure" } as const;

/**
 * `wall` includes the paragraph of `trip`, so whoever agrees to the office TV reads both. `duty`
 * is excluded because it is drawn as titled sections.
 */
const PARAGRAPHS: Record<Exclude<DisclosureKind, "duty">, readonly TranslationKey[]> = {
  trip: ["driver.tracking.disclosure"],
  wall: ["driver.tracking.disclosure", "driver.tracking.wallDisclosure"],
  safety: ["driver.safety.disclosure"],
};

/** What a driver agrees to, in Arabic, in English and in his own language, at which the sheet opens. */
export function DriverDisclosure({ kind }: { kind: DisclosureKind }) {
  const palette = useTheme();
  const { locale } = useI18n();
  // The set drops a repeated language and keeps the order of insertion: "ur" gives ar, en, ur,
  // while "ar" gives ar, en.
  const languages = new Set<AppLocale>(["ar", "en", locale]);
  return [...languages].map((language, index) => {
    // The driver's locale is in the set, so exactly one part becomes the SheetStart.
    const Part = language === locale ? SheetStart : View;
    return (
      <Part key={language} style={index > 0 && [styles.next, { borderTopColor: palette.border }]}>
        <DirectedView rtl={isRtl(language)}>
          <Disclosure kind={kind} language={language} />
        </DirectedView>
      </Part>
    );
  });
}

function Disclosure({ kind, language }: { kind: DisclosureKind; language: AppLocale }) {
  // Translates into the language of this part, which may differ from the language of the app.
  const text = (key: TranslationKey) => translate(language, key);
  if (kind === "duty") {
    return (
      <TitledSections
        language={language}
        expanded
        summary={text("driver.duty.notice.summary")}
        sections={DUTY_SECTIONS.map(({ title, body }) => ({ title: text(title), body: text(body) }))}
      />
    );
  }
  return (
    <TextAsWritten
      accessibilityLanguage={language}
      style={[styles.text, { writingDirection: isRtl(language) ? "rtl" : "ltr" }]}
    >
      {PARAGRAPHS[kind].map(text).join("\n\n")}
    </TextAsWritten>
  );
}

/** Everything that the app tells about tracking, to look up at any time. */
export function TrackingNoticeSections({ isTest }: { isTest: boolean }) {
  const { t } = useI18n();
  // Twelve sections, or thirteen for a test driver.
  const sections = [...DUTY_SECTIONS, ...TRIP_SECTIONS, ...(isTest ? [SAFETY_SECTION] : [])];
  return (
    <TitledSections
      summary={t("driver.duty.notice.summary")}
      sections={sections.map(({ title, body }) => ({ title: t(title), body: t(body) }))}
    />
  );
}

const styles = StyleSheet.create({
  next: { borderTopWidth: 2, paddingTop: spacing.md },
  text: { width: "100%" },
});
