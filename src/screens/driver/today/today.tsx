/*
 * Shows one day of the driver and puts the next step of its trip into the footer. `useHomeDay`
 * picks the date and the trip, and `todayStep` derives the step from the trip. `DriverSharing`
 * reports the shift upwards through `setDuty` and `learn`; these reports decide whether the banner
 * says why the driver isn't tracked, and whether his day counts as ended. The `help` ref goes the
 * other way, from the banner to the shift's card.
 */
import { useMemo, useRef, useState } from "react";
import { View } from "react-native";
import { todayStep } from "../../../driver/trips";
import { canFinish } from "../../../driver/undo";
import { saudiNoon } from "../../../i18n/saudi-time";
import { bothCalendars } from "../../../ui/both-calendars";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { AdaptedText, Card, InfoButton, LargeButton, layout } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { TripDispatchActions } from "../dispatch/trip-dispatch-actions";
import { ErrorBanner, LocationNotice } from "../driver-notices";
import { DriverRoute, type DriverRouteValues } from "../driver-route";
import { openDriver } from "../navigation";
import { DriverSharing } from "../sharing/driver-sharing";
import { type Help } from "../sharing/duty-card";
import { type DutySummary } from "../sharing/duty-summary-chip";
import { whyUntracked } from "../sharing/duty-tracking";
import { useTripStop } from "../stop/use-trip-stop";
import { tripInProgressId } from "../trip/trip-in-progress";
import { offersFinish } from "../trip/trip-list";
import { useTripMessages } from "../trip/use-trip-messages";
import { DayAvailability } from "./day-availability";
import { DaySummary } from "./day-summary";
import { DayTabs } from "./day-tabs";
import { SignOutConfirm } from "./sign-out-confirm";
import { TabList } from "./tab-list";
import { TodayLoading } from "./today-loading";
import { TodayTripsEmpty } from "./today-trips-empty";
import { TripHome } from "./trip-home";
import { UndoBars } from "./undo-bars";
import { UntrackedLine } from "./untracked-line";
import { useDutyTracking } from "./use-duty-tracking";
import { useHomeDay } from "./use-home-day";

/** The driver's home: one day, one trip, and the one step that moves it forward. */
export function TodayScreen() {
  // Once the sign-out runs, `Today` is no longer drawn, so trips that are being deleted don't look
  // like a day without any.
  const { signingOut } = useAuth();
  return <DriverRoute>{(values) => (signingOut ? <SigningOut /> : <Today {...values} />)}</DriverRoute>;
}

/** Shown for the seconds that a sign-out takes on a slow network, since the trips are deleted first. */
function SigningOut() {
  const t = useT();
  return (
    <DriverScreen title={t("deliveries.title")} bottomInset={false}>
      <TodayLoading />
    </DriverScreen>
  );
}

/**
 * `useTripStop` is a hook and has to run on every render, with or without a trip. Without one it
 * gets this constant, and null as the stop.
 */
const NO_TRIP = { id: "", status: "planned" } as const;

function Today({ runtime, state, events, held }: DriverRouteValues) {
  const { t, locale } = useI18n();
  const { signOut, signInEnded } = useAuth();
  const home = useHomeDay(state, events);
  const { date, day, trips, trip } = home;
  const { step, next } = trip ? todayStep(trip) : { step: null, next: null };
  // A trip that is still to be loaded has a next stop, too, but its buttons belong to the road:
  // outside the step "stop" the hook gets null.
  const stop = useTripStop(runtime, trip ?? NO_TRIP, step === "stop" ? next : null);
  const [duty, setDuty] = useState<DutySummary>(null);
  const { tracked, learn } = useDutyTracking(state, events);
  // In an ended session no shift can begin.
  const untracked = signInEnded ? null : whyUntracked(tracked, duty, trip);
  // The day that is loaded may be older than a shift that has begun since.
  const isOnDuty = duty === "driver.duty.on" || duty === "driver.duty.trackingOff";
  // Passed to `DriverSharing` to be filled. While it is null, a press on the line in the banner
  // does nothing.
  const help = useRef<Help>(null);
  // True from the press on "Sign out" until the driver confirms or cancels. Meanwhile the question
  // takes the place of the step and the undo bars in the footer.
  const [leaving, setLeaving] = useState(false);
  const names = useMemo(() => bothCalendars(saudiNoon(date), locale), [date, locale]);

  const { subject } = runtime;
  const { forbidden } = state;
  // A phone with a network still counts as offline if the last load failed with "offline".
  const online = state.online && state.loadError !== "offline";
  const refresh = () => runtime.refresh(true);
  // `dangers` go into the banner, `calm` into the page below the day's summary.
  const { dangers, calm } = useTripMessages({
    runtime,
    state,
    trip,
    savedAt: day?.savedAt,
    showWaiting: forbidden,
  });
  // Clears the last message before leaving, or it would still stand in the banner when the driver
  // comes back.
  const open = (screen: "load" | "finish") => () => {
    stop.setMessage(null);
    openDriver(screen, { trip: trip?.id });
  };

  // The one large button for the step. Outside "load" and "stop", `offersFinish` decides by the
  // trip and the stops whose closing can still be taken back. A falsy result means no button, and
  // `footer` relies on that.
  const stepAction = () => {
    if (step === "load") return <LargeButton title={t("driver.load.check")} onPress={open("load")} />;
    if (step === "stop") return stop.primary;
    return (
      trip &&
      offersFinish(trip, held) && <LargeButton title={t("driver.trip.finish")} onPress={open("finish")} />
    );
  };
  // The question about signing out comes first. Otherwise the footer is left out only if there is
  // neither a button nor a held stop: one held stop without a button still gets its undo bar.
  const footer = () => {
    if (leaving) {
      // Neither call is awaited, so the dialog closes at once. `forgetTrips` is called before
      // `signOut`, and `SigningOut` covers the wait.
      const leave = () => {
        setLeaving(false);
        void runtime.forgetTrips();
        void signOut();
      };
      return <SignOutConfirm pending={state.pending} onConfirm={leave} onCancel={() => setLeaving(false)} />;
    }
    const action = stepAction();
    if (!action && held.length === 0) return null;
    // An undo in time clears the message; one that came too late, or failed, says so in the
    // banner.
    const showUndone = (undone: boolean) => stop.setMessage(undone ? null : "driver.undo.late");
    return (
      <>
        <UndoBars runtime={runtime} state={state} held={held} onUndo={showUndone} />
        {action}
      </>
    );
  };

  // With `forbidden`, the card of `NotDriver` shows and the summary, the availability and the
  // shift are left out, while the tabs and a trip already at hand stay. Availability is asked only
  // for today and later; the dates are compared as text, which needs the year first, then month
  // and day. Its `key` starts it afresh for each date, so nothing it holds for one day carries
  // over to another.
  return (
    <DriverScreen
      title={t(date === state.today ? "deliveries.title" : "deliveries.otherDay")}
      subtitle={names.gregorian}
      headerAction={{ label: t("signOut"), onPress: () => setLeaving(true) }}
      onRefresh={refresh}
      bottomInset={false}
      banner={[
        stop.message && <ErrorBanner key="last" message={stop.message} />,
        dangers,
        untracked && <UntrackedLine key="shift" why={untracked} onHelp={(why) => help.current?.(why)} />,
      ]}
      footer={footer()}
    >
      <DayTabs state={state} events={events} home={home} />
      {!forbidden && <DaySummary trip={trip} state={state} online={online} duty={duty} />}
      {calm}
      {!forbidden && <LocationNotice storageOk={state.storageOk} />}
      {names.hijri !== "" && (
        <AdaptedText size="sm" tone="muted">
          {names.hijri}
        </AdaptedText>
      )}
      {trips.length > 1 && (
        <TabList
          tabs={trips.map(({ id }, index) => ({ key: id, label: t("driver.trip.number", { n: index + 1 }) }))}
          selected={trip?.id}
          onSelect={home.chooseTrip}
        />
      )}
      {forbidden && <NotDriver />}
      {trip && <TripHome trip={trip} secondary={stop.secondary} waitingForUndo={!canFinish(trip, held)} />}
      {!forbidden && !trip && (
        <NoTrip cached={day !== undefined} loading={state.refreshing} refresh={runtime.refresh} />
      )}
      {!forbidden && (
        <>
          {date >= state.today && (
            <DayAvailability
              key={date}
              subject={subject}
              date={date}
              dutyEnded={day?.data.dutyEnded === true && !isOnDuty}
              available={day?.data.availableForDispatch ?? null}
              online={online}
              refresh={refresh}
            />
          )}
          <DriverSharing
            subject={subject}
            trip={trip ?? undefined}
            pilot={day?.data.dispatchDutyRequired}
            onDutyChange={setDuty}
            onStatus={learn}
            help={help}
          />
          <TripDispatchActions subject={subject} trip={tripInProgressId(trip)} day={day?.data} />
        </>
      )}
    </DriverScreen>
  );
}

function NotDriver() {
  const t = useT();
  return (
    <Card>
      <View style={layout.row}>
        <AdaptedText weight="600" style={layout.grow}>
          {t("driver.notDriver")}
        </AdaptedText>
        <InfoButton title={t("driver.sheet.notDriver.title")} body={t("driver.sheet.notDriver.body")} />
      </View>
    </Card>
  );
}

interface NoTripProps {
  cached: boolean;
  loading: boolean;
  refresh: DriverRouteValues["runtime"]["refresh"];
}

/**
 * The placeholder needs both: no copy of the day and a load under way. A cached day without trips
 * keeps its empty state during a refresh, and a day without a copy gets one as soon as the load
 * has ended, with a button to try again.
 */
function NoTrip({ cached, loading, refresh }: NoTripProps) {
  return !cached && loading ? <TodayLoading /> : <TodayTripsEmpty cached={cached} refresh={refresh} />;
}
