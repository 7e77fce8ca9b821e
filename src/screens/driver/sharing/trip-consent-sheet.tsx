/*
 * Shows a bottom sheet with the disclosure for one kind of sharing and two buttons, agree and
 * cancel. The kind picks the title and the agree label from a table and is passed on to the
 * disclosure, so the three match. The sheet keeps no state: its parent decides when it is mounted
 * and acts on consent or closing.
 */
import { type TranslationKey } from "../../../i18n/en";
import { BottomSheet, Button } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { type DisclosureKind, DriverDisclosure } from "./disclosures";

/**
 * Without "duty" the table below needs no texts for it, while a new kind of disclosure fails to
 * compile until it has some.
 */
export type TripConsent = Exclude<DisclosureKind, "duty">;

const TEXTS: Record<TripConsent, { title: TranslationKey; agree: TranslationKey }> = {
  trip: { title: "driver.tracking.title", agree: "driver.tracking.start" },
  wall: { title: "driver.tracking.title", agree: "driver.tracking.wallStart" },
  safety: { title: "driver.safety.summary", agree: "driver.safety.turnOn" },
};

interface TripConsentSheetProps {
  kind: TripConsent;
  busy: boolean;
  onAgree(): void;
  onClose(): void;
}

/** Tells the driver what will be shared, and asks for his consent before anything is. */
export function TripConsentSheet({ kind, busy, onAgree, onClose }: TripConsentSheetProps) {
  const t = useT();
  const { title, agree } = TEXTS[kind];
  // Only agreeing is blocked while busy; the driver can still cancel.
  const choices = (
    <>
      <Button title={t(agree)} disabled={busy} onPress={onAgree} />
      <Button title={t("common.cancel")} variant="secondary" onPress={onClose} />
    </>
  );
  return (
    <BottomSheet fullHeight visible title={t(title)} onClose={onClose} footer={choices}>
      <DriverDisclosure kind={kind} />
    </BottomSheet>
  );
}
