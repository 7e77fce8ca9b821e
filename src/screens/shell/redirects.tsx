import { Redirect, useFocusEffect } from "expo-router";
import { maybeCompleteAuthSession } from "expo-web-browser";
import { useCallback } from "react";
import { goBackOr } from "../../ui/go-back";
import { useAuth } from "../../ui/session/auth-context";
import { workspaceTabs } from "./edition";

/** Leads a user who opens the app to his own tab, or to the sign-in. */
export function Home() {
  const { status, session } = useAuth();
  if (status !== "signedIn") return <Redirect href="/sign-in" />;
  const [tab] = workspaceTabs(session?.roles ?? []);
  return tab ? <Redirect href={`/${tab}`} /> : null;
}

// In a browser the sign-in runs in a window of its own, which lands on the route below and hands its result over.
maybeCompleteAuthSession();

/**
 * The page to which the identity service returns. On a phone it goes back to the page that opened the service and takes
 * the result, since a new page would hide how the sign-in goes on.
 */
export function AuthRedirect() {
  const leave = useCallback(() => goBackOr("/"), []);
  useFocusEffect(leave);
  return null;
}

export const ReturnToFieldEntry = () => <Redirect href="/" />;
