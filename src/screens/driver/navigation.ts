import { router } from "expo-router";
import { sameTap, type Tap } from "../../ui/double-tap";
import { goBackOr } from "../../ui/go-back";

export const HOME = "/deliveries";

export type DriverScreenName =
  "trip" | "load" | "handover" | "finish" | "sync" | "tracking-notice" | "gallery";

export interface DriverParams {
  trip?: string;
  stop?: string;
  mode?: "deliver" | "fail";
}

/** The last tap that opened a screen. */
let lastTap: Tap | null = null;

/** Opens a screen once, even if the driver taps twice. */
export function openDriver(screen: DriverScreenName, params: DriverParams = {}): void {
  const key = [screen, params.trip, params.stop, params.mode].join("|");
  const now = Date.now();
  const repeated = sameTap(lastTap, key, now);
  lastTap = { key, at: now };
  if (repeated) return;
  router.push({ pathname: `/driver/${screen}`, params: { ...params } });
}

export function goHome(): void {
  if (router.canDismiss()) router.dismissAll();
  else router.replace(HOME);
}

export const goBack = (): void => goBackOr(HOME);
