import { View } from "react-native";
import { driverRecordName } from "../../../i18n/display";
import { useBusy } from "../../../ui/busy";
import { Button } from "../../../ui/button";
import { useDialler } from "../../../ui/dial";
import { useI18n } from "../../../ui/i18n";
import { T } from "../../../ui/kit";
import { crashDispatchUrl } from "../logic/links";
import { useDispatchContact } from "../use-dispatch-contact";

/** Whom a driver can call after a crash. */
export function CrashCalls({ subject, trip }: { subject: string; trip: string }) {
  const { t, locale } = useI18n();
  const { contact, resolveForCall } = useDispatchContact(subject, trip);
  const { failedNumber, dial } = useDialler();
  const { busy: calling, run } = useBusy();
  const dispatch = crashDispatchUrl(contact?.phone, null);

  const callDispatch = async () => {
    const current = crashDispatchUrl((await resolveForCall())?.phone, null);
    if (current) await dial(current);
  };
  const name = contact?.name || contact?.nameEn ? driverRecordName(contact, locale) : "";
  const failed = ["911", "997", dispatch?.replace("tel:", "")].find((number) => number === failedNumber);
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
      <T size="sm">{t("driver.safety.emergencyRegions")}</T>
      {dispatch || calling ? (
        <Button
          disabled={calling}
          title={name ? t("driver.safety.callNamed", { name }) : t("driver.safety.call")}
          variant="secondary"
          onPress={() => void run(callDispatch)}
        />
      ) : (
        <T size="sm">{t("driver.safety.noDispatch")}</T>
      )}
      {failed && (
        <View role="alert">
          <T tone="danger">{t("driver.safety.dialFailed", { number: failed })}</T>
        </View>
      )}
    </>
  );
}
