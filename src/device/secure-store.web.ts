import { type SecureStorePort } from "./secure-store";

/**
 * A browser has no key store. For development the entries live as long as the tab, so that a reload is a
 * restart and not a sign-out; entries without protection are no secrets and stay longer.
 */
export const secureStore: SecureStorePort = {
  isAvailable: async () => true,
  get: async (key) => sessionStorage.getItem(key) ?? localStorage.getItem(key),
  set: async (key, value, protection) =>
    (protection === "default" ? localStorage : sessionStorage).setItem(key, value),
  delete: async (key) => {
    sessionStorage.removeItem(key);
    localStorage.removeItem(key);
  },
};
