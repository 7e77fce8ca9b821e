import { type Role } from "@tarvo/domain/foundation/roles";
import { createContext, useContext } from "react";
import { type TokenSet } from "../../services/sign-in/secure";

/** Who is signed in on this phone. */
export interface Session {
  /** "stub" is the development sign-in. */
  mode: "cognito" | "stub";
  accessToken: string;
  /** May be empty: the account then has no known role. */
  roles: readonly Role[];
  /** The mail address or name shown to the user. */
  subject: string | null;
}

export interface Auth {
  /** "loading" until the stored tokens have been read once. */
  status: "loading" | "signedIn" | "signedOut";
  session: Session | null;
  /** The session stays on show, but its sign-in has ended: nothing is sent until the next one. */
  signInEnded: boolean;
  signInWithTokens(tokens: TokenSet): Promise<void>;
  signInWithStub(role: Role): Promise<void>;
  signOut(): Promise<void>;
}

export const AuthContext = createContext<Auth | null>(null);

export function useAuth(): Auth {
  const auth = useContext(AuthContext);
  if (!auth) throw new Error("useAuth must be used inside <AuthProvider>");
  return auth;
}
