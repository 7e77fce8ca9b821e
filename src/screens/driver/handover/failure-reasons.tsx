/*
 * Draws the reasons for a failed stop as a wrapping group of radio buttons. The choice isn't kept
 * here: a press only calls onSelect, and the mark moves when the parent renders again with a new
 * selected value. The vocabulary's list sets the order, and each reason's own name leads to its
 * label.
 */
import { STOP_FAILURE_REASONS, type StopFailureReason } from "@tarvo/domain/delivery/vocabulary";
import { Pressable, StyleSheet, useWindowDimensions, View } from "react-native";
import { AdaptedText, Card, InfoButton, layout } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";

/** The width that a reason takes at least with letters of normal size; larger letters widen it. */
const MIN_WIDTH = 132;

/**
 * An empty selected value matches no reason, so nothing is checked. The disabled flag covers the
 * whole group.
 */
interface FailureReasonsProps {
  selected: StopFailureReason | "";
  disabled?: boolean;
  onSelect(reason: StopFailureReason): void;
}

/** Asks what kept the goods from being delivered. */
export function FailureReasons({ selected, disabled = false, onSelect }: FailureReasonsProps) {
  const t = useT();
  // Serves as both the visible heading and the group's spoken label, so the two can't drift apart.
  const title = t("driver.failure.pickReason");
  return (
    <Card>
      <View style={layout.row}>
        <AdaptedText heading weight="700" style={layout.grow}>
          {title}
        </AdaptedText>
        <InfoButton title={t("driver.sheet.photoRules.title")} body={t("driver.sheet.photoRules.body")} />
      </View>
      <View role="radiogroup" aria-label={title} style={styles.options}>
        {STOP_FAILURE_REASONS.map((reason) => (
          <Reason
            key={reason}
            label={t(`driver.failure.${reason}`)}
            checked={reason === selected}
            disabled={disabled}
            onPress={() => onSelect(reason)}
          />
        ))}
      </View>
    </Card>
  );
}

interface ReasonProps {
  label: string;
  checked: boolean;
  disabled: boolean;
  onPress(): void;
}

function Reason({ label, checked, disabled, onPress }: ReasonProps) {
  const palette = useTheme();
  // Scaling the basis makes large letters wrap sooner. In a row 360 wide, two options of 132 fit
  // at scale 1 and grow to fill it; at 1.5 each asks for 198, so they stand one below the other.
  const { fontScale } = useWindowDimensions();
  const ring = { borderColor: checked ? palette.onPrimary : palette.textMuted };
  return (
    <Pressable
      role="radio"
      aria-label={label}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        layout.row,
        styles.option,
        { flexBasis: MIN_WIDTH * fontScale, backgroundColor: checked ? palette.primary : palette.subtle },
        (pressed || disabled) && styles.faded,
      ]}
    >
      <View style={[styles.ring, ring]}>
        {checked && <View style={[styles.dot, { backgroundColor: palette.onPrimary }]} />}
      </View>
      <AdaptedText
        weight={checked ? "700" : "400"}
        style={[layout.grow, { color: checked ? palette.onPrimary : palette.text }]}
      >
        {label}
      </AdaptedText>
    </Pressable>
  );
}

/**
 * The radii are half the sizes, 11 of 22 and 5 of 10, which makes ring and dot circles; change
 * them together.
 */
const styles = StyleSheet.create({
  options: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  option: {
    minHeight: 64,
    flexGrow: 1,
    borderRadius: radius.md,
    paddingHorizontal: 12,
    paddingVertical: spacing.sm,
  },
  faded: { opacity: 0.7 },
  ring: {
    width: 22,
    height: 22,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: 11,
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
