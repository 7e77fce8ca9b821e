/*
 * Says in one bold line whether steps or photos wait to be sent, and adds a second line about
 * driving measurements if there is something to tell.
 */
import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { nothingWaitingText, type PendingSafety, pendingSafetyText } from "../sync/queue-text";

interface FinishQueueStatusProps {
  queued: { steps: number; photos: number };
  /** Whether an empty queue means that all was sent. */
  canReportSent?: boolean;
  pendingSafety: PendingSafety;
}

export function FinishQueueStatus({ queued, canReportSent = true, pendingSafety }: FinishQueueStatusProps) {
  const t = useT();
  // Photos count by themselves: 0 steps and 2 photos still make the queue a waiting one.
  const isWaiting = queued.steps + queued.photos > 0;
  const safety = pendingSafetyText(t, pendingSafety);
  return (
    <>
      <AdaptedText weight="700">
        {isWaiting ? t("driver.sync.waiting", queued) : nothingWaitingText(t, canReportSent, pendingSafety)}
      </AdaptedText>
      {safety !== null && <AdaptedText>{safety}</AdaptedText>}
    </>
  );
}
