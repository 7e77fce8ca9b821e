import { type ReactNode, useEffect, useMemo, useSyncExternalStore } from "react";
import { useCore } from "../core";
import { AuthContext } from "./auth-context";

/** Tells everything below who is signed in. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const { session } = useCore();
  useEffect(() => session.start(), [session]);
  const state = useSyncExternalStore(session.subscribe, session.getState, session.getState);
  const auth = useMemo(() => {
    const { signInWithTokens, signInWithStub, signOut } = session;
    return { ...state, signInWithTokens, signInWithStub, signOut };
  }, [session, state]);
  return <AuthContext.Provider value={auth}>{children}</AuthContext.Provider>;
}
