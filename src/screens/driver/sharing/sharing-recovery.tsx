/*
 * Offers a stop button and, once checking is over, a retry, for the time when the state of sharing
 * is unclear. Stopping goes through duty and trip in turn and counts as done only if both succeed.
 * The state then picks the notice and the buttons that stay.
 */
import { useState } from "react";
import { useCore } from "../../../ui/core";
import { Button, Card, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface SharingRecoveryProps {
  subject: string;
  /** Whether the app is still finding out how the driver shares. */
  checking?: boolean;
  onRetry(): void;
}

/** Lets a driver stop all sharing while the app doesn't know what he shares. */
export function SharingRecovery({ subject, checking = false, onRetry }: SharingRecoveryProps) {
  const t = useT();
  const { tracking } = useCore();
  // After a failure the stop button stays, so the driver can try again; only the stopped state
  // removes it.
  const [state, setState] = useState<"unknown" | "stopping" | "stopped" | "failed">("unknown");

  const stop = async () => {
    setState("stopping");
    // allSettled turns a failure into a result, so the trip is still stopped when ending the duty
    // fails.
    const [duty] = await Promise.allSettled([tracking.stopDriverDuty(subject)]);
    const [trip] = await Promise.allSettled([tracking.stopTripTracking(subject)]);
    const isStopped = duty.status === "fulfilled" && trip.status === "fulfilled";
    setState(isStopped ? "stopped" : "failed");
  };
  const stopping = state === "stopping";
  return (
    <Card>
      {state === "stopped" ? (
        <Notice tone="success">{t("driver.tracking.stopped")}</Notice>
      ) : state === "failed" ? (
        <Notice tone="danger">{t("driver.tracking.stopFailed")}</Notice>
      ) : (
        <Notice tone={checking && !stopping ? "plain" : "danger"}>
          {t(checking ? "driver.tracking.checking" : "driver.tracking.unknown")}
        </Notice>
      )}
      {state !== "stopped" && (
        <Button title={t("driver.tracking.stopAndEnd")} disabled={stopping} onPress={() => void stop()} />
      )}
      {!checking && (
        <Button title={t("common.retry")} variant="secondary" disabled={stopping} onPress={onRetry} />
      )}
    </Card>
  );
}
