import { StyleSheet, TextInput, type TextInputProps, View } from "react-native";
import { useFont } from "../theme/fonts";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, radius, spacing } from "../theme/tokens";
import { useAdaptText } from "./adapt-text";
import { AdaptedText } from "./text";

type PassedOn =
  | "value"
  | "onChangeText"
  | "maxLength"
  | "editable"
  | "multiline"
  | "keyboardType"
  | "placeholder"
  | "returnKeyType"
  | "autoCapitalize"
  | "autoCorrect"
  | "autoComplete"
  | "textContentType";

interface FieldProps extends Pick<TextInputProps, PassedOn> {
  label: string;
  value: string;
  onChangeText(text: string): void;
  required?: boolean;
}

export function Field({ label, required = false, multiline = false, ...input }: FieldProps) {
  const palette = useTheme();
  const adapt = useAdaptText();
  const { isRTL, t } = useI18n();
  const fullLabel = required ? `${label} (${t("driver.required")})` : label;
  return (
    <View style={styles.field}>
      <AdaptedText size="sm" weight="600">
        {fullLabel}
      </AdaptedText>
      <TextInput
        {...input}
        multiline={multiline}
        aria-label={adapt(fullLabel)}
        placeholderTextColor={palette.textMuted}
        style={[
          styles.input,
          multiline && styles.multiline,
          useFont(),
          {
            color: palette.text,
            backgroundColor: palette.surface,
            borderColor: palette.textMuted,
            writingDirection: isRTL ? "rtl" : "ltr",
            textAlign: isRTL ? "right" : "left",
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  input: {
    minHeight: minTouchTarget,
    borderWidth: 1,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
    paddingVertical: 12,
    fontSize: fontSize.md,
  },
  multiline: { minHeight: 96, textAlignVertical: "top" },
});
