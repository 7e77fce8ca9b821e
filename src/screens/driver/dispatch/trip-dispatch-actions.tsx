import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { useIsFocused } from "expo-router";
import { View } from "react-native";
import { company } from "../../../config";
import { useDialler } from "../../../ui/dial";
import { DialFailure } from "../../../ui/dial-failure";
import { Button, InfoButton, layout, Opened } from "../../../ui/kit";
import { telUrl } from "../../../ui/tel-url";
import { useT } from "../../../ui/theme/i18n";
import { dispatchPhone } from "../stop/links";
import { DispatchButton, EmergencyButtons, useDispatchCalls } from "./dispatch-calls";
import { useDispatchMode } from "./use-dispatch-contact";

interface TripDispatchActionsProps {
  subject: string;
  /** The trip's id while it is in progress, else null. */
  trip: string | null;
  /** The server's answer for the day, which the trip is part of. */
  day: Pick<DriverTrips, "dispatchPhone" | "dispatchDutyRequired"> | null | undefined;
}

/** Calls dispatch: whoever is on duty for the trip, or the one number that the day has for all. */
export function TripDispatchActions({ subject, trip, day }: TripDispatchActionsProps) {
  const byDuty = useDispatchMode(subject, day?.dispatchDutyRequired) !== false;
  const phone = day?.dispatchPhone ?? null;
  return byDuty ? (
    <DutyDispatch subject={subject} trip={trip} phone={phone} />
  ) : (
    <DayDispatch url={telUrl(dispatchPhone(company.dispatchPhone, phone))} />
  );
}

interface DutyDispatchProps extends Pick<TripDispatchActionsProps, "subject" | "trip"> {
  /** The number to call when no dispatcher is known to be on duty. */
  phone: string | null;
}

/**
 * Calls the dispatcher on duty. The emergency numbers appear below when there is nobody to call or a call has failed.
 */
function DutyDispatch({ subject, trip, phone }: DutyDispatchProps) {
  const t = useT();
  const focused = useIsFocused();
  const calls = useDispatchCalls(subject, focused ? trip : null, phone);
  if (!calls.canCall && !trip) return null;
  const emergency = (
    <>
      <EmergencyButtons {...calls} />
      <InfoButton title={t("driver.safety.emergencyNumbers")} body={t("driver.safety.emergencyRegions")} />
    </>
  );
  return (
    <View style={layout.stack}>
      <DispatchButton {...calls} />
      {!calls.canCall && emergency}
      {calls.canCall && calls.failed && <Opened style={layout.stack}>{emergency}</Opened>}
    </View>
  );
}

function DayDispatch({ url }: { url: string | null }) {
  const t = useT();
  const { failedNumber, dial } = useDialler();
  if (!url) return null;
  return (
    <View style={layout.stack}>
      <Button title={t("driver.callDispatch")} variant="secondary" onPress={() => void dial(url)} />
      {failedNumber !== null && <DialFailure number={failedNumber} />}
    </View>
  );
}
