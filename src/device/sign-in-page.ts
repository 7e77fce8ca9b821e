import { makeRedirectUri } from "expo-auth-session";
import { openAuthSessionAsync } from "expo-web-browser";
import { ignore } from "../async/ignore";
import { config } from "../config";

export const AUTH_REDIRECT_PATH = "auth";

/** Where the identity service sends the user back to. */
export const authRedirectUri = () => makeRedirectUri({ scheme: config.scheme, path: AUTH_REDIRECT_PATH });

let logoutPage: Promise<unknown> = Promise.resolve();

/**
 * Settles when the sign-out page is closed. The sign-in waits for that, since a phone shows one page of the identity
 * service at a time.
 */
export const logoutPageClosed = () => logoutPage.catch(ignore);

export function openLogoutPage(): Promise<unknown> {
  const { domain, clientId } = config.cognito;
  const back = authRedirectUri();
  const page = `${domain}/logout?client_id=${encodeURIComponent(clientId)}&logout_uri=${encodeURIComponent(back)}`;
  // Opened in the app's own task, the page leaves no entry among the recent apps.
  logoutPage = openAuthSessionAsync(page, back, { createTask: false });
  return logoutPage;
}
