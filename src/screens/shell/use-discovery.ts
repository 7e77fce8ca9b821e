import { type DiscoveryDocument, fetchDiscoveryAsync } from "expo-auth-session";
import { useCallback, useState } from "react";
import { fallBackTo } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { SIGN_IN_TIMEOUT_MS } from "../../services/sign-in/endpoints";
import { useCore } from "../../ui/core";
import { usePolling } from "../../ui/use-polling";

const RETRY_MS = 5_000;

/**
 * Finds out where the identity service takes sign-ins. The service is asked until it answers, since the phone may have
 * no signal yet.
 */
export function useDiscovery(authority: string): DiscoveryDocument | "unreachable" | null {
  const { clock } = useCore().phone;
  const [discovery, setDiscovery] = useState<DiscoveryDocument | "unreachable" | null>(null);
  const discover = useCallback(
    async (isCurrent: () => boolean) => {
      const ask = () => fetchDiscoveryAsync(authority);
      const found = await withTimeLimit(clock, SIGN_IN_TIMEOUT_MS, ask).catch(fallBackTo(null));
      // An answer without these addresses doesn't count, since some networks first answer with a page of their own.
      if (found?.authorizationEndpoint && found.tokenEndpoint) setDiscovery(found);
      else if (isCurrent()) setDiscovery("unreachable");
    },
    [authority, clock],
  );
  usePolling(discover, RETRY_MS, discovery === null || discovery === "unreachable");
  return discovery;
}
