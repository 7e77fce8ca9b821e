import { type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { TextInAppFont } from "../theme/fonts";
import { useT } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { inlineSlop, inlineTarget } from "../theme/tokens";
import { useExplanation } from "./explanation";

interface InfoButtonProps {
  title: string;
  body: string;
  /** Content of the sheet above its Close button. */
  footer?: ReactNode;
}

/** The round "i" that opens an explanation. */
export function InfoButton({ title, body, footer }: InfoButtonProps) {
  const palette = useTheme();
  const t = useT();
  const { sheet, show } = useExplanation(title, body, { actions: footer });
  return (
    <>
      <Pressable
        role="button"
        aria-label={t("common.more", { title })}
        hitSlop={inlineSlop}
        onPress={show}
        style={({ pressed }) => [styles.info, pressed && styles.pressed]}
      >
        <View aria-hidden style={[styles.ring, { borderColor: palette.primary }]}>
          <TextInAppFont allowFontScaling={false} style={[styles.letter, { color: palette.primary }]}>
            i
          </TextInAppFont>
        </View>
      </Pressable>
      {sheet}
    </>
  );
}

const styles = StyleSheet.create({
  info: { minWidth: inlineTarget, minHeight: inlineTarget, alignItems: "center", justifyContent: "center" },
  ring: {
    width: 22,
    height: 22,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1.5,
    borderRadius: 11,
  },
  letter: { fontSize: 15, lineHeight: 19, fontWeight: "700" },
  pressed: { opacity: 0.6 },
});
