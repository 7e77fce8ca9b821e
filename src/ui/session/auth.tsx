import { type ReactNode, useEffect, useMemo, useSyncExternalStore } from "react";
import { session as keeper } from "../../core";
import { AuthContext } from "./auth-context";

/** Tells everything below who is signed in. */
export function AuthProvider({ children }: { children: ReactNode }) {
  useEffect(() => keeper.start(), []);
  const state = useSyncExternalStore(keeper.subscribe, keeper.getState, keeper.getState);
  const auth = useMemo(() => {
    const { signInWithTokens, signInWithStub, signOut } = keeper;
    return { ...state, signInWithTokens, signInWithStub, signOut };
  }, [state]);
  return <AuthContext.Provider value={auth}>{children}</AuthContext.Provider>;
}
