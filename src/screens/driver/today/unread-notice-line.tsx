import { View } from "react-native";
import { layout, LinkButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { type UnreadNotice } from "../sharing/duty-card";
import { DutySummaryChip } from "../sharing/duty-summary-chip";

/** Tells a driver on the road that he isn't tracked yet, and opens the notice that he has to read first. */
export function UnreadNoticeLine({ notice }: { notice: UnreadNotice }) {
  const t = useT();
  return (
    <View style={layout.wrap}>
      <DutySummaryChip status="driver.duty.off" />
      <LinkButton title={t("driver.profile.notice")} onPress={notice.open} />
    </View>
  );
}
