import { useState } from "react";
import { View } from "react-native";
import { ignore } from "../../../async/ignore";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { AdaptedText, Button, Card, layout, Opened, Spoken } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface DayAvailabilityProps {
  subject: string;
  date: string;
  /** The answer that dispatch has; null if there is none. */
  available: boolean | null;
  dutyEnded: boolean;
  online: boolean;
  refresh(): Promise<unknown>;
}

/**
 * Asks whether the driver takes deliveries on a day. The answer is sent at once or not at all, since dispatch plans
 * with it.
 */
export function DayAvailability({
  subject,
  date,
  available,
  dutyEnded,
  online,
  refresh,
}: DayAvailabilityProps) {
  const { scopedApi } = useCore().services;
  const t = useT();
  const { busy, run } = useBusy();
  const [failed, setFailed] = useState(false);

  const save = async (answer: boolean) => {
    setFailed(false);
    try {
      await scopedApi(subject).setAvailability(date, answer);
    } catch (error) {
      ignore(error);
      return setFailed(true);
    }
    // A failed refresh is no error here, since the answer is saved by now.
    await refresh().catch(ignore);
  };
  const button = (answer: boolean) => (
    <View style={layout.rest}>
      <Button
        title={t(answer ? "driver.availability.yes" : "driver.availability.no")}
        selected={answer === available}
        disabled={!online || busy || answer === available || (answer && dutyEnded)}
        onPress={() => void run(() => save(answer))}
      />
    </View>
  );
  return (
    <Card>
      <AdaptedText size="sm" weight="600">
        {t("driver.availability.title", { date })}
      </AdaptedText>
      <View role="radiogroup" style={layout.wrap}>
        {button(true)}
        {button(false)}
      </View>
      {dutyEnded && (
        <AdaptedText size="sm" tone="muted">
          {t("driver.availability.ended")}
        </AdaptedText>
      )}
      {failed && (
        <Opened>
          <Spoken urgent>
            <AdaptedText size="sm" tone="danger">
              {t("driver.availability.error")}
            </AdaptedText>
          </Spoken>
        </Opened>
      )}
    </Card>
  );
}
