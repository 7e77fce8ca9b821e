import { View } from "react-native";
import { useDialler } from "../dial";
import { AdaptedText, LinkButton } from "../kit";
import { useT } from "../theme/i18n";
import { DriverPanel } from "./driver-panel";

export function EmergencyPanel({ close }: { close(): void }) {
  const t = useT();
  const { failedNumber, dial } = useDialler();
  return (
    <DriverPanel title={t("driver.help.contacts")} close={close} accessibilityViewIsModal>
      <LinkButton title={t("driver.safety.emergency911")} onPress={() => void dial("tel:911")} />
      <LinkButton title={t("driver.safety.ambulance997")} onPress={() => void dial("tel:997")} />
      <AdaptedText tone="muted">{t("driver.safety.emergencyRegions")}</AdaptedText>
      {failedNumber !== null && (
        <View role="alert">
          <AdaptedText tone="danger">{t("driver.safety.dialFailed", { number: failedNumber })}</AdaptedText>
        </View>
      )}
    </DriverPanel>
  );
}
