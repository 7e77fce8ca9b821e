import { memo, useEffect, useEffectEvent, useState } from "react";
import { useCore } from "../../../ui/core";
import { DutyCard, type DutyCardProps } from "./duty-card";
import { type DutySummary } from "./duty-summary-chip";
import { SharingRecovery } from "./sharing-recovery";
import { TrackingCard } from "./tracking-card";

interface DriverSharingProps extends DutyCardProps {
  /** Whether the driver shares by duty, not trip by trip; undefined while the server's answer doesn't say. */
  pilot?: boolean;
  /** Whether to offer the card on which a driver who shares trip by trip can share this trip. */
  legacyCard?: boolean;
}

/**
 * The card for the way in which this driver shares the truck's position: for a whole shift, or trip by trip. The card
 * isn't drawn again while only a countdown moves.
 */
export const DriverSharing = memo(function DriverSharing(props: DriverSharingProps) {
  return <SharingChoice key={props.subject} {...props} />;
});

function SharingChoice({ pilot, legacyCard = false, ...props }: DriverSharingProps) {
  const { subject, trip, onDutyChange } = props;
  const { byDuty, retry } = useDutyPilot(subject, pilot);
  const report = useEffectEvent((summary: DutySummary) => onDutyChange?.(summary));
  useEffect(() => {
    // The duty card reports the state of the shift by itself.
    if (byDuty !== true) report(byDuty === "unavailable" ? "driver.summary.dutyUnknown" : byDuty);
  }, [byDuty]);

  if (byDuty === true) return <DutyCard {...props} />;
  if (byDuty === false) return legacyCard && trip ? <TrackingCard trip={trip} /> : null;
  return <SharingRecovery subject={subject} checking={byDuty === null} onRetry={retry} />;
}

/** Finds out whether the driver shares by duty; `byDuty` is null until that is known. */
function useDutyPilot(subject: string, known: boolean | undefined) {
  const { tracking } = useCore();
  const [answer, setAnswer] = useState<boolean | "unavailable" | null>(null);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (known !== undefined) return;
    let current = true;
    const take = (found: boolean | "unavailable") => {
      if (current) setAnswer(found);
    };
    tracking.isDutyPilot(subject).then(take, () => take("unavailable"));
    return () => {
      current = false;
    };
  }, [tracking, subject, known, attempt]);

  const retry = () => {
    setAnswer(null);
    setAttempt((count) => count + 1);
  };
  return { byDuty: known ?? answer, retry };
}
