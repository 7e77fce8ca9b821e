import { useDialler } from "../dial";
import { DialFailure } from "../dial-failure";
import { AdaptedText, LinkButton } from "../kit";
import { useT } from "../theme/i18n";
import { DriverPanel } from "./driver-panel";

export function EmergencyPanel({ close }: { close(): void }) {
  const t = useT();
  const { failedNumber, dial } = useDialler();
  return (
    <DriverPanel title={t("driver.help.contacts")} close={close} accessibilityViewIsModal>
      <LinkButton title={t("driver.safety.emergency911")} onPress={() => void dial("tel:911")} />
      {failedNumber === "911" && <DialFailure number={failedNumber} />}
      <LinkButton title={t("driver.safety.ambulance997")} onPress={() => void dial("tel:997")} />
      {failedNumber === "997" && <DialFailure number={failedNumber} />}
      <AdaptedText tone="muted">{t("driver.safety.emergencyRegions")}</AdaptedText>
    </DriverPanel>
  );
}
