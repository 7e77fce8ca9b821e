import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { layout } from "./layout";
import { LinkButton } from "./link-button";
import { Spoken } from "./spoken";
import { AdaptedText } from "./text";
import { type Tone, toneColor } from "./tone";

interface NoticeProps {
  children: ReactNode;
  tone?: Tone;
  action?: { label: string; onPress(): void; accessibilityLabel?: string };
}

/**
 * One message in an outline, perhaps with a link to what helps. A danger is read out at once, other messages when the
 * screen reader has time. For messages with explanations, or several at once, there is `NoticeStack`.
 */
export function Notice({ children, tone = "plain", action }: NoticeProps) {
  const palette = useTheme();
  return (
    <View
      style={[
        layout.wrap,
        styles.box,
        { backgroundColor: palette.surface, borderColor: toneColor(palette, tone) },
      ]}
    >
      <Spoken urgent={tone === "danger"} style={[layout.rest, styles.message]}>
        <AdaptedText tone={tone} size="sm" weight="600">
          {children}
        </AdaptedText>
      </Spoken>
      {action && (
        <LinkButton
          title={action.label}
          onPress={action.onPress}
          accessibilityLabel={action.accessibilityLabel}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    minHeight: minTouchTarget,
    alignContent: "center",
    justifyContent: "flex-end",
    rowGap: 0,
    borderWidth: 1,
    borderRadius: radius.md,
    paddingStart: 12,
    paddingEnd: spacing.xs,
  },
  message: { flexBasis: 180, paddingVertical: 12, paddingEnd: spacing.sm },
});
