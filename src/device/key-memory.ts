import { type SecureStorePort } from "./secure-store";

/**
 * A key store that is asked once for each entry. Phones take long to look, position sharing looks every second, and
 * nobody but the app writes there.
 */
export function createKeyMemory(store: SecureStorePort): SecureStorePort {
  const known = new Map<string, string | null>();
  /** Rises when a write begins and when it ends: what was read meanwhile may be the former value. */
  let writes = 0;

  async function write(key: string, value: string | null, put: () => Promise<void>): Promise<void> {
    writes += 1;
    try {
      await put();
      known.set(key, value);
    } catch (error) {
      // After a failed write the entry may have changed all the same, so it will be read again.
      known.delete(key);
      throw error;
    } finally {
      writes += 1;
    }
  }

  return {
    isAvailable: store.isAvailable,
    get: async (key) => {
      const value = known.get(key);
      if (value !== undefined) return value;
      const before = writes;
      const found = await store.get(key);
      if (writes === before) known.set(key, found);
      return found;
    },
    set: (key, value, protection) => write(key, value, () => store.set(key, value, protection)),
    delete: (key) => write(key, null, () => store.delete(key)),
  };
}
