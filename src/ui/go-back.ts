import { router } from "expo-router";

/**
 * Goes back to the page below, and to `home` only if there is none, since a second copy of a page would keep the same
 * work and bring old entries back.
 */
export function goBackOr(home: "/" | "/deliveries"): void {
  if (router.canGoBack()) router.back();
  else router.replace(home);
}
