import { deleteItemAsync } from "expo-secure-store";
import { secureStore } from "./secure-store";

/** The phone's entries, named as Expo names them, and its broken encryption keys. */
const mockEntries = new Map<string, string>();
const mockBroken = new Set<string>();

jest.mock("expo-secure-store", () => {
  const nameOf = (key: string, { keychainService = "key_v1" }) => `${keychainService}-${key}`;
  const encryption = ({ keychainService = "key_v1" }) => {
    if (mockBroken.has(keychainService)) throw new Error("The key is broken");
  };
  return {
    getItemAsync: async (key: string, options = {}) => {
      const value = mockEntries.get(nameOf(key, options));
      if (value !== undefined) encryption(options);
      return value ?? null;
    },
    setItemAsync: async (key: string, value: string, options = {}) => {
      encryption(options);
      mockEntries.set(nameOf(key, options), value);
    },
    deleteItemAsync: jest.fn(async (key: string, options = {}) => {
      mockEntries.delete(nameOf(key, options));
      // The disk takes its time.
      await new Promise(setImmediate);
    }),
  };
});

beforeEach(() => {
  mockEntries.clear();
  mockBroken.clear();
});

test("a phone whose encryption key an update has broken keeps the next sign-in all the same", async () => {
  const { get, set } = secureStore;
  await set("token", "first", "whileUnlocked");
  mockBroken.add("key_v1");
  await expect(get("token")).rejects.toThrow();
  await set("token", "second", "whileUnlocked");
  expect(await get("token")).toBe("second");
  mockBroken.clear();
  await set("token", "third", "whileUnlocked");
  expect(await get("token")).toBe("third");
  expect([...mockEntries.values()]).toEqual(["third"]);
  jest.mocked(deleteItemAsync).mockRejectedValueOnce(new Error("The disk is full"));
  await set("token", "fourth", "whileUnlocked");
});

test("a deletion takes both keys' entries, but nothing that is written while it lasts", async () => {
  mockEntries.set("key_v1-token", "old").set("second-token", "older");
  mockBroken.add("key_v1");
  const deleted = secureStore.delete("token");
  expect(mockEntries.size).toBe(0);
  await secureStore.set("token", "new", "whileUnlocked");
  await deleted;
  expect(await secureStore.get("token")).toBe("new");
});
