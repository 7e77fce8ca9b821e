import { DriverScreen } from "../../ui/frame/driver-screen";
import { useGalleryAccess } from "../../ui/session/gallery-access";
import { useT } from "../../ui/theme/i18n";
import { goBack } from "./navigation";
import { TrackingNoticeSections } from "./sharing/disclosures";

/** Says what the app shares about the driver, for him to read at any time. */
export function TrackingNotice() {
  const t = useT();
  // Only the test drivers have driving safety so far, and they are the ones who may open the gallery.
  const isTest = useGalleryAccess() === "allowed";
  return (
    <DriverScreen title={t("driver.profile.notice")} backLabel={t("driver.back")} onBack={goBack}>
      <TrackingNoticeSections isTest={isTest} />
    </DriverScreen>
  );
}
