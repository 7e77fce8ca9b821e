import { type TripEvent } from "@tarvo/domain/delivery/events";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { Redirect, useLocalSearchParams } from "expo-router";
import { Fragment, type ReactNode, useMemo } from "react";
import { findTrip } from "../../driver/days";
import { type DriverRuntime } from "../../driver/runtime";
import { type DriverSnapshot } from "../../driver/types";
import { type HeldStop } from "../../driver/undo";
import { DriverScreen } from "../../ui/frame/driver-screen";
import { LoadingScreen } from "../../ui/frame/loading-screen";
import { layout, Notice, TapShield } from "../../ui/kit";
import { useT } from "../../ui/theme/i18n";
import { goBack } from "./navigation";
import { useDriver, useOutboxView } from "./use-driver";

export interface DriverRouteValues {
  runtime: DriverRuntime;
  state: DriverSnapshot;
  /** The steps that wait to be sent. */
  events: readonly TripEvent[];
  /** The stops whose closing can still be taken back. */
  held: readonly HeldStop[];
}

/**
 * Every driver screen is drawn inside this frame, which waits for the driver's data. The screen starts anew for another
 * driver.
 */
export function DriverRoute({ children }: { children(values: DriverRouteValues): ReactNode }) {
  const { runtime, state } = useDriver();
  const outbox = useOutboxView(state);
  if (!runtime) return <Redirect href="/sign-in" />;
  if (!state.ready) return <LoadingScreen />;
  return (
    <TapShield key={runtime.subject} style={layout.grow}>
      {children({ runtime, state, ...outbox })}
    </TapShield>
  );
}

export interface TripRouteValues extends DriverRouteValues {
  /** The trip as the driver sees it, with the steps that wait to be sent already applied. */
  trip: TripDetail;
  /** Null if the screen's address names none of the trip's stops. */
  stop: TripStop | null;
  mode: "deliver" | "fail";
}

interface TripRouteProps {
  /** The title of the page that says that the trip isn't on this phone. */
  title: string;
  children(values: TripRouteValues): ReactNode;
}

/** The frame of a screen about one trip, and perhaps one stop, which the screen's address names. */
export function TripRoute(props: TripRouteProps) {
  return <DriverRoute>{(values) => <NamedTrip {...props} values={values} />}</DriverRoute>;
}

function NamedTrip({ title, children, values }: TripRouteProps & { values: DriverRouteValues }) {
  const t = useT();
  const params = useLocalSearchParams();
  const tripId = first(params.trip);
  const stopId = first(params.stop);
  const mode = first(params.mode) === "fail" ? "fail" : "deliver";
  const { events } = values;
  const { days } = values.state;
  // Stays the same object while only a countdown moves, so that the trip's cards aren't drawn again.
  const found = useMemo(() => (tripId ? findTrip(days, events, tripId) : null), [days, events, tripId]);
  if (!found) {
    return (
      <DriverScreen title={title} backLabel={t("driver.back")} onBack={goBack}>
        <Notice>{t("driver.tripGone")}</Notice>
      </DriverScreen>
    );
  }
  const { trip } = found;
  const stop = trip.stops.find(({ id }) => id === stopId) ?? null;
  return (
    <Fragment key={[tripId, stopId, mode].join("|")}>{children({ ...values, trip, stop, mode })}</Fragment>
  );
}

function first(param: string | string[] | undefined): string | undefined {
  return Array.isArray(param) ? param[0] : param;
}
