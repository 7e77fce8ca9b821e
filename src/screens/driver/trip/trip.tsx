import { type TripStop } from "@tarvo/domain/delivery/trips";
import { Fragment, type ReactNode, useCallback, useState } from "react";
import { StyleSheet, View } from "react-native";
import { isOpenStop, isOpenTrip, nextStop, stopOrdinals, tripProgress } from "../../../driver/trips";
import { shortDate } from "../../../i18n/short-date";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { LargeButton, Notice, Opened, useStartOfStep } from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { spacing } from "../../../ui/theme/tokens";
import { TripDispatchActions } from "../dispatch/trip-dispatch-actions";
import { ErrorBanner } from "../driver-notices";
import { TripRoute, type TripRouteValues } from "../driver-route";
import { goBack, openDriver } from "../navigation";
import { DriverSharing } from "../sharing/driver-sharing";
import { StopCard } from "../stop/stop-card";
import { useTripStop } from "../stop/use-trip-stop";
import { TripHeading, TripNotes } from "../trip-heading";
import { useRowsInTurn } from "../use-rows-in-turn";
import { StopRow } from "./stop-row";
import { tripInProgressId } from "./trip-in-progress";
import { listedStops, offersFinish } from "./trip-list";
import { useTripMessages } from "./use-trip-messages";

/** All stops of a trip, each to be looked at and, on the road, to be served in any order. */
export function TripScreen() {
  const t = useT();
  return <TripRoute title={t("driver.trip.title")}>{(values) => <Trip {...values} />}</TripRoute>;
}

function Trip({ runtime, state, trip, held }: TripRouteValues) {
  const { t, locale } = useI18n();
  const next = nextStop(trip);
  const [expandedId, setExpandedId] = useState(next?.id ?? null);
  const toggle = useCallback((id: string) => setExpandedId((open) => (open === id ? null : id)), []);
  const expanded = trip.stops.find(({ id }) => id === expandedId);
  const isOpen = isOpenTrip(trip);
  const isMoving = trip.status === "in_progress";
  const actionable = isMoving && expanded && isOpenStop(expanded) ? expanded : null;
  const { primary, secondary, message } = useTripStop(runtime, trip, actionable);

  const day = state.days[trip.date];
  const ordinals = stopOrdinals(trip);
  const { total } = tripProgress(trip);
  const stops = useRowsInTurn(listedStops(trip), 12);
  const openLoad = () => openDriver("load", { trip: trip.id });
  const { dangers, calm } = useTripMessages({ runtime, state, trip, savedAt: day?.savedAt });

  const details = (stop: TripStop) => (
    <Opened style={styles.opened}>
      <StopCard full stop={stop} position={ordinals.get(stop.id) ?? null} total={total} />
      {isOpen && !isMoving && isOpenStop(stop) && (
        <Notice action={{ label: t("driver.load.open"), onPress: openLoad }}>
          {t("driver.stop.goFirst")}
        </Notice>
      )}
      {secondary}
    </Opened>
  );
  const finish = offersFinish(trip, held) && (
    <LargeButton title={t("driver.trip.finish")} onPress={() => openDriver("finish", { trip: trip.id })} />
  );
  return (
    <DriverScreen
      title={t("driver.trip.title")}
      subtitle={shortDate(trip.date, locale)}
      backLabel={t("driver.back")}
      onBack={goBack}
      onRefresh={() => runtime.refresh(true)}
      banner={[message && <ErrorBanner key="last" message={message} />, dangers]}
      footer={primary ?? finish}
    >
      <TripHeading trip={trip} />
      {calm}
      <DriverSharing
        legacyCard
        subject={runtime.subject}
        trip={trip}
        pilot={day?.data.dispatchDutyRequired ?? undefined}
      />
      <TripDispatchActions subject={runtime.subject} trip={tripInProgressId(trip)} day={day?.data} />
      <TripNotes notes={trip.notes} />
      <StopList tripId={trip.id} opensHere={day?.data.dispatchDutyRequired === true}>
        {stops.map((stop) => (
          <Fragment key={stop.id}>
            <StopRow
              stop={stop}
              position={ordinals.get(stop.id) ?? null}
              total={total}
              isNext={isOpen && stop.id === next?.id}
              expanded={stop.id === expandedId}
              onPress={toggle}
            />
            {stop.id === expandedId && details(stop)}
          </Fragment>
        ))}
      </StopList>
    </DriverScreen>
  );
}

interface StopListProps {
  tripId: string;
  /**
   * Whether the page begins at the list, as it does for a driver with shifts. Without them he can share the trip's
   * position on the page's top. Only the value at the page's opening counts, so that nothing moves what he is reading.
   */
  opensHere: boolean;
  children: ReactNode;
}

function StopList({ tripId, opensHere, children }: StopListProps) {
  const [step] = useState(opensHere ? "stops" : undefined);
  return (
    <View ref={useStartOfStep(tripId, step)} style={styles.stops}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ stops: { gap: spacing.md }, opened: { gap: spacing.md } });
