import { useState } from "react";
import { isOpenStop, isOpenTrip } from "../../../driver/trips";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { TripRoute, type TripRouteValues } from "../driver-route";
import { goBack } from "../navigation";
import { Deliver } from "./deliver";
import { Fail } from "./fail";

/** The form that closes one stop as delivered or as failed. */
export function HandoverScreen() {
  const t = useT();
  return <TripRoute title={t("driver.handover.title")}>{(values) => <Gate {...values} />}</TripRoute>;
}

function Gate({ runtime, state, trip, stop, mode }: TripRouteValues) {
  const t = useT();
  // Looked up once, when the screen opens, since the form's own save closes the stop while the form is still shown.
  const [isOpen] = useState(stop !== null && isOpenStop(stop) && isOpenTrip(trip));
  if (isOpen && stop) {
    return mode === "fail" ? (
      <Fail runtime={runtime} state={state} trip={trip} stop={stop} />
    ) : (
      <Deliver runtime={runtime} trip={trip} stop={stop} />
    );
  }
  const title = t(mode === "fail" ? "driver.failure.title" : "driver.handover.title");
  return (
    <DriverScreen title={title} backLabel={t("driver.back")} onBack={goBack}>
      <Notice>{t("driver.handover.closed")}</Notice>
    </DriverScreen>
  );
}
