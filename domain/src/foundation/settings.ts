declare const process: { env: Record<string, string | undefined> };

/** Region of the hosted sign-in service, from `EXPO_PUBLIC_AWS_REGION`. */
export const AWS_REGION = setting(() => process.env.EXPO_PUBLIC_AWS_REGION, "me-south-1");

/** The firm's own mail domain, such as "example.com", from `EXPO_PUBLIC_COMPANY_MAIL_DOMAIN`; empty when not set. */
export const COMPANY_MAIL_DOMAIN = setting(() => process.env.EXPO_PUBLIC_COMPANY_MAIL_DOMAIN, "");

/**
 * Hosts of short links, which people send without "https://": of shared map places, of the shortener above it, of
 * chats, and of any link. From `EXPO_PUBLIC_SHORT_LINK_HOSTS`, with spaces between them.
 */
export const SHORT_LINK_HOSTS = setting(
  () => process.env.EXPO_PUBLIC_SHORT_LINK_HOSTS,
  "maps.app.goo.gl goo.gl wa.me bit.ly",
).split(/\s+/);

/** Where item videos are watched, from `EXPO_PUBLIC_VIDEO_HOST`. */
export const VIDEO_HOST = setting(() => process.env.EXPO_PUBLIC_VIDEO_HOST, "www.youtube.com");

/** Where the video service keeps its thumbnails, from `EXPO_PUBLIC_VIDEO_THUMBNAIL_HOSTS`, with spaces between them. */
export const VIDEO_THUMBNAIL_HOSTS = setting(
  () => process.env.EXPO_PUBLIC_VIDEO_THUMBNAIL_HOSTS,
  "i.ytimg.com img.youtube.com",
).split(/\s+/);

/** Any one of the hosts, for use inside a regular expression. */
export const hostPattern = (hosts: readonly string[]): string =>
  `(?:${hosts.map((host) => host.replaceAll(".", "\\.")).join("|")})`;

/** Bundlers put the value in place of the whole expression; a plain browser has no `process` at all. */
function setting(read: () => string | undefined, fallback: string): string {
  try {
    return read()?.trim() || fallback;
  } catch {
    return fallback;
  }
}
