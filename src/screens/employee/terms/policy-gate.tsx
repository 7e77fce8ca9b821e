import { type ReactNode } from "react";
import { identity } from "../../../services/sign-in/identity";
import { useAuth } from "../../../ui/session/auth-context";
import { PolicyReader } from "./policy-reader";
import { ACTIVE_TERMS_VERSION } from "./policy-text";

/** Lets signed-in users work only once they have accepted the terms in force, if there are any. */
export function NativePolicyGate({ children }: { children: ReactNode }) {
  const { session } = useAuth();
  if (!ACTIVE_TERMS_VERSION || !session) return children;
  const subject = identity(session.accessToken);
  return (
    <PolicyReader key={subject} subject={subject} version={ACTIVE_TERMS_VERSION}>
      {children}
    </PolicyReader>
  );
}

/** The page on which the terms can be read and the choices changed at any time. */
export function NativePolicySettings() {
  const { session } = useAuth();
  const subject = session && identity(session.accessToken);
  return <PolicyReader key={subject} subject={subject} version={ACTIVE_TERMS_VERSION} manage />;
}
