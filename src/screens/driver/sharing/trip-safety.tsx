/*
 * Shows the driving-safety controls for a trip. Without a grant the driver sees a disclosure and a
 * toggle, which holds the choice that the next start will carry; with a grant of safety version 1
 * he gets a button that simulates a crash. The choice, the grant and the functions that change
 * them come in through the sharing object, and only the upload counts are read here.
 */
import { type SafetyQueueCounts } from "../../../tracking";
import { AdaptedText, Button, Toggle } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useSafetyCounts } from "../use-driving-safety";
import { Explained } from "./explained";
import { type TripSharing } from "./use-trip-sharing";

interface TripSafetyProps {
  subject: string;
  sharing: TripSharing;
  /** Called instead of turning driving safety on, since the driver must consent first. */
  onTurnOn(): void;
}

/** Driving safety on a trip that is shared on its own, not as part of a shift; for test drivers. */
export function TripSafety({ subject, sharing, onTurnOn }: TripSafetyProps) {
  const t = useT();
  const counts = useSafetyCounts(subject);
  // withSafety matters only when sharing starts, so its toggle goes away as soon as there is a
  // grant.
  const { grant, withSafety, busy } = sharing;
  return (
    <>
      {counts && <SafetyUploads counts={counts} />}
      {!grant && (
        <>
          <Explained title={t("driver.safety.summary")} body={t("driver.safety.disclosure")}>
            <AdaptedText size="sm" tone="muted">
              {t("driver.safety.disclosure.line")}
            </AdaptedText>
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
  // With waiting 3 and held 0, one plain line counts the 3. With held 2, both numbers are shown in
  // a block that also explains them.
  if (held === 0)
    return <AdaptedText size="sm">{t("driver.safety.queueCount", { count: waiting })}</AdaptedText>;
  return (
    <Explained title={t("driver.safety.queue.title")} body={t("driver.sheet.safetyUploads.body")}>
      <AdaptedText size="sm">{t("driver.safety.queue.heldCount", { waiting, held })}</AdaptedText>
    </Explained>
  );
}
