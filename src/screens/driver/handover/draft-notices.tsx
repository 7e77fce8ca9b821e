import { Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface DraftNoticesProps {
  /** Whether the form holds what the driver entered on an earlier visit. */
  restored: boolean;
  storageOk: boolean;
}

export function DraftNotices({ restored, storageOk }: DraftNoticesProps) {
  const t = useT();
  return (
    <>
      {!storageOk && <Notice tone="danger">{t("driver.handover.noStorage")}</Notice>}
      {restored && <Notice tone="primary">{t("driver.handover.draftRestored")}</Notice>}
    </>
  );
}
