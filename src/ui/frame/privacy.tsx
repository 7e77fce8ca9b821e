/*
 * Shows a sentence on whom to ask about privacy, the mail address as a link, and a hint to copy
 * the address if the link can't be opened. The texts come from the policy labels, so their
 * language and direction may differ from those of the app around them.
 */
import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { useState } from "react";
import { Linking, Pressable, StyleSheet, type TextProps, View } from "react-native";
import { sharedLocale } from "../../i18n/locales";
import { InfoButton, Spoken, TextAsWritten } from "../kit";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, spacing } from "../theme/tokens";
import { DPO_EMAIL, policyLabels } from "./policy-labels";

/** Says how to reach the data protection officer: in full on a page with a language of its own, else in one line. */
export function PrivacyContact({ language }: { language?: Locale }) {
  const palette = useTheme();
  const { locale, t } = useI18n();
  const [failed, setFailed] = useState(false);
  // A given language wins; otherwise the app's locale is reduced to one that the labels have.
  const spoken = language ?? sharedLocale(locale);
  const labels = policyLabels[spoken];
  // Shared by the texts in this language. The short line sets `style` after spreading this, which
  // would replace it, so it lists this style again beside its own.
  const inLanguage: TextProps = {
    accessibilityLanguage: spoken,
    style: [styles.text, { writingDirection: spoken === "ar" ? "rtl" : "ltr" }],
  };

  const write = () => {
    // Takes away the hint of an earlier try, so that it shows only if the latest one failed.
    setFailed(false);
    Linking.openURL(`mailto:${DPO_EMAIL}`).catch(() => setFailed(true));
  };
  return (
    <View>
      {language ? (
        <TextAsWritten {...inLanguage}>{labels.contact}</TextAsWritten>
      ) : (
        <View style={styles.row}>
          <TextAsWritten {...inLanguage} style={[inLanguage.style, styles.shrink]}>
            {labels.contactShort}
          </TextAsWritten>
          <InfoButton title={t("signIn.sheet.privacyContact.title")} body={labels.contact} />
        </View>
      )}
      <Pressable role="link" onPress={write} style={styles.link}>
        <TextAsWritten
          selectable
          accessibilityLanguage={spoken}
          style={[styles.address, { color: palette.primary }]}
        >
          {DPO_EMAIL}
        </TextAsWritten>
      </Pressable>
      <Spoken>{failed && <TextAsWritten {...inLanguage}>{labels.copyEmail}</TextAsWritten>}</Spoken>
    </View>
  );
}

/**
 * The address runs from left to right even among Arabic text.
 */
const styles = StyleSheet.create({
  text: { fontSize: fontSize.sm },
  row: { flexDirection: "row", alignItems: "center", gap: spacing.xs },
  shrink: { flexShrink: 1 },
  link: { minHeight: minTouchTarget, justifyContent: "center", alignSelf: "flex-start" },
  address: { textDecorationLine: "underline", writingDirection: "ltr" },
});
