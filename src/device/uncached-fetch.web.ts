/** By the browser's own switch: servers elsewhere would have to allow the header. */
export const uncachedFetch: typeof fetch = (address, init) => fetch(address, { ...init, cache: "no-store" });
