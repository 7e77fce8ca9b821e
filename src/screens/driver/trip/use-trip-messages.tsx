import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { isOpenTrip, orderOf } from "../../../driver/trips";
import { LinkButton, NoticeStack, type StackedNotice, TapShield } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useT } from "../../../ui/theme/i18n";
import { useSyncNotices } from "../driver-notices";
import { type DriverRouteValues } from "../driver-route";
import { openDriver } from "../navigation";

interface Shown extends Pick<DriverRouteValues, "runtime" | "state"> {
  trip: TripDetail | null;
  /** When the trips on show were loaded; epoch ms. */
  savedAt: number | undefined;
  showWaiting?: boolean;
}

/**
 * What a page with trips tells of loading, saving and sending. Dangers belong between the page and its footer, where
 * they are in sight at every step; what is calm belongs on the page's top.
 */
export function useTripMessages({ runtime, state, trip, savedAt, showWaiting }: Shown) {
  const t = useT();
  const { signOut } = useAuth();
  const notices = useSyncNotices({
    state,
    savedAt: savedAt ?? null,
    showWaiting,
    onOpen: () => openDriver("sync"),
    onSignIn: () => void signOut(),
    onRetry: () => void runtime.refresh(true),
    onClose: () => void runtime.closeDamage(),
  });
  if (trip?.loadOrderChanged && isOpenTrip(trip) && state.readOrders[trip.id] !== orderOf(trip)) {
    const close = <LinkButton title={t("common.close")} onPress={() => void runtime.closeOrder(trip)} />;
    notices.push({ key: "reordered", tone: "danger", label: t("driver.trip.reordered"), action: close });
  }
  // Once a message is closed, the link of another one may take its place and get the second half of a double tap.
  const stackOf = (chosen: StackedNotice[]) =>
    chosen.length > 0 && (
      <TapShield key="trip" topic={chosen.map(({ key }) => key).join()}>
        <NoticeStack notices={chosen} />
      </TapShield>
    );
  return {
    dangers: stackOf(notices.filter(({ tone }) => tone === "danger")),
    calm: stackOf(notices.filter(({ tone }) => tone !== "danger")),
  };
}
