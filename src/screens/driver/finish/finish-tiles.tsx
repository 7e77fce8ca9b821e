/*
 * Lays out a trip's figures as pairs of tiles, with a note on older measurements above and the
 * speeding time below. The stop counts come from the caller and are shown in any case, whereas the
 * driving figures depend on `showSafety` and on whether facts were measured. Each tile sizes
 * itself by the phone's letter size, so that a pair breaks into two rows instead of squeezing its
 * text.
 */
import { type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { AdaptedText, InfoButton, layout, type Tone } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";
import { type TripSafety } from "../use-driving-safety";

interface FinishTilesProps {
  safety: TripSafety;
  /** Whether this phone measures how the driver drives. */
  showSafety: boolean;
  delivered: number;
  failed: number;
}

/** The figures of a trip: distance, driving events, delivered and failed stops. */
export function FinishTiles({ safety, showSafety, delivered, failed }: FinishTilesProps) {
  const t = useT();
  // Dropping the whole object here hides the older-summary note and the speeding time as well,
  // without each having to check `showSafety`.
  const shown = showSafety ? safety : null;
  const facts = shown?.facts;
  // Stands in for distance and events when there are no facts, so that a missing measurement isn't
  // mistaken for zero. With facts, 12,340 metres read as 12.3 and 90,000 ms of speeding as 1.5
  // minutes.
  const unknown = t("driver.safety.sensorUnknown");
  return (
    <View style={layout.stack}>
      {shown?.older && (
        <View style={layout.row}>
          <AdaptedText style={layout.grow}>{t("driver.safety.olderSummary")}</AdaptedText>
          <InfoButton
            title={t("driver.sheet.measurements.title")}
            body={t("driver.sheet.measurements.body")}
          />
        </View>
      )}
      {shown?.older && facts && <AdaptedText weight="600">{t("driver.finish.verifiedOnly")}</AdaptedText>}
      {showSafety && (
        <View style={styles.pair}>
          <Tile label={t("driver.finish.distance")}>
            {facts ? t("driver.finish.km", { km: (facts.meters / 1000).toFixed(1) }) : unknown}
          </Tile>
          <Tile label={t("driver.finish.events")}>{facts ? facts.events : unknown}</Tile>
        </View>
      )}
      <View style={styles.pair}>
        <Tile label={t("driver.finish.delivered")} tone="success">
          {delivered}
        </Tile>
        <Tile label={t("driver.finish.failed")} tone={failed > 0 ? "danger" : "plain"}>
          {failed}
        </Tile>
      </View>
      {facts && (
        <AdaptedText size="sm" tone="muted">
          {t("driver.finish.speedingTime", { minutes: (facts.speeding_ms / 60_000).toFixed(1) })}
        </AdaptedText>
      )}
    </View>
  );
}

function Tile({ label, tone, children }: { label: string; tone?: Tone; children: ReactNode }) {
  const palette = useTheme();
  const { fontScale } = useWindowDimensions();
  // At a letter scale of 1.5 the basis is 78 × 1.5 = 117, so two tiles plus the gap need more than
  // 234 points, or else the second wraps to the next row.
  const look = { flexBasis: MIN_WIDTH * fontScale, backgroundColor: palette.subtle };
  // `accessible` joins label and figure into one element, so a screen reader speaks them together.
  return (
    <View accessible style={[styles.tile, look]}>
      <AdaptedText size="sm" weight="600">
        {label}
      </AdaptedText>
      <AdaptedText size="lg" weight="700" tone={tone}>
        {children}
      </AdaptedText>
    </View>
  );
}

/** The width that a tile takes at least with letters of normal size; larger letters widen it. */
const MIN_WIDTH = 78;

const styles = StyleSheet.create({
  pair: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  tile: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    justifyContent: "space-between",
    gap: spacing.xs,
    borderRadius: radius.md,
    padding: 12,
  },
});
