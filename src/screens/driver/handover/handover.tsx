import { useState } from "react";
import { isOpenStop, isOpenTrip } from "../../../driver/trips";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { TripRoute, type TripRouteValues } from "../driver-route";
import { goBack } from "../navigation";
import { Deliver } from "./deliver";
import { Fail } from "./fail";

/** Closes one stop: delivered, or not. */
export function HandoverScreen() {
  const t = useT();
  return <TripRoute title={t("driver.handover.title")}>{(values) => <Gate {...values} />}</TripRoute>;
}

function Gate({ runtime, state, trip, stop, mode }: TripRouteValues) {
  const t = useT();
  // The form stays for as long as the screen does: its own save closes the stop.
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
