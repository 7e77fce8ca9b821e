/**
 * Android would keep every answer on disk, where it outlives the sign-out, and may hand it to whoever asks for
 * the same address next.
 */
export const uncachedFetch: typeof fetch = (address, init) => {
  const headers = new Headers(init?.headers);
  headers.set("Cache-Control", "no-store");
  return fetch(address, { ...init, headers });
};
