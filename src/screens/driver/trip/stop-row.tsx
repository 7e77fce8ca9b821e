import { type TripStop } from "@tarvo/domain/delivery/trips";
import { memo } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { customerLabel, displayName, driverRecordName } from "../../../i18n/display";
import { Chip, layout, T, TOUCH } from "../../../ui/kit";
import { useTwoLines } from "../../../ui/kit/sheets";
import { useI18n } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";
import { stopTone } from "../stop/stop-view";

interface StopRowProps {
  stop: TripStop;
  /** Null for a skipped stop. */
  position: number | null;
  total: number;
  isNext: boolean;
  expanded: boolean;
  onPress(stopId: string): void;
}

/** One line of the round; a tap opens the stop. Of sixty lines most stay as they are when something changes. */
export const StopRow = memo(function StopRow(props: StopRowProps) {
  const { stop, position, total, isNext, expanded, onPress } = props;
  const palette = useTheme();
  const { t, locale } = useI18n();
  const siteName = () =>
    stop.site &&
    displayName(driverRecordName({ name: stop.site.label, nameEn: stop.site.nameEn }, locale), (code) =>
      t("driver.siteCode", { code }),
    );
  const place = isNext ? t("driver.trip.next") : siteName();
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
          <T size="sm" tone="muted">
            {t("driver.stop.position", { n: position, total })}
          </T>
        )}
        <T weight="600" numberOfLines={useTwoLines()}>
          {customerLabel(stop, t, locale)}
        </T>
        {place && (
          <T size="sm" tone="muted">
            {place}
          </T>
        )}
      </View>
      <Chip tone={stopTone(stop.status)}>{t(`driver.stopStatus.${stop.status}`)}</Chip>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: TOUCH,
    borderWidth: 1,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
});
