/**
 * Whether a photo may be sent to an address: over HTTPS, or over plain HTTP to the host of an API that runs on
 * plain HTTP itself. Read by hand, since the URL classes of React Native and Node find different hosts.
 */
export function uploadAllowed(address: string, apiBaseUrl?: string | null): boolean {
  const target = parseAddress(address);
  if (target?.scheme !== "http") return target?.scheme === "https";
  const api = parseAddress(apiBaseUrl ?? "");
  return api?.scheme === "http" && api.host === target.host;
}

function parseAddress(address: string): { scheme: string; host: string } | null {
  const [, scheme, authority] = /^([a-z][a-z0-9+.-]*):\/\/([^/?#]*)/i.exec(address) ?? [];
  if (!scheme || !authority || /[\\\s]/.test(address)) return null;
  const place = authority.slice(authority.lastIndexOf("@") + 1).toLowerCase();
  const host = /^\[[^\]]*\]/.exec(place)?.[0] ?? place.replace(/:\d+$/, "");
  return host ? { scheme: scheme.toLowerCase(), host } : null;
}
