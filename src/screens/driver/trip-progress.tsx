import { haversineKm, hasPin } from "@tarvo/domain/delivery/geometry";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { phone } from "../../device/phone";
import { isOpenTrip, nextStop, stopOrdinals, tripProgress } from "../../driver/trips";
import { customerLabel } from "../../i18n/display";
import { type TranslationKey } from "../../i18n/en";
import { Card, layout, T } from "../../ui/kit";
import { StatusChip } from "../../ui/kit/sheets";
import { useI18n, useT } from "../../ui/theme/i18n";
import { useTheme } from "../../ui/theme/theme";
import { type Palette, radius } from "../../ui/theme/tokens";
import { MarkedChip } from "./marked-chip";

/** How far the trip is: a sentence, and a piece of a bar for each stop that counts. */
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
  return (
    <View accessible aria-label={joined([...text, ...(spoken ?? [])])} style={layout.stack}>
      <T size="sm" weight="600">
        {joined(text)}
      </T>
      {total > 0 && (
        <View style={styles.bar}>
          {served.map(({ id, status }) =>
            id === next?.id ? (
              <View
                key={id}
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
                key={id}
                style={[
                  styles.segment,
                  { borderColor: palette.textMuted, backgroundColor: segmentColor(palette, status) },
                ]}
              />
            ),
          )}
        </View>
      )}
    </View>
  );
}

interface NextStopPreviewProps {
  current: TripStop;
  following: TripStop;
  /** The following stop's number, of `total`. */
  position: number;
  total: number;
}

/** What comes after the stop that the driver is working on. */
export function NextStopPreview({ current, following, position, total }: NextStopPreviewProps) {
  const { t, locale } = useI18n();
  const km = kmBetween(current, following);
  return (
    <Card>
      <View
        accessible
        aria-label={joined([t("driver.trip.next"), t("driver.stop.position", { n: position, total })])}
      >
        <T size="sm" tone="muted">
          {t("driver.trip.nextStopN", { n: position })}
        </T>
      </View>
      <T weight="700">{customerLabel(following, t, locale)}</T>
      {km !== null && <T size="sm">{t("driver.trip.betweenStopsKm", { km: km.toFixed(1) })}</T>}
    </Card>
  );
}

/** False: the driver is not on duty tracking. Null: not known yet. */
export type DutySummary =
  | false
  | null
  | Extract<
      TranslationKey,
      "driver.duty.on" | "driver.duty.trackingOff" | "driver.duty.off" | "driver.summary.dutyUnknown"
    >;

const CHECKING_MS = 8_000;

export function DutySummaryChip({ status }: { status: DutySummary }) {
  const t = useT();
  if (status === false) return null;
  if (status === null) return <CheckingChip />;
  const mark =
    status === "driver.duty.on" ? "check" : status === "driver.duty.trackingOff" ? "exclamation" : "ring";
  return <MarkedChip label={t(status)} mark={mark} />;
}

/** Admits after a while that nothing is known. */
function CheckingChip() {
  const t = useT();
  const [waited, setWaited] = useState(false);
  useEffect(() => phone.clock.after(CHECKING_MS, () => setWaited(true)), []);
  return waited ? (
    <StatusChip label={t("driver.summary.dutyUnknown")} icon="?" />
  ) : (
    <StatusChip label={t("driver.summary.dutyChecking")} icon="…" />
  );
}

/** Holds the place of a day that is being loaded. */
export function TodayLoading() {
  const palette = useTheme();
  const t = useT();
  const look = [styles.placeholder, { borderColor: palette.border, backgroundColor: palette.subtle }];
  return (
    <View accessible aria-label={t("common.loading")} aria-busy style={layout.stack}>
      <T size="sm" tone="muted">
        {t("common.loading")}
      </T>
      <View style={[look, { height: 80 }]} />
      <View style={[look, { height: 128 }]} />
    </View>
  );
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
  bar: { flexDirection: "row", flexWrap: "wrap", gap: 3 },
  segment: { flexGrow: 1, flexBasis: 14, height: 16, borderWidth: 1, borderRadius: 4 },
  next: { borderWidth: 3, padding: 2 },
  inner: { flex: 1 },
  placeholder: { borderWidth: 1, borderRadius: radius.md },
});
