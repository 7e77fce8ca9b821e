declare const process: { env: Record<string, string | undefined> };

/** Region of the hosted sign-in service. */
export const AWS_REGION = setting(() => process.env.EXPO_PUBLIC_AWS_REGION, "me-south-1");

/** The firm's own mail domain, such as "example.com"; empty when none is set. */
export const COMPANY_MAIL_DOMAIN = setting(() => process.env.EXPO_PUBLIC_COMPANY_MAIL_DOMAIN, "");

/** Bundlers put the value in place of the whole expression; a plain browser has no `process` at all. */
function setting(read: () => string | undefined, fallback: string): string {
  try {
    return read()?.trim() || fallback;
  } catch {
    return fallback;
  }
}
