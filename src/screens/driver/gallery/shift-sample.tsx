import { type ReactNode } from "react";
import { AdaptedText, Button, Card, Notice, SwipeConfirm } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { DriverDisclosure } from "../sharing/disclosures";
import { type Scene, type ShowScene } from "./scenes";

interface ShiftSampleProps {
  scene: Extract<Scene, `driver.duty.${string}`>;
  show: ShowScene;
}

export function ShiftSample({ scene, show }: ShiftSampleProps) {
  const t = useT();
  const end = (
    <SwipeConfirm
      title={t("driver.duty.end")}
      swipeLabel={t("driver.duty.swipeEnd")}
      onConfirm={() => show("driver.duty.off")}
    />
  );
  const contents: Record<ShiftSampleProps["scene"], ReactNode> = {
    "driver.duty.read": (
      <>
        <DriverDisclosure kind="duty" />
        <Button title={t("driver.duty.read")} onPress={() => show("driver.duty.off")} />
        <Notice>{t("driver.duty.off")}</Notice>
      </>
    ),
    "driver.duty.off": (
      <>
        <Notice>{t("driver.duty.off")}</Notice>
        <Button title={t("driver.duty.start")} variant="secondary" onPress={() => show("driver.duty.on")} />
      </>
    ),
    "driver.duty.on": (
      <>
        <Notice tone="success">{t("driver.duty.on")}</Notice>
        {end}
      </>
    ),
    "driver.duty.trackingOff": (
      <>
        <Notice tone="danger">{t("driver.duty.trackingOff")}</Notice>
        <Notice tone="danger">{t("driver.recovery.location_stale")}</Notice>
        <Button title={t("driver.recovery.action.restart")} onPress={() => show("driver.duty.on")} />
        {end}
      </>
    ),
  };
  return (
    <Card>
      <AdaptedText heading size="lg" weight="700">
        {t("driver.duty.title")}
      </AdaptedText>
      {contents[scene]}
    </Card>
  );
}
