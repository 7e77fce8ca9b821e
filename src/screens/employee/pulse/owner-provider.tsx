import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from "react";
import { type ApiClient } from "../../../services/platform/api-client";
import { useCore } from "../../../ui/core";
import { useAuth } from "../../../ui/session/auth-context";
import { ownerClient } from "./owner-client";
import { createOwnerPulse, type OwnerPulseState } from "./owner-pulse";

interface Owner extends OwnerPulseState {
  /** The client for requests, also for those of the pages of single items. */
  client: ApiClient;
  refresh(): Promise<void>;
  /** Tries again after a long wait for the database. */
  retryWarmup(): void;
}

const OwnerContext = createContext<Owner | null>(null);

export function useOwner(): Owner {
  const owner = useContext(OwnerContext);
  if (!owner) throw new Error("OwnerProvider is required");
  return owner;
}

/**
 * The business overview of the signed-in owner; to be made afresh for each user and set of roles. It is there for pages
 * that show owners their business: the field edition has none.
 */
export function OwnerProvider({ children }: { children: ReactNode }) {
  const { phone, services } = useCore();
  const { signOut } = useAuth();
  const [pulse] = useState(() => {
    const { config, accessToken } = services;
    const { clock, fetch: fetchImpl } = phone;
    const request = { baseUrl: config.apiBaseUrl, getToken: accessToken, clock, fetchImpl };
    return createOwnerPulse({ client: ownerClient(request, signOut), phone });
  });
  useEffect(() => pulse.mount(), [pulse]);
  const state = useSyncExternalStore(pulse.subscribe, pulse.getState);
  const owner = useMemo(() => {
    const { client, refresh, retryWarmup } = pulse;
    return { ...state, client, refresh, retryWarmup };
  }, [pulse, state]);
  return <OwnerContext value={owner}>{children}</OwnerContext>;
}
