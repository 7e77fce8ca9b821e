import { haversineKm, hasPin } from "@tarvo/domain/delivery/geometry";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { StyleSheet, View } from "react-native";
import { isOpenTrip, nextStop, stopOrdinals, tripProgress } from "../../driver/trips";
import { customerLabel } from "../../i18n/display";
import { AdaptedText, Card, layout, RecordText } from "../../ui/kit";
import { Glyph } from "../../ui/theme/glyph";
import { useI18n, useT } from "../../ui/theme/i18n";
import { marks } from "../../ui/theme/marks";
import { useTheme } from "../../ui/theme/theme";
import { type Palette } from "../../ui/theme/tokens";

/** As many pieces of the bar in one row as can be told apart on a small phone. */
const SEGMENTS_PER_ROW = 17;

/** How far the trip has come: a sentence, and a bar with a piece for each stop except the skipped ones. */
export function SegmentedTripProgress({ trip }: { trip: TripDetail }) {
  const palette = useTheme();
  const t = useT();
  const ordinals = stopOrdinals(trip);
  const next = isOpenTrip(trip) ? nextStop(trip) : null;
  const { done, total } = tripProgress(trip);
  const skipped = trip.stops.length - total;

  const text = [
    total > 0 ? t("driver.trip.progress", { done, total }) : t("driver.trip.noEligibleStops"),
    skipped > 0 && t("driver.trip.skippedCount", { count: skipped }),
  ];
  const spoken = next && [
    t("driver.trip.next"),
    t("driver.stop.position", { n: ordinals.get(next.id) ?? null, total }),
  ];
  const served = trip.stops.filter(({ id }) => ordinals.has(id));
  served.sort((one, other) => one.sequence - other.sequence);
  const width = segmentWidth(served.length);
  return (
    <View accessible aria-label={joined([...text, ...(spoken ?? [])])} style={layout.stack}>
      <AdaptedText size="sm" weight="600">
        {joined(text)}
      </AdaptedText>
      {total > 0 && (
        <View style={styles.bar}>
          {served.map(({ id, status }) => (
            <View key={id} style={[styles.cell, { width }]}>
              {id === next?.id ? (
                <View
                  style={[
                    styles.segment,
                    styles.next,
                    { borderColor: palette.text, backgroundColor: palette.surface },
                  ]}
                >
                  <View style={[styles.inner, { backgroundColor: palette.primary }]} />
                </View>
              ) : (
                <View
                  style={[
                    styles.segment,
                    styles.outcome,
                    { borderColor: palette.textMuted, backgroundColor: segmentColor(palette, status) },
                  ]}
                >
                  {/* In the sun red and green look equally dark, so a failed stop also has a cross. */}
                  {status === "failed" && (
                    <Glyph size={12} color={palette.onDanger} strokeWidth={4}>
                      {marks.cross}
                    </Glyph>
                  )}
                </View>
              )}
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

interface NextStopPreviewProps {
  current: TripStop;
  following: TripStop;
  /** The following stop's number among the `total`. */
  position: number;
  total: number;
}

/** Shows which stop follows the one that the driver is working on. */
export function NextStopPreview({ current, following, position, total }: NextStopPreviewProps) {
  const { t, locale } = useI18n();
  const km = kmBetween(current, following);
  return (
    <Card>
      <View
        accessible
        aria-label={joined([t("driver.trip.next"), t("driver.stop.position", { n: position, total })])}
      >
        <AdaptedText size="sm" tone="muted">
          {t("driver.trip.nextStopN", { n: position })}
        </AdaptedText>
      </View>
      <RecordText weight="700">{customerLabel(following, t, locale)}</RecordText>
      {km !== null && (
        <AdaptedText size="sm">{t("driver.trip.betweenStopsKm", { km: km.toFixed(1) })}</AdaptedText>
      )}
    </Card>
  );
}

/**
 * The width of each piece as a part of the bar, the same in all rows. Rounded down, so that a row's last piece still
 * fits.
 */
function segmentWidth(count: number): `${number}%` {
  const rows = Math.ceil(count / SEGMENTS_PER_ROW);
  return `${Math.floor(10_000 / Math.ceil(count / rows)) / 100}%`;
}

function segmentColor(palette: Palette, status: StopStatus): string {
  if (status === "delivered") return palette.success;
  return status === "failed" ? palette.danger : palette.surface;
}

function kmBetween({ site: from }: TripStop, { site: to }: TripStop): number | null {
  return from && to && hasPin(from) && hasPin(to) ? haversineKm(from, to) : null;
}

function joined(parts: readonly (string | false)[]): string {
  return parts.filter(Boolean).join(" · ");
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", flexWrap: "wrap", rowGap: 3, marginHorizontal: -1.5 },
  cell: { paddingHorizontal: 1.5 },
  segment: { height: 16, borderWidth: 1, borderRadius: 4 },
  outcome: { alignItems: "center", justifyContent: "center" },
  next: { borderWidth: 3, padding: 2 },
  inner: { flex: 1 },
});
