/*
 * Joins three things on one page: the trip from the route, the progress of the steps from
 * `useLoadSteps`, and the conditions for leaving from `departureOf`. The drawing of the truck and
 * the list of rows derive from the same checklist, and the stop recorded last helps to decide
 * which row is armed. Taps on a row go through `useRowActions` to the steps. A departure goes
 * through `DepartureFooter`, which may ask first, and then to `steps.go` with the odometer text.
 * Once the trip is no longer planned, the departure controls give way to a button that leads back.
 */
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { type LoadWaiverReason } from "@tarvo/domain/delivery/vocabulary";
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from "react";
import { armedLoadRow, loadChecklist, type LoadRow } from "../../../driver/load-list";
import { shortDate } from "../../../i18n/short-date";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { AdaptedText, Confirm, LargeButton, LinkButton, Notice } from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";
import { TripDispatchActions } from "../dispatch/trip-dispatch-actions";
import { ErrorBanner, LocatingLine, LocationNotice } from "../driver-notices";
import { TripRoute, type TripRouteValues } from "../driver-route";
import { goBack } from "../navigation";
import { OdometerField } from "../odometer-field";
import { tripInProgressId } from "../trip/trip-in-progress";
import { useRowsInTurn } from "../use-rows-in-turn";
import { type Departure, departureOf } from "./departure";
import { DepartureCard } from "./departure-card";
import { LoadRowCard, type LoadRowMenu } from "./load-row-card";
import { LoadSummary } from "./load-summary";
import { type LoadSteps, useLoadSteps } from "./use-load-steps";

/**
 * How often the page reads the day again while the departure waits for the office.
 */
const NEWS_MS = 30_000;

/** Lets the driver check off the goods on the truck, then start the trip. */
export function LoadScreen() {
  const t = useT();
  return <TripRoute title={t("driver.load.heading")}>{(values) => <Load {...values} />}</TripRoute>;
}

/**
 * The page holds one of these at most, so opening a menu on one row closes the menu of another.
 */
interface OpenMenu {
  stopId: string;
  menu: LoadRowMenu;
}

/**
 * Holds the state that outlives a single row or the footer: the open menu and the odometer text.
 * The text is passed on only when the driver departs.
 */
function Load({ runtime, state, trip }: Pick<TripRouteValues, "runtime" | "state" | "trip">) {
  const { t, locale } = useI18n();
  const steps = useLoadSteps(runtime, trip);
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  const [odometer, setOdometer] = useState("");
  // `armed` is compared with the rows' stops by identity, not by id, so both must come from the
  // same `trip` object. A new trip renews both in the same render.
  const rows = useMemo(() => loadChecklist(trip), [trip]);
  // Only the list of cards uses `shown`. The drawing, the total and the notice about an empty list
  // use `rows`, so they don't depend on how many cards are on the page.
  const shown = useRowsInTurn(rows, 8);
  const actions = useRowActions(steps, setMenu);
  const armed = armedLoadRow(trip, steps.lastStopId);
  // React skips an element that is the same object as before, so typing in the odometer field or
  // opening a menu doesn't draw the truck again.
  const summary = useMemo(() => <LoadSummary slots={slotsOf(rows, armed)} />, [rows, armed]);
  const departure = departureOf(trip, state.online);
  // Decides between the two forms of the footer. It also hides the advice to depart again once the
  // trip turns out to have left, whether that advice came alone or in a list with another message.
  const isPlanned = trip.status === "planned";
  // A departure whose answer was lost may have reached the server all the same.
  const isDeparted = !isPlanned && [steps.message].flat().includes("driver.load.retryDeparture");
  // Stays the same function until the runtime or the date changes, so an ordinary redraw hands the
  // polling nothing new.
  const readNews = useCallback(() => runtime.refreshDay(trip.date), [runtime, trip.date]);
  // Stops as soon as the trip has left or no longer waits for the office, since then no news from
  // there is needed to depart.
  usePolling(readNews, NEWS_MS, isPlanned && departure.awaitsOffice);

  // Undefined while the day hasn't been read yet.
  const day = state.days[trip.date]?.data;
  // One element serves all the rows. Keeping it the same object spares them a changed prop on each
  // redraw of the page.
  const dispatch = useMemo(
    () => <TripDispatchActions subject={runtime.subject} trip={tripInProgressId(trip)} day={day} />,
    [runtime, trip, day],
  );
  return (
    <DriverScreen
      title={t("driver.load.heading")}
      // Names the trip's date, since drivers may load the next day's truck the evening before.
      subtitle={shortDate(trip.date, locale)}
      backLabel={t("driver.back")}
      onBack={goBack}
      onRefresh={() => runtime.refresh(true)}
      banner={steps.message && !isDeparted && <ErrorBanner message={steps.message} />}
      footer={
        <>
          {steps.takingPhoto && (
            <AdaptedText size="sm" tone="muted">
              {t("driver.camera.working")}
            </AdaptedText>
          )}
          {isPlanned ? (
            <DepartureFooter departure={departure} steps={steps} onGo={() => void steps.go(odometer)} />
          ) : (
            <>
              <LocatingLine gps={steps.gps} />
              <LargeButton title={t("driver.done")} onPress={goBack} />
            </>
          )}
        </>
      }
    >
      <LocationNotice storageOk={state.storageOk} />
      {!state.storageOk && <ErrorBanner message="driver.storageError" />}
      {summary}
      {shown.map((row) => (
        <LoadRowCard
          key={row.stop.id}
          row={row}
          total={rows.length}
          armed={row.stop === armed}
          after={row.stop === armed ? steps.lastStopId : null}
          busy={steps.busy}
          menu={menu?.stopId === row.stop.id ? menu.menu : null}
          dispatch={dispatch}
          {...actions}
        />
      ))}
      {rows.length === 0 && <Notice>{t("driver.load.nothing")}</Notice>}
      {isPlanned && (
        <>
          <DepartureCard waitsFor={departure.waitsFor} steps={steps} />
          <OdometerField label={t("driver.odometer.start")} value={odometer} onChangeText={setOdometer} />
          {departure.unloaded === 0 && rows.length > 0 && (
            <AdaptedText tone="success" weight="700">
              {t("driver.load.allLoaded")}
            </AdaptedText>
          )}
        </>
      )}
      <LinkButton title={t("driver.back")} onPress={goBack} />
    </DriverScreen>
  );
}

/**
 * Keeps the order of the rows. For two rows with the second one armed, the slots get `armed` false
 * and true; with `armed` null, no slot is marked.
 */
function slotsOf(rows: readonly LoadRow[], armed: TripStop | null) {
  return rows.map(({ stop, size, done, position }) => ({
    id: stop.id,
    size,
    done,
    armed: stop === armed,
    label: String(position),
  }));
}

/**
 * The functions that the rows call. They stay the same objects for as long as the page lives, so that a tap redraws
 * only its own row.
 */
function useRowActions(steps: LoadSteps, setMenu: (menu: OpenMenu | null) => void) {
  // The steps are new on each render, while the actions below are not. The ref lets an old action
  // reach the newest steps, and with them the current trip.
  const latest = useRef(steps);
  // Has no dependency list on purpose: it must run after every render. As a layout effect it's
  // done before the driver can tap what was just drawn.
  useLayoutEffect(() => {
    latest.current = steps;
  });
  // `setMenu` is a state setter, which React keeps the same, so these actions are made once.
  return useMemo(
    () => ({
      // A null menu closes the open one; otherwise the stop's id is stored with it, so that only
      // that row shows it.
      onMenu: ({ id }: TripStop, menu: LoadRowMenu | null) => setMenu(menu && { stopId: id, menu }),
      onPhotograph: (stop: TripStop) => void latest.current.photograph(stop),
      // The menu closes before the waiver is saved, so it doesn't stay open during the wait. If
      // saving fails, the page's banner says so.
      onWaive: (stop: TripStop, reason: LoadWaiverReason) => {
        setMenu(null);
        void latest.current.waive(stop, reason);
      },
    }),
    [setMenu],
  );
}

interface DepartureFooterProps {
  departure: Departure;
  steps: LoadSteps;
  onGo(): void;
}

/**
 * Shows either the departure button or, in its place, the question about unloaded goods. With
 * three stops unloaded and `asksFirst` set, the first press only sets `asking`, the question names
 * 3, and the second press calls `onGo`.
 */
function DepartureFooter({ departure, steps, onGo }: DepartureFooterProps) {
  const t = useT();
  const [asking, setAsking] = useState(false);
  const { gated, unloaded, waitsFor, offBecause, canGo, asksFirst } = departure;
  if (asking) {
    // Closes the question first, so that the busy button and the line about locating are visible
    // while the departure runs.
    const go = () => {
      setAsking(false);
      onGo();
    };
    return (
      <Confirm
        title={t("driver.load.startUnloaded", { count: unloaded })}
        confirmLabel={t("driver.load.goAnyway")}
        cancelLabel={t("driver.keepWorking")}
        onConfirm={go}
        onCancel={() => setAsking(false)}
      />
    );
  }
  // `offBecause` says why the button is off. The button's title depends on the gate: behind one,
  // the driver confirms a check of the truck.
  return (
    <>
      {offBecause &&
        (offBecause === waitsFor ? (
          // Plain text without a box, since the page has the same text in a box and the goods need the room.
          <AdaptedText size="sm" weight="600">
            {t(offBecause)}
          </AdaptedText>
        ) : (
          <Notice>{t(offBecause)}</Notice>
        ))}
      <LocatingLine gps={steps.gps} />
      <LargeButton
        title={t(gated ? "driver.load.confirmGo" : "driver.load.go")}
        busy={steps.busy}
        disabled={!canGo}
        onPress={asksFirst ? () => setAsking(true) : onGo}
      />
    </>
  );
}
