import { DriverScreen } from "../../ui/frame/driver-screen";
import { useGalleryAccess } from "../../ui/session/gallery-access";
import { useT } from "../../ui/theme/i18n";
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
