import * as SecureStore from "expo-secure-store";

/** When an entry can be read. Only "default" entries may ever leave this phone. */
export type Protection = "default" | "whileUnlocked" | "afterFirstUnlock";

export interface SecureStorePort {
  isAvailable(): Promise<boolean>;
  get(key: string): Promise<string | null>;
  set(key: string, value: string, protection: Protection): Promise<void>;
  delete(key: string): Promise<void>;
}

const options: Record<Protection, SecureStore.SecureStoreOptions> = {
  default: {},
  whileUnlocked: { keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY },
  afterFirstUnlock: { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY },
};

export const secureStore: SecureStorePort = {
  isAvailable: () => SecureStore.isAvailableAsync(),
  get: (key) => SecureStore.getItemAsync(key),
  set: (key, value, protection) => SecureStore.setItemAsync(key, value, options[protection]),
  delete: (key) => SecureStore.deleteItemAsync(key),
};
