import { type DiscoveryDocument, fetchDiscoveryAsync } from "expo-auth-session";
import { useCallback, useState } from "react";
import { fallBackTo } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { SIGN_IN_TIMEOUT_MS } from "../../services/sign-in/endpoints";
import { useCore } from "../../ui/core";
import { usePolling } from "../../ui/use-polling";

const RETRY_MS = 5_000;

/** Where the identity service takes sign-ins. The phone may have no signal yet: it is asked until it answers. */
export function useDiscovery(authority: string): DiscoveryDocument | "unreachable" | null {
  const { clock } = useCore().phone;
  const [discovery, setDiscovery] = useState<DiscoveryDocument | "unreachable" | null>(null);
  const discover = useCallback(
    async (isCurrent: () => boolean) => {
      const ask = () => fetchDiscoveryAsync(authority);
      const found = await withTimeLimit(clock, SIGN_IN_TIMEOUT_MS, ask).catch(fallBackTo(null));
      // An answer without these addresses is no discovery: some networks first answer with a page of their own.
      if (found?.authorizationEndpoint && found.tokenEndpoint) setDiscovery(found);
      else if (isCurrent()) setDiscovery("unreachable");
    },
    [authority, clock],
  );
  usePolling(discover, RETRY_MS, discovery === null || discovery === "unreachable");
  return discovery;
}
