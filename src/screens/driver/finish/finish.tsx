/*
 * Shows a trip's totals and what still waits to be sent, and lets the driver close the trip. The
 * outer component settles whose driving is measured and hands the route's values to the inner one,
 * which gathers the summary, the queue and the finishing hook. The footer follows from the trip's
 * state: done, back to loading, or finish. The odometer text lives in the inner component until
 * the finish button, or the question that open stops call for, passes it on.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { waiting } from "../../../driver/days";
import { isOpenTrip, tripSummary } from "../../../driver/trips";
import { canFinish } from "../../../driver/undo";
import { trackingSubject } from "../../../tracking";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { AdaptedText, Card, Confirm, LargeButton, layout, LinkButton, Notice } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useT } from "../../../ui/theme/i18n";
import { ErrorBanner, LocatingLine } from "../driver-notices";
import { TripRoute, type TripRouteValues } from "../driver-route";
import { isBehindGate } from "../load/departure";
import { goBack, goHome, openDriver } from "../navigation";
import { OdometerField } from "../odometer-field";
import { canReportSent } from "../sync/queue-text";
import { usePendingSafety, useTripSafety } from "../use-driving-safety";
import { FinishQueueStatus } from "./finish-queue-status";
import { FinishTiles } from "./finish-tiles";
import { useFinishTrip } from "./use-finish-trip";
import { WorksOffline } from "./works-offline";

/** Sums up the trip and lets the driver finish it. */
export function FinishScreen() {
  const t = useT();
  const { session, signInEnded } = useAuth();
  // Null once the sign-in has ended, which hides the driving figures but leaves the trip itself
  // usable.
  const tracked = signInEnded ? null : trackingSubject(session);
  // The key starts the inner screen anew when the measured driver changes, which also clears an
  // odometer value already typed. Figures are shown only if that driver is the one whose trips the
  // runtime holds.
  return (
    <TripRoute title={t("driver.finish.title")}>
      {(values) => (
        <Finish
          key={tracked}
          {...values}
          showSafety={tracked !== null && tracked === values.runtime.subject}
        />
      )}
    </TripRoute>
  );
}

type FinishProps = Pick<TripRouteValues, "runtime" | "state" | "trip" | "held"> & {
  /** Whether this phone measures how the driver drives. */
  showSafety: boolean;
};

function Finish({ runtime, state, trip, held, showSafety }: FinishProps) {
  const t = useT();
  const [odometer, setOdometer] = useState("");
  const { busy, gps, message, finish } = useFinishTrip(runtime, trip);
  // Both safety hooks run on every draw, as React requires, and are told through `showSafety`
  // whether the figures are wanted.
  const tripSafety = useTripSafety(runtime.subject, trip.id, showSafety);
  const pendingSafety = usePendingSafety(runtime.subject, showSafety);
  const { delivered, failed, open } = tripSummary(trip);
  const isOpen = isOpenTrip(trip);
  // Takes the held stops into account: while the closing of a stop can still be undone, the trip
  // may yet change, so the button stays disabled and a notice says why.
  const finishable = canFinish(trip, held);

  // The order of the footer's cases matters. A trip that is no longer open gets just the way home,
  // even if the gate check would also apply, and finishing is offered only when neither case
  // holds.
  return (
    <DriverScreen
      title={t("driver.finish.title")}
      backLabel={t("driver.back")}
      onBack={goBack}
      banner={message && <ErrorBanner message={message} />}
      footer={
        !isOpen ? (
          <LargeButton title={t("driver.done")} onPress={goHome} />
        ) : isBehindGate(trip) ? (
          // A trip that may not leave yet can't be finished, so the button leads back to the loading.
          <LargeButton title={t("driver.load.open")} onPress={() => openDriver("load", { trip: trip.id })} />
        ) : (
          <>
            <LocatingLine gps={gps} />
            <FinishAction
              open={open}
              busy={busy}
              disabled={!finishable}
              onFinish={() => void finish(odometer)}
            />
          </>
        )
      }
    >
      {!isOpen && <Notice tone="success">{t("driver.trip.finished")}</Notice>}
      {isOpen && !finishable && <Notice>{t("driver.finish.waitUndo")}</Notice>}
      <Card>
        <AdaptedText heading size="lg" weight="700">
          {t("driver.finish.summary")}
        </AdaptedText>
        <FinishTiles safety={tripSafety} showSafety={showSafety} delivered={delivered} failed={failed} />
        <View style={[layout.row, styles.open]}>
          <AdaptedText style={layout.grow}>{t("driver.finish.stillOpen")}</AdaptedText>
          <AdaptedText size="lg" weight="700" tone={open > 0 ? "danger" : "muted"}>
            {open}
          </AdaptedText>
        </View>
      </Card>
      <Card>
        <FinishQueueStatus
          queued={waiting(state.pending)}
          canReportSent={canReportSent(state)}
          pendingSafety={showSafety ? pendingSafety : "hidden"}
        />
        {state.storageOk && <WorksOffline />}
        <LinkButton
          title={t("driver.sync.open")}
          accessibilityLabel={`${t("driver.sync.open")}: ${t("driver.sync.title")}`}
          onPress={() => openDriver("sync")}
        />
      </Card>
      {isOpen && (
        <OdometerField label={t("driver.odometer.end")} value={odometer} onChangeText={setOdometer} />
      )}
    </DriverScreen>
  );
}

interface FinishActionProps {
  /** How many stops are still open, which dispatch will have to see to. */
  open: number;
  busy: boolean;
  disabled: boolean;
  onFinish(): void;
}

/**
 * Asks first if stops are open: with `open` at 2 a press brings up the question, with 0 it
 * finishes at once.
 */
function FinishAction({ open, busy, disabled, onFinish }: FinishActionProps) {
  const t = useT();
  const [asking, setAsking] = useState(false);
  // Being disabled wins over the question, so a confirmation already on show gives way to the
  // disabled button. `asking` is kept meanwhile, and the question returns once finishing is
  // possible again.
  if (!asking || disabled) {
    return (
      <LargeButton
        title={t("driver.trip.finish")}
        busy={busy}
        disabled={disabled}
        onPress={open > 0 ? () => setAsking(true) : onFinish}
      />
    );
  }
  // Closing the question first brings back the large button, which can then show that the
  // finishing is under way.
  const finish = () => {
    setAsking(false);
    onFinish();
  };
  return (
    <Confirm
      title={t("driver.finish.confirmTitle")}
      body={t("driver.finish.open", { count: open })}
      confirmLabel={t("driver.trip.finish")}
      cancelLabel={t("driver.keepWorking")}
      danger
      onConfirm={finish}
      onCancel={() => setAsking(false)}
    />
  );
}

const styles = StyleSheet.create({
  open: { justifyContent: "space-between" },
});
