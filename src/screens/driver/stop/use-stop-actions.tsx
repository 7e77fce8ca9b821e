import { mayCorrectPin } from "@tarvo/domain/delivery/events";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type ReactNode, useState } from "react";
import { View } from "react-native";
import { ignore } from "../../../async/ignore";
import { type DriverRuntime } from "../../../driver/runtime";
import { departEvents, makeEvent } from "../../../driver/steps";
import { type StopAction, stopActions } from "../../../driver/stop-actions";
import { customerLabel } from "../../../i18n/display";
import { type TranslationKey } from "../../../i18n/en";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { Button, LargeButton, layout, LinkButton, RecordText, TapShield } from "../../../ui/kit";
import { useI18n } from "../../../ui/theme/i18n";
import { LocatingLine } from "../driver-notices";
import { savedStateFeedback } from "../feedback";
import { useLocate } from "../location/use-locate";
import { arrivalStep, asksForPin, type PinAnswer } from "./arrival";
import { navigationUrls } from "./links";
import { openFirst, openStopMap } from "./open-links";
import { PinCheck } from "./pin-check";

const TITLES: Record<StopAction, TranslationKey> = {
  navigate: "driver.stop.navigate",
  here: "driver.stop.arrived",
  deliver: "driver.stop.deliver",
  fail: "driver.stop.fail",
};

/**
 * How long to look for the position: briefly at the departure, since the map must open at once, and longer at the site.
 */
const DEPARTURE_READ_MS = 1_500;
const ARRIVAL_READ_MS = 10_000;
const ARRIVAL_SKIP_MS = 3_000;

interface StopActionsOptions {
  runtime: Pick<DriverRuntime, "newId" | "enqueue">;
  trip: Pick<TripDetail, "id" | "status">;
  /** The stop that the driver is working on. */
  stop: TripStop | null;
  onDeliver(stop: TripStop): void;
  onFail(stop: TripStop): void;
  /** Called when any of the stop's buttons is pressed. */
  onStart?(): void;
  /** Called when a step could not be saved, or when no app opened the map. */
  onError(kind: "save" | "map"): void;
}

export interface StopButtons {
  primary: ReactNode;
  secondary: ReactNode;
}

/** The buttons that move a stop forward; they record the departure and the arrival by themselves. */
export function useStopActions(options: StopActionsOptions): StopButtons {
  const { runtime, trip, stop, onDeliver, onFail, onStart, onError } = options;
  const { clock, notifications } = useCore().phone;
  const { t, locale } = useI18n();
  const gps = useLocate();
  const { busy, run } = useBusy();
  const [askedStopId, setAskedStopId] = useState<string | null>(null);
  const [vague, setVague] = useState(false);

  const links = stop ? navigationUrls(stop, "android") : [];
  const actions = stop && stopActions(stop, links.length > 0);
  if (!stop || !actions?.primary) return { primary: null, secondary: null };

  // The customer's name above the button, since the stop's card is often scrolled out of sight.
  const customer = (
    <RecordText weight="700" numberOfLines={1}>
      {customerLabel(stop, t, locale)}
    </RecordText>
  );

  const depart = async () => {
    const fix = await gps.locate(DEPARTURE_READ_MS);
    const steps = departEvents({ trip, stop, fix, now: clock.now(), newId: runtime.newId });
    await runtime.enqueue({ events: steps.map((body) => ({ body, holdUntil: null })) });
    savedStateFeedback(notifications);
  };

  const navigate = async () => {
    const failed = await openStopMap(depart, () => openFirst(links));
    if (failed) onError(failed);
  };

  const recordArrival = async (answer: PinAnswer): Promise<void> => {
    try {
      const fix =
        answer === "correct" ? await gps.locateDoor() : await gps.locate(ARRIVAL_READ_MS, ARRIVAL_SKIP_MS);
      if (answer === "correct" && !(fix && mayCorrectPin(fix))) {
        // A driver who is still watching is asked to try again; otherwise the arrival is recorded without correcting
        // the pin.
        return gps.isWatched() ? setVague(true) : await recordArrival(null);
      }
      const step = makeEvent(arrivalStep(trip.id, stop, answer), fix, clock.now(), runtime.newId);
      await runtime.enqueue({ events: [{ body: step, holdUntil: null }] });
      setAskedStopId(null);
      savedStateFeedback(notifications);
    } catch (error) {
      ignore(error);
      onError("save");
    }
  };

  const arrive = () => {
    setVague(false);
    if (stop.site) setAskedStopId(stop.id);
    else void run(() => recordArrival(null));
  };

  if (stop.site && asksForPin(stop, askedStopId)) {
    const answer = (given: PinAnswer) => void run(() => recordArrival(given));
    return {
      primary: (
        <View>
          {customer}
          <PinCheck site={stop.site} busy={busy} vague={vague} onAnswer={answer} />
        </View>
      ),
      secondary: null,
    };
  }

  const begin: Record<StopAction, () => void> = {
    navigate: () => void run(navigate),
    here: arrive,
    deliver: () => onDeliver(stop),
    fail: () => onFail(stop),
  };
  const press = (action: StopAction) => () => {
    onStart?.();
    begin[action]();
  };
  const { primary, secondary } = actions;
  return {
    primary: (
      // Takes no quick second tap, since each step's button appears where that of the step before was.
      <TapShield topic={`${stop.id} ${primary}`} style={layout.stack}>
        {customer}
        <LocatingLine gps={gps} />
        <LargeButton title={t(TITLES[primary])} busy={busy} onPress={press(primary)} />
      </TapShield>
    ),
    secondary: secondary.length > 0 && (
      <View style={layout.stack}>
        {secondary.map((action) =>
          action === "fail" ? (
            <LinkButton
              key={action}
              title={t(TITLES.fail)}
              tone="danger"
              disabled={busy}
              onPress={press(action)}
            />
          ) : (
            <Button
              key={action}
              title={t(TITLES[action])}
              variant="secondary"
              disabled={busy}
              onPress={press(action)}
            />
          ),
        )}
      </View>
    ),
  };
}
