import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { StyleSheet, View } from "react-native";
import { waiting } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { Card, IconChip, layout, LinkButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { openDriver } from "../navigation";
import { type DutySummary, DutySummaryChip } from "../sharing/duty-summary-chip";
import { canReportSent } from "../sync/queue-text";
import { TripHeading, TripNotes } from "../trip-heading";

interface DaySummaryProps {
  trip: TripDetail | null;
  state: DriverSnapshot;
  online: boolean;
  duty: DutySummary;
}

/** The trip, the shift, the signal and what waits to be sent, at a glance. */
export function DaySummary({ trip, state, online, duty }: DaySummaryProps) {
  return (
    <Card tone="primary">
      {trip && <TripHeading trip={trip} />}
      {trip && <TripNotes notes={trip.notes} />}
      <View style={layout.wrap}>
        <DutySummaryChip status={duty} />
        <SignalChip online={online} explained={state.storageOk} />
        <View style={styles.link}>
          <SyncLink state={state} />
        </View>
      </View>
    </Card>
  );
}

function SignalChip({ online, explained }: { online: boolean; explained: boolean }) {
  const t = useT();
  if (online) return <IconChip icon="dot" label={t("driver.summary.online")} />;
  const sheet = explained && {
    title: t("driver.sheet.offline.title"),
    body: t("driver.sheet.offline.body"),
  };
  return <IconChip icon="cloud" label={t("driver.summary.offline")} {...sheet} />;
}

function SyncLink({ state }: { state: DriverSnapshot }) {
  const t = useT();
  const { steps, photos } = waiting(state.pending);
  const count = steps + photos;
  const open = () => openDriver("sync");
  if (count > 0) {
    const text = t("driver.sync.waitingCount", { count });
    const label = `${t("driver.sync.title")} · ${text}`;
    return <LinkButton title={`↑ ${text}`} accessibilityLabel={label} onPress={open} />;
  }
  return canReportSent(state) && <LinkButton title={`✓ ${t("driver.sync.allSent")}`} onPress={open} />;
}

const styles = StyleSheet.create({
  /**
   * The link is higher than it looks, so it may overlap the space around it: more of the next stop is in sight then.
   */
  link: { marginVertical: -8 },
});
