/*
 * Renders the queue of driving events as text: a title with its explanation, a hint or an empty
 * message, and one line per event up to `limit`. It keeps no state of its own: the button only
 * calls `onMore`, so the parent decides how many lines are shown.
 */
import { riyadhTimestamp } from "../../../i18n/saudi-time";
import { type Translate } from "../../../i18n/translate";
import { type QueuedTripEvent } from "../../../tracking";
import { AdaptedText, Button } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { firstRows } from "../first-rows";
import { Explained } from "./explained";

interface DrivingEventsProps {
  /** Newest first. */
  events: readonly QueuedTripEvent[];
  limit: number;
  onMore(): void;
}

/** Lists a trip's driving events, such as speeding, that wait to be sent. */
export function DrivingEvents({ events, limit, onMore }: DrivingEventsProps) {
  const t = useT();
  const { shown, more } = firstRows(events, limit);
  return (
    <>
      <Explained title={t("driver.safety.eventReport")} body={t("driver.sheet.drivingEvents.body")}>
        <AdaptedText weight="700">{t("driver.safety.eventReport")}</AdaptedText>
      </Explained>
      <AdaptedText size="sm" tone="muted">
        {t(events.length > 0 ? "driver.safety.eventQueueHint" : "driver.safety.eventQueueEmpty")}
      </AdaptedText>
      {shown.map((event, index) => (
        <AdaptedText key={index} size="sm">
          {eventText(t, event)}
        </AdaptedText>
      ))}
      {more > 0 && <Button title={t("driver.safety.moreEvents")} variant="secondary" onPress={onMore} />}
    </>
  );
}

/**
 * The unit of `peak` depends on the kind: km/h for speeding, the acceleration unit for the others.
 * The speed always has km/h, so 92.46 reads as 92.5 with that unit. Only null counts as an unknown
 * speed; a standstill is shown as 0.0.
 */
function eventText(t: Translate, { kind, source, recordedAt, peak, speedKmh }: QueuedTripEvent): string {
  const kmh = t("driver.safety.kmh");
  return t("driver.safety.eventDetail", {
    time: riyadhTimestamp(Date.parse(recordedAt), "time"),
    kind: t(`driver.safety.event.${kind}`),
    peak: peak.toFixed(1),
    unit: kind === "speeding" ? kmh : t("driver.safety.accelUnit"),
    speed: speedKmh === null ? t("driver.safety.sensorUnknown") : `${speedKmh.toFixed(1)} ${kmh}`,
    source: t(`driver.safety.source.${source}`),
  });
}
