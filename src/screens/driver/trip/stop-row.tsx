import { type TripStop } from "@tarvo/domain/delivery/trips";
import { memo } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { customerLabel } from "../../../i18n/display";
import { AdaptedText, layout, RecordText, ToneChip, useTwoLines } from "../../../ui/kit";
import { useI18n } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { minTouchTarget, radius, spacing } from "../../../ui/theme/tokens";
import { siteName, stopTone } from "../stop/stop-view";

interface StopRowProps {
  stop: TripStop;
  /** Null for a skipped stop. */
  position: number | null;
  total: number;
  isNext: boolean;
  expanded: boolean;
  onPress(stopId: string): void;
}

/**
 * One stop in the list of all stops; a tap opens its card. A list may have sixty rows, so only a row that changes is
 * drawn again.
 */
export const StopRow = memo(function StopRow(props: StopRowProps) {
  const { stop, position, total, isNext, expanded, onPress } = props;
  const palette = useTheme();
  const { t, locale } = useI18n();
  const place = isNext ? t("driver.trip.next") : siteName(stop, t, locale);
  return (
    <Pressable
      role="button"
      aria-expanded={expanded}
      onPress={() => onPress(stop.id)}
      style={({ pressed }) => [
        layout.row,
        styles.row,
        { backgroundColor: pressed ? palette.subtle : palette.surface },
        isNext ? { borderWidth: 2, borderColor: palette.primary } : { borderColor: palette.textMuted },
      ]}
    >
      <View style={layout.grow}>
        {position !== null && (
          <AdaptedText size="sm" tone="muted">
            {t("driver.stop.position", { n: position, total })}
          </AdaptedText>
        )}
        <RecordText weight="600" numberOfLines={useTwoLines()}>
          {customerLabel(stop, t, locale)}
        </RecordText>
        {place !== "" && (
          <RecordText size="sm" tone="muted">
            {place}
          </RecordText>
        )}
      </View>
      <ToneChip tone={stopTone(stop.status)}>{t(`driver.stopStatus.${stop.status}`)}</ToneChip>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: minTouchTarget,
    borderWidth: 1,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
});
