import * as SecureStore from "expo-secure-store";
import { ignore } from "../async/ignore";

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

/**
 * The encryption key for what can't be written with the usual one. Updates of Android have broken that on whole series of
 * phones, where nobody could sign in any more.
 */
const secondKey: SecureStore.SecureStoreOptions = { keychainService: "second" };

export const secureStore: SecureStorePort = {
  isAvailable: () => SecureStore.isAvailableAsync(),
  get: async (key) => (await SecureStore.getItemAsync(key)) ?? SecureStore.getItemAsync(key, secondKey),
  set: async (key, value, protection) => {
    let former = secondKey;
    try {
      await SecureStore.setItemAsync(key, value, options[protection]);
    } catch (error) {
      ignore(error);
      await SecureStore.setItemAsync(key, value, { ...options[protection], ...secondKey });
      former = {};
    }
    await SecureStore.deleteItemAsync(key, former).catch(ignore);
  },
  // Asks for both at once, since a later deletion could hit what is written next.
  delete: async (key) => {
    await Promise.all([SecureStore.deleteItemAsync(key), SecureStore.deleteItemAsync(key, secondKey)]);
  },
};
