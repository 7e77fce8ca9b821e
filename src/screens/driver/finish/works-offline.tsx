import { useT } from "../../../ui/i18n";
import { OfflineChip } from "../offline-chip";

export function WorksOffline() {
  const t = useT();
  return (
    <OfflineChip
      label={t("driver.finish.offline")}
      title={t("driver.sheet.finishOffline.title")}
      body={t("driver.sheet.finishOffline.body")}
    />
  );
}
