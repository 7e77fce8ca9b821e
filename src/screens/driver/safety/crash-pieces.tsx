import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { Pressable, StyleSheet, View } from "react-native";
import Svg, { Circle } from "react-native-svg";
import { secondsLeft } from "../../../i18n/saudi-time";
import { AdaptedText } from "../../../ui/kit";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";

const SIZE = 112;
const CENTRE = 52;
const CIRCUMFERENCE = 2 * Math.PI * 45;

/**
 * A ring that shows how much time is left to answer. Hidden from screen readers, since the text beside it says the
 * same.
 */
export function CrashCountdown({ deadline, now }: { deadline: number; now: number }) {
  const palette = useTheme();
  const left = Math.max(0, Math.min(DRIVING_SAFETY.answerMs, deadline - now));
  const circle = { cx: CENTRE, cy: CENTRE, r: 45, fill: "none" };
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.countdown}>
      <Svg width={SIZE} height={SIZE} viewBox="0 0 104 104" style={StyleSheet.absoluteFill}>
        <Circle {...circle} stroke={palette.border} strokeWidth={6} />
        {left > 0 && (
          <Circle
            {...circle}
            stroke={palette.danger}
            strokeWidth={8}
            strokeDasharray={[CIRCUMFERENCE, CIRCUMFERENCE]}
            strokeDashoffset={CIRCUMFERENCE * (1 - left / DRIVING_SAFETY.answerMs)}
            transform={`rotate(-90 ${CENTRE} ${CENTRE})`}
          />
        )}
      </Svg>
      <AdaptedText size="xl" weight="700">
        {secondsLeft(left, 0)}
      </AdaptedText>
    </View>
  );
}

interface CrashAnswerButtonProps {
  title: string;
  onPress(): void;
  disabled?: boolean;
  /** Whether this button calls for help. */
  help?: boolean;
}

/** A button for an answer, large enough for a shaking hand. */
export function CrashAnswerButton({
  title,
  onPress,
  disabled = false,
  help = false,
}: CrashAnswerButtonProps) {
  const palette = useTheme();
  const look = disabled
    ? { fill: palette.subtle, text: palette.textMuted }
    : help
      ? { fill: palette.danger, text: palette.onDanger }
      : { fill: palette.primary, text: palette.onPrimary };
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.answer, { backgroundColor: look.fill, opacity: pressed ? 0.85 : 1 }]}
    >
      <AdaptedText size="lg" weight="700" style={[styles.answerText, { color: look.text }]}>
        {title}
      </AdaptedText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  countdown: {
    minWidth: SIZE,
    minHeight: SIZE,
    alignSelf: "center",
    alignItems: "center",
    justifyContent: "center",
  },
  answer: {
    minHeight: 80,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 18,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  answerText: { textAlign: "center" },
});
