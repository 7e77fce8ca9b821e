import { type ReactNode } from "react";
import { AdaptedText, Card, Confirm, LargeButton, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { FinishQueueStatus } from "../finish/finish-queue-status";
import { FinishTiles } from "../finish/finish-tiles";
import { WorksOffline } from "../finish/works-offline";
import { type PendingSafety } from "../sync/queue-text";
import { type Scene, type ShowScene } from "./scenes";

type FinishScene = Extract<
  Scene,
  `driver.finish.${string}` | "driver.safety.olderSummary" | "driver.trip.finished"
>;

const FACTS = { meters: 12_300, events: 2, speeding_ms: 60_000 };

export function FinishSample({ scene, show }: { scene: FinishScene; show: ShowScene }) {
  const t = useT();
  const isOlder = scene === "driver.safety.olderSummary";
  const isFinished = scene === "driver.trip.finished";
  const pendingSafety: PendingSafety = isOlder ? null : isFinished ? 0 : 1;
  const finish = (
    <LargeButton title={t("driver.trip.finish")} onPress={() => show("driver.finish.confirmTitle")} />
  );
  const endings: Record<FinishScene, ReactNode> = {
    "driver.finish.title": finish,
    "driver.safety.olderSummary": finish,
    "driver.finish.waitUndo": (
      <>
        <Notice>{t("driver.finish.waitUndo")}</Notice>
        <LargeButton title={t("driver.trip.finish")} disabled onPress={() => undefined} />
      </>
    ),
    "driver.finish.confirmTitle": (
      <Confirm
        title={t("driver.finish.confirmTitle")}
        body={t("driver.finish.open", { count: 1 })}
        confirmLabel={t("driver.trip.finish")}
        cancelLabel={t("driver.keepWorking")}
        danger
        onConfirm={() => show("driver.trip.finished")}
        onCancel={() => show("driver.finish.title")}
      />
    ),
    "driver.trip.finished": <LargeButton title={t("driver.done")} onPress={() => show(null)} />,
  };
  return (
    <>
      {isFinished && <Notice tone="success">{t("driver.trip.finished")}</Notice>}
      <FinishTiles safety={{ older: isOlder, facts: FACTS }} showSafety delivered={2} failed={1} />
      <Card>
        <AdaptedText>{`${t("driver.finish.stillOpen")} · 1`}</AdaptedText>
      </Card>
      <Card>
        <FinishQueueStatus
          queued={isFinished ? { steps: 0, photos: 0 } : { steps: 2, photos: 1 }}
          pendingSafety={pendingSafety}
        />
        <WorksOffline />
      </Card>
      {endings[scene]}
    </>
  );
}
