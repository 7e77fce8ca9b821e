import { DriverScreen } from "../../ui/driver-screen";
import { useGalleryAccess } from "../../ui/gallery-access";
import { useT } from "../../ui/i18n";
import { goBack } from "./navigation";
import { TrackingNoticeSections } from "./sharing/disclosures";

/** What the app shares about the driver, to read at any time. */
export function TrackingNotice() {
  const t = useT();
  // Like the gallery, driving safety is still with the test drivers.
  const isTest = useGalleryAccess() === "allowed";
  return (
    <DriverScreen title={t("driver.profile.notice")} backLabel={t("driver.back")} onBack={goBack}>
      <TrackingNoticeSections isTest={isTest} />
    </DriverScreen>
  );
}
