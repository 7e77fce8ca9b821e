/*
 * Shows a button that asks for a diagnostic report and, below it, how the last press went. A press
 * moves the state to sending, which disables the button until the promise settles as queued or
 * failed. Either result lets the driver press again.
 */
import { useState } from "react";
import { useCore } from "../../../ui/core";
import { AdaptedText, Button } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

/** Sends a report on how the phone is doing, for somebody who helps the driver by telephone. */
export function SendDiagnostics({ subject }: { subject: string }) {
  const t = useT();
  const { diagnostics } = useCore().tracking;
  const [state, setState] = useState<"idle" | "sending" | "queued" | "failed">("idle");
  const send = () => {
    setState("sending");
    // Both outcomes are handled in one call, so a rejection becomes the failed state.
    diagnostics.sendFieldDiagnostics(subject, "manual").then(
      () => setState("queued"),
      () => setState("failed"),
    );
  };
  return (
    <>
      <Button
        title={t("driver.diagnostics.send")}
        variant="secondary"
        disabled={state === "sending"}
        onPress={send}
      />
      {state === "queued" && <AdaptedText size="sm">{t("driver.diagnostics.queued")}</AdaptedText>}
      {state === "failed" && (
        <AdaptedText size="sm" tone="danger">
          {t("driver.diagnostics.failed")}
        </AdaptedText>
      )}
    </>
  );
}
