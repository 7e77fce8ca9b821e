import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { type ReactNode, type Ref } from "react";
import { type View } from "react-native";
import {
  countStops,
  isOpenStop,
  stopOrdinals,
  todayStep,
  tripProgress,
  tripSummary,
} from "../../../driver/trips";
import { driverDisplayText } from "../../../i18n/display";
import { AdaptedText, Button, Card, Notice, useStartOfStep } from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { LoadHeading } from "../load/load-summary";
import { openDriver } from "../navigation";
import { StopCard } from "../stop/stop-card";
import { tripInProgressId } from "../trip/trip-in-progress";
import { NextStopPreview } from "../trip-progress";

interface TripHomeProps {
  trip: TripDetail;
  /** The smaller buttons of the next stop. */
  secondary: ReactNode;
  /** Whether the closing of a stop can still be taken back, so that the trip can't be finished yet. */
  waitingForUndo: boolean;
}

/** What the driver reads before the trip's next step. */
export function TripHome({ trip, secondary, waitingForUndo }: TripHomeProps) {
  const { t, isRTL } = useI18n();
  const { step, next } = todayStep(trip);
  // Changes with each step of the trip on the road; each status of a stop is one.
  const progress = tripInProgressId(trip) ? [step, next?.id, next?.status].join() : undefined;
  const start = useStartOfStep(trip.id, progress);
  const { total } = tripProgress(trip);
  const all = t("driver.trip.all", { count: total });
  return (
    <>
      {step === "load" && (
        <Card tone="primary">
          <LoadHeading loaded={countStops(trip.stops).loaded} total={total} />
        </Card>
      )}
      {(step === "load" || step === "stop") && <NextStops trip={trip} secondary={secondary} facts={start} />}
      {step === "finish" && (
        <Card ref={start} tone="success">
          <AdaptedText size="lg" weight="700">
            {t("driver.trip.dayDone")}
          </AdaptedText>
          {waitingForUndo && <AdaptedText tone="muted">{t("driver.finish.waitUndo")}</AdaptedText>}
        </Card>
      )}
      {step === "done" && (
        <Card ref={start} tone="success">
          <AdaptedText size="lg" weight="700">
            {t("driver.trip.finished")}
          </AdaptedText>
          <AdaptedText tone="muted">{t("driver.trip.summary", { ...tripSummary(trip) })}</AdaptedText>
        </Card>
      )}
      <Button
        title={driverDisplayText(all, isRTL)}
        accessibilityLabel={all}
        variant="secondary"
        onPress={() => openDriver("trip", { trip: trip.id })}
      />
    </>
  );
}

interface NextStopsProps extends Pick<TripHomeProps, "trip" | "secondary"> {
  /** The part of the next stop's card with what the driver needs to know on the road. */
  facts: Ref<View>;
}

/** The next stop; on the road also the stop after it, the smaller buttons and how many stops' goods were not loaded. */
function NextStops({ trip, secondary, facts }: NextStopsProps) {
  const t = useT();
  const { step, next, unloaded } = todayStep(trip);
  if (!next) return null;
  const ordinals = stopOrdinals(trip);
  const { total } = tripProgress(trip);
  const position = ordinals.get(next.id) ?? null;
  if (step === "load") return <StopCard stop={next} position={position} total={total} />;

  const [, following] = trip.stops.filter(isOpenStop);
  const openLoad = { label: t("driver.load.open"), onPress: () => openDriver("load", { trip: trip.id }) };
  return (
    <>
      <StopCard highlight stop={next} position={position} total={total} facts={facts} />
      {following && (
        <NextStopPreview
          current={next}
          following={following}
          position={ordinals.get(following.id) ?? 0}
          total={total}
        />
      )}
      {secondary}
      {unloaded > 0 && <Notice action={openLoad}>{t("driver.load.unloaded", { count: unloaded })}</Notice>}
    </>
  );
}
