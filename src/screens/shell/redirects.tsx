import { Redirect } from "expo-router";
import { maybeCompleteAuthSession } from "expo-web-browser";
import { useAuth } from "../../ui/auth-context";
import { workspaceTabs } from "./edition";

/** The way in: to the user's own tab, or to the sign-in. */
export function Home() {
  const { status, session } = useAuth();
  if (status !== "signedIn") return <Redirect href="/sign-in" />;
  const [tab] = workspaceTabs(session?.roles ?? []);
  return tab ? <Redirect href={`/${tab}`} /> : null;
}

// In a browser the sign-in runs in a window of its own, which lands on the route below and hands its result over.
maybeCompleteAuthSession();

/** Where the identity service returns to; the page that opened it takes the result. */
export const AuthRedirect = () => <Redirect href="/" />;

export const ReturnToFieldEntry = () => <Redirect href="/" />;
