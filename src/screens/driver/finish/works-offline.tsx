import { IconChip } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

export function WorksOffline() {
  const t = useT();
  return (
    <IconChip
      icon="cloud"
      label={t("driver.finish.offline")}
      title={t("driver.sheet.finishOffline.title")}
      body={t("driver.sheet.finishOffline.body")}
    />
  );
}
