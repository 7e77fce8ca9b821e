/*
 * Puts together the profile panel: the choice of language, links to other pages, and the top bar
 * with an optional action. What leads away from the panel closes it first, while choosing a
 * language leaves it open. The language options hold no state of their own but read the locale
 * from the shared context, so a choice shows in all of them at once.
 */
import { router } from "expo-router";
import { Pressable, StyleSheet, View } from "react-native";
import { ignore } from "../../async/ignore";
import { APP_LOCALES, type AppLocale } from "../../i18n/locales";
import { AdaptedText, layout, LinkButton } from "../kit";
import { useGalleryAccess } from "../session/gallery-access";
import { useI18n } from "../theme/i18n";
import { languageNames } from "../theme/language-names";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { DriverPanel } from "./driver-panel";
import { MobileBar } from "./mobile-bar";
import { DriverProfileLinks } from "./profile-links";

/**
 * `headerAction` becomes the bar's text button; without it the bar has none.
 */
interface ProfilePanelProps {
  close(): void;
  headerAction?: { label: string; onPress(): void };
}

/**
 * The gallery link appears only while access is exactly "allowed"; any other value hides it. The
 * bar leaves out its language button, as the languages are listed above.
 */
export function ProfilePanel({ close, headerAction }: ProfilePanelProps) {
  const { t } = useI18n();
  const galleryAccess = useGalleryAccess();
  // Returns a handler and runs nothing itself, so it can be called while rendering. On a press the
  // panel closes, then the action runs.
  const closeFirst = (action: () => void) => () => {
    close();
    action();
  };
  return (
    <DriverPanel title={t("driver.profile")} close={close}>
      <Languages />
      <DriverProfileLinks close={close} />
      {galleryAccess === "allowed" && (
        <LinkButton
          title={t("driver.gallery.title")}
          onPress={closeFirst(() => router.push("/driver/gallery"))}
        />
      )}
      <MobileBar
        hideLanguage
        action={headerAction && { label: headerAction.label, onPress: closeFirst(headerAction.onPress) }}
      />
    </DriverPanel>
  );
}

/**
 * One option for each locale of the app, grouped so that a screen reader takes them as a single
 * choice.
 */
function Languages() {
  return (
    <View role="radiogroup" style={layout.wrap}>
      {APP_LOCALES.map((language) => (
        <LanguageOption key={language} language={language} />
      ))}
    </View>
  );
}

/**
 * Whether it is checked follows from the current locale, so two options can't be checked together.
 * The name is marked with its own language for the screen reader.
 */
function LanguageOption({ language }: { language: AppLocale }) {
  const palette = useTheme();
  const { locale, setLocale } = useI18n();
  const checked = locale === language;
  // If the language can't be stored, it still applies until the app ends.
  const choose = () => void setLocale(language).catch(ignore);
  return (
    <Pressable
      role="radio"
      aria-checked={checked}
      accessibilityLanguage={language}
      onPress={choose}
      style={({ pressed }) => [
        styles.language,
        { borderColor: checked ? palette.primary : palette.border },
        pressed && { backgroundColor: palette.subtle },
      ]}
    >
      <AdaptedText
        accessibilityLanguage={language}
        tone={checked ? "primary" : "plain"}
        weight={checked ? "700" : "400"}
      >
        {languageNames[language]}
      </AdaptedText>
    </Pressable>
  );
}

/**
 * The border is there in both states and changes only its colour, so choosing doesn't alter its
 * width.
 */
const styles = StyleSheet.create({
  language: {
    minWidth: minTouchTarget,
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
  },
});
