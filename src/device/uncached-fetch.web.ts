/**
 * Requests without a cache, by the browser's own switch, since servers of other addresses would have to allow the
 * header.
 */
export const uncachedFetch: typeof fetch = (address, init) => fetch(address, { ...init, cache: "no-store" });
