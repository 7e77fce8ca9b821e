import { StyleSheet, View } from "react-native";
import { useBusy } from "../../../ui/busy";
import { AdaptedText, layout, LinkButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { type Help } from "../sharing/duty-card";
import { type WhyUntracked } from "../sharing/duty-tracking";
import { recoveryKind } from "../sharing/recovery";

/** Tells a driver why he isn't tracked, beside the one button that helps. */
export function UntrackedLine({ why, onHelp }: { why: WhyUntracked; onHelp: Help }) {
  const t = useT();
  const { busy, run } = useBusy();
  const [reason, action] = textsOf(why);
  return (
    <View style={layout.wrap}>
      <AdaptedText size="sm" weight="600" style={[layout.rest, styles.reason]}>
        {t(reason)}
      </AdaptedText>
      <LinkButton title={t(action)} busy={busy} onPress={() => void run(async () => onHelp(why))} />
    </View>
  );
}

function textsOf(why: WhyUntracked) {
  if (why === "notice") return ["driver.duty.off", "driver.profile.notice"] as const;
  if (why === "start") return ["driver.duty.off", "driver.duty.start"] as const;
  return [`driver.recovery.${why}`, `driver.recovery.action.${recoveryKind(why)}`] as const;
}

const styles = StyleSheet.create({
  /** Narrow enough to stay beside the button unless the letters are large. */
  reason: { flexBasis: 96 },
});
