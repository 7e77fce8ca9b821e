import { useCallback, useState } from "react";
import { tracking } from "../../../tracking";
import { type SafetyQueueCounts } from "../../../tracking/base/safety-queue-report";
import { Button } from "../../../ui/button";
import { useT } from "../../../ui/i18n";
import { T, Toggle } from "../../../ui/kit";
import { type PolledRead } from "../../../ui/polling";
import { usePolling } from "../../../ui/use-polling";
import { Explained } from "./explained";
import { type TripSharing } from "./use-trip-sharing";

const READ_MS = 5_000;

interface TripSafetyProps {
  subject: string;
  sharing: TripSharing;
  /** Asks for consent first. */
  onTurnOn(): void;
}

/** Driving safety on a trip that is shared by itself, for test drivers. */
export function TripSafety({ subject, sharing, onTurnOn }: TripSafetyProps) {
  const t = useT();
  const counts = useSafetyCounts(subject);
  const { grant, withSafety, busy } = sharing;
  return (
    <>
      {counts && <SafetyUploads counts={counts} />}
      {!grant && (
        <>
          <Explained title={t("driver.safety.summary")} body={t("driver.safety.disclosure")}>
            <T size="sm" tone="muted">
              {t("driver.safety.disclosure.line")}
            </T>
          </Explained>
          <Toggle
            label={t("driver.safety.summary")}
            value={withSafety}
            disabled={busy}
            onChange={(on) => (on ? onTurnOn() : sharing.setWithSafety(false))}
          />
        </>
      )}
      {grant?.safetyVersion === 1 && (
        <Button
          title={t("driver.safety.test")}
          variant="secondary"
          disabled={busy}
          onPress={() => void sharing.testCrash()}
        />
      )}
    </>
  );
}

function SafetyUploads({ counts: { waiting, held } }: { counts: SafetyQueueCounts }) {
  const t = useT();
  if (held === 0) return <T size="sm">{t("driver.safety.queueCount", { count: waiting })}</T>;
  return (
    <Explained title={t("driver.safety.queue.title")} body={t("driver.sheet.safetyUploads.body")}>
      <T size="sm">{t("driver.safety.queue.heldCount", { waiting, held })}</T>
    </Explained>
  );
}

/** Null while they can't be told. */
function useSafetyCounts(subject: string): SafetyQueueCounts | null {
  const [counts, setCounts] = useState<SafetyQueueCounts | null>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const next = await tracking.safetyQueueCounts(subject).catch(() => null);
      if (isCurrent()) setCounts(next);
    },
    [subject],
  );
  usePolling(read, READ_MS);
  return counts;
}
