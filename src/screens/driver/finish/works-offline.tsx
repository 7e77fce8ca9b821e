import { useT } from "../../../ui/theme/i18n";
import { MarkedChip } from "../marked-chip";

export function WorksOffline() {
  const t = useT();
  return (
    <MarkedChip
      mark="cloud"
      label={t("driver.finish.offline")}
      title={t("driver.sheet.finishOffline.title")}
      body={t("driver.sheet.finishOffline.body")}
    />
  );
}
