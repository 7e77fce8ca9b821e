/**
 * Settings fixed when the app is built, from the environment (see .env.example). Metro puts the values in
 * place of `process.env.EXPO_PUBLIC_…`, so each must be written out.
 */
export const config = {
  apiBaseUrl: address(process.env.EXPO_PUBLIC_API_URL),
  webUrl: address(process.env.EXPO_PUBLIC_WEB_URL),
  authMode: process.env.EXPO_PUBLIC_AUTH_MODE === "stub" ? ("stub" as const) : ("cognito" as const),
  cognito: {
    authority: address(process.env.EXPO_PUBLIC_AUTH_AUTHORITY),
    clientId: process.env.EXPO_PUBLIC_AUTH_CLIENT_ID ?? "",
    domain: address(process.env.EXPO_PUBLIC_AUTH_DOMAIN),
  },
  scheme: "kelto",
};

export type Config = typeof config;

/** Where the company itself is found. Without an address the app offers no way there. */
export const company = {
  /** Origin of the API in production. */
  productionApi: address(process.env.EXPO_PUBLIC_PRODUCTION_API_URL),
  /** The web workspaces lie below it, one host each. */
  webDomain: process.env.EXPO_PUBLIC_WEB_DOMAIN ?? "",
  mailbox: address(process.env.EXPO_PUBLIC_MAILBOX_URL),
  /** The number of the dispatch desk, where it is the same every day. */
  dispatchPhone: (process.env.EXPO_PUBLIC_DISPATCH_PHONE ?? "").trim(),
  /** Mail address and name of the data protection officer. */
  privacyMail: process.env.EXPO_PUBLIC_PRIVACY_MAIL || "privacy@velmora.example",
  privacyOfficer: process.env.EXPO_PUBLIC_PRIVACY_OFFICER ?? "",
};

export function isCognitoConfigured({ cognito }: Pick<Config, "cognito"> = config): boolean {
  return cognito.authority !== "" && cognito.clientId !== "";
}

/** Whether the API has a usable address, since without one a sign-in would lead to pages that find nothing. */
export function isApiConfigured({ apiBaseUrl }: Pick<Config, "apiBaseUrl"> = config): boolean {
  return /^https?:\/\/[^/\s]+/i.test(apiBaseUrl);
}

/** An address without trailing slashes. In a browser "/" means the server that the page came from. */
function address(value = ""): string {
  const page = (globalThis as { location?: { origin?: string } }).location?.origin ?? "";
  return (value.startsWith("/") ? page + value : value).replace(/\/+$/, "");
}
