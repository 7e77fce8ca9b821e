import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { useState } from "react";
import { closingRequest } from "../../../driver/closing";
import { type Shot } from "../../../driver/photos";
import { type DriverRuntime } from "../../../driver/runtime";
import { type ClosingBody } from "../../../driver/steps";
import { isOpenStop } from "../../../driver/trips";
import { useCore } from "../../../ui/core";
import { type Problem } from "../driver-notices";
import { useLocate } from "../location/use-locate";
import { goHome } from "../navigation";
import { useFailureSubmission } from "./use-failure-submission";
import { useUndoHoldMs } from "./use-undo-hold";

const LOCATE_MS = 10_000;
const SKIP_AFTER_MS = 3_000;

interface CloseStopOptions {
  runtime: DriverRuntime;
  trip: TripDetail;
  stop: TripStop;
  clearDraft(): Promise<void>;
}

/** The last step of a handover form: the stop is closed with what the form holds at that moment. */
export function useCloseStop({ runtime, trip, stop, clearDraft }: CloseStopOptions) {
  const { phone } = useCore();
  const [message, setMessage] = useState<Problem | null>(null);
  const [savedAs, setSavedAs] = useState<StopStatus>("delivered");
  const gps = useLocate();
  const holdMs = useUndoHoldMs(phone.accessibility);
  const { phase, busy, submit } = useFailureSubmission(runtime.subject, trip.id, stop.id);

  const close = (body: ClosingBody, shots: readonly Shot[]): Promise<void> => {
    setMessage(null);
    setSavedAs(body.type === "stop.delivered" ? "delivered" : "failed");
    return submit({
      locate: () => gps.locate(LOCATE_MS, SKIP_AFTER_MS),
      enqueue: (fix) => {
        // With the app in the background nobody can press "Undo", so the closing isn't held back.
        const undoMs = phone.appState.isActive() ? holdMs : 0;
        const at = { fix, now: phone.clock.now(), holdMs: undoMs, newId: runtime.newId };
        return runtime.enqueue(closingRequest({ trip, stop, body, shots }, at));
      },
      clearDraft,
      home: goHome,
      onError: () => setMessage("driver.saveFailed"),
    });
  };

  const closedElsewhere = !busy && !isOpenStop(stop);
  return {
    /** How the stop was closed, here or elsewhere; null while its closing can still be recorded. */
    closedAs: phase === "saved" ? savedAs : closedElsewhere ? stop.status : null,
    busy,
    gps,
    holdMs,
    message,
    setMessage,
    close,
  };
}
