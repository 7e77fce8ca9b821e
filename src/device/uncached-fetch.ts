/**
 * Requests without a cache and without cookies. Android's usual client would keep every answer on disk, where it
 * outlives the sign-out, and might hand it to whoever asks for the same address next. It would also load a whole
 * browser at the first request, to look for cookies. `modules/connection` prevents both for the libraries' own
 * requests, too.
 */
export const uncachedFetch: typeof fetch = (address, init) => {
  const headers = new Headers(init?.headers);
  headers.set("Cache-Control", "no-store");
  return fetch(address, { ...init, headers, credentials: "omit" });
};
