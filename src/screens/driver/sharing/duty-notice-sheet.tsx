/*
 * Shows the duty notice in a full-height sheet and passes the driver's answer to
 * `duty.chooseNotice`. The sheet closes after an answer only if that call reports success;
 * otherwise it stays open and can show why saving failed.
 */
import { useBusy } from "../../../ui/busy";
import { BottomSheet, Button, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { DriverDisclosure } from "./disclosures";
import { type Duty, type NoticeChoice } from "./use-duty";

interface DutyNoticeSheetProps {
  visible: boolean;
  duty: Duty;
  onClose(): void;
}

/** The notice that a driver reads before his first shift, with the buttons for his choice about it. */
export function DutyNoticeSheet({ visible, duty, onClose }: DutyNoticeSheetProps) {
  const t = useT();
  // `saving` covers the choice made in this sheet and keeps it from being closed meanwhile. `busy`
  // belongs to the whole shift and disables both buttons.
  const { busy: saving, run } = useBusy();
  const { busy, message } = duty;
  const choose = (choice: NoticeChoice) =>
    run(async () => {
      if (await duty.chooseNotice(choice)) onClose();
    });
  const choices = (
    <>
      <Button title={t("driver.duty.read")} disabled={busy} onPress={() => void choose("read")} />
      <Button
        title={t("driver.duty.notNow")}
        variant="secondary"
        disabled={busy}
        onPress={() => void choose("not_now")}
      />
    </>
  );
  return (
    <BottomSheet
      fullHeight
      visible={visible}
      title={t("driver.profile.notice")}
      onClose={() => !saving && onClose()}
      footer={choices}
    >
      <DriverDisclosure kind="duty" />
      {(message === "driver.saveFailed" || message === "driver.duty.choiceFull") && (
        <Notice tone="danger">{t(message)}</Notice>
      )}
    </BottomSheet>
  );
}
