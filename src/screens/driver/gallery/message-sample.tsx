import { type ReactNode } from "react";
import { type TranslationKey } from "../../../i18n/en";
import { AdaptedText, Button, Card, LinkButton, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { ErrorBanner } from "../driver-notices";
import { FinishQueueStatus } from "../finish/finish-queue-status";
import { TodayTripsEmpty } from "../today/today-trips-empty";
import { type Scene, type ShowScene } from "./scenes";

const HELP: readonly TranslationKey[] = [
  "driver.safety.call",
  "driver.safety.emergency911",
  "driver.safety.ambulance997",
];

type MessageScene = Extract<
  Scene,
  `driver.no${string}` | "driver.offline" | "driver.loadError" | "driver.crash.title" | "driver.help.contacts"
>;

/** The messages that are shown in place of a day that can't be shown. */
export function MessageSample({ scene, show }: { scene: MessageScene; show: ShowScene }) {
  const t = useT();
  const refresh = async () => show("driver.load.heading");
  const contents: Record<MessageScene, ReactNode> = {
    "driver.noTrips.title": <TodayTripsEmpty cached refresh={refresh} />,
    "driver.noCache.title": <TodayTripsEmpty cached={false} refresh={refresh} />,
    "driver.offline": (
      <>
        <Notice>{t("driver.offline")}</Notice>
        <Card>
          <FinishQueueStatus queued={{ steps: 2, photos: 1 }} pendingSafety={3} />
        </Card>
      </>
    ),
    "driver.loadError": (
      <>
        <ErrorBanner message="driver.loadError" />
        <Button title={t("driver.refresh")} onPress={() => void refresh()} />
      </>
    ),
    "driver.crash.title": (
      <Card>
        <AdaptedText heading size="lg" weight="700">
          {t("driver.crash.title")}
        </AdaptedText>
        <ErrorBanner message="driver.crash.body" />
        <Button title={t("driver.crash.retry")} onPress={() => void refresh()} />
        <LinkButton title={t("driver.crash.home")} onPress={() => show(null)} />
      </Card>
    ),
    "driver.help.contacts": (
      <Card>
        {HELP.map((line) => (
          <AdaptedText key={line}>{t(line)}</AdaptedText>
        ))}
      </Card>
    ),
  };
  return contents[scene];
}
