/**
 * HTTPS, or plain HTTP to this very machine, where the development platform runs: nobody can listen in on
 * either. A name that only begins like the machine's own, or stands before an "@", is somebody else's.
 */
export function isSecureAddress(address: unknown): address is string {
  return typeof address === "string" && (HTTPS.test(address) || LOOPBACK.test(address));
}

const HTTPS = /^https:\/\/[^/\s]/i;
const LOOPBACK = /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?([/?#]|$)/i;
