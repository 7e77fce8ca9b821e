import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { useIsFocused } from "expo-router";
import { View } from "react-native";
import { driverRecordName } from "../../i18n/display";
import { company } from "../../services/config";
import { useBusy } from "../../ui/busy";
import { Button } from "../../ui/button";
import { useDialler } from "../../ui/dial";
import { useI18n } from "../../ui/i18n";
import { layout, T } from "../../ui/kit";
import { InfoButton } from "../../ui/sheets";
import { telUrl } from "../../ui/tel-url";
import { crashDispatchUrl, dispatchPhone } from "./logic/links";
import { useDispatchContact, useDispatchMode } from "./use-dispatch-contact";

interface TripDispatchActionsProps {
  subject: string;
  /** Only while the trip is in progress. */
  trip: string | null;
  /** The answer that the trip came with. */
  day: Pick<DriverTrips, "dispatchPhone" | "dispatchDutyRequired"> | null | undefined;
}

/** Calls the dispatcher on duty; where there is none to call, or the call fails, the emergency numbers. */
export function TripDispatchActions({ subject, trip, day }: TripDispatchActionsProps) {
  const { t, locale } = useI18n();
  const focused = useIsFocused();
  const byDuty = useDispatchMode(subject, day?.dispatchDutyRequired) !== false;
  const { contact, resolveForCall } = useDispatchContact(subject, focused && byDuty ? trip : null);
  const { failedNumber, dial } = useDialler();
  const { busy: calling, run } = useBusy();

  const urlFor = (phone: string | null | undefined) => crashDispatchUrl(phone, day?.dispatchPhone);
  const url = byDuty
    ? urlFor(contact?.phone)
    : telUrl(dispatchPhone(company.dispatchPhone, day?.dispatchPhone));
  if (!url && !(byDuty && trip)) return null;

  const callDispatch = async () => {
    const current = byDuty ? urlFor((await resolveForCall())?.phone) : url;
    if (current) await dial(current);
  };
  const name = contact?.name || contact?.nameEn ? driverRecordName(contact, locale) : "";
  const failed = [url?.replace("tel:", ""), "911", "997"].find((number) => number === failedNumber);
  return (
    <View style={layout.stack}>
      {url || calling ? (
        <Button
          disabled={calling}
          title={name ? t("driver.safety.callNamed", { name }) : t("driver.callDispatch")}
          variant="secondary"
          onPress={() => void run(callDispatch)}
        />
      ) : (
        <T>{t("driver.safety.noDispatch")}</T>
      )}
      {byDuty && (!url || failed) && <EmergencyCalls dial={dial} />}
      {failed && (
        <View role="alert">
          <T tone="danger">{t("driver.safety.dialFailed", { number: failed })}</T>
        </View>
      )}
    </View>
  );
}

function EmergencyCalls({ dial }: { dial(url: string): Promise<void> }) {
  const { t } = useI18n();
  return (
    <>
      <Button
        title={t("driver.safety.emergency911")}
        variant="secondary"
        onPress={() => void dial("tel:911")}
      />
      <Button
        title={t("driver.safety.ambulance997")}
        variant="secondary"
        onPress={() => void dial("tel:997")}
      />
      <InfoButton title={t("driver.safety.emergencyNumbers")} body={t("driver.safety.emergencyRegions")} />
    </>
  );
}
