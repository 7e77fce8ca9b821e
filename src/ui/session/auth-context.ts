import { createContext, useContext } from "react";
import { type SessionKeeper, type SessionState } from "../../core/session-keeper";

export type Auth = SessionState & Pick<SessionKeeper, "signInWithTokens" | "signInWithStub" | "signOut">;

export const AuthContext = createContext<Auth | null>(null);

export function useAuth(): Auth {
  const auth = useContext(AuthContext);
  if (!auth) throw new Error("useAuth must be used inside <AuthProvider>");
  return auth;
}
