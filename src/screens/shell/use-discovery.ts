import { type DiscoveryDocument, fetchDiscoveryAsync } from "expo-auth-session";
import { useCallback, useState } from "react";
import { withTimeLimit } from "../../async/time-limit";
import { phone } from "../../device/phone";
import { SIGN_IN_TIMEOUT_MS } from "../../services/sign-in/endpoints";
import { usePolling } from "../../ui/use-polling";

const RETRY_MS = 5_000;

/** Where the identity service takes sign-ins. Null until it has answered: the phone may have no signal yet. */
export function useDiscovery(authority: string): DiscoveryDocument | null {
  const [discovery, setDiscovery] = useState<DiscoveryDocument | null>(null);
  const discover = useCallback(async () => {
    const ask = () => fetchDiscoveryAsync(authority);
    const found = await withTimeLimit(phone.clock, SIGN_IN_TIMEOUT_MS, ask);
    // Some networks answer with a page of their own first.
    if (found.authorizationEndpoint && found.tokenEndpoint) setDiscovery(found);
  }, [authority]);
  usePolling(discover, RETRY_MS, discovery === null);
  return discovery;
}
