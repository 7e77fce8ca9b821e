import { createKeyMemory } from "./key-memory";
import { createSimulatedPhone } from "./simulated/phone";

test("the key store is asked once for each entry, and anew after a write that failed or came in between", async () => {
  const store = createSimulatedPhone().restart().secureStore;
  await store.set("language", "ur", "default");
  const asked: string[] = [];
  let writeFails = false;
  let meanwhile = async () => {};
  const memory = createKeyMemory({
    ...store,
    get: async (key) => {
      asked.push(key);
      const value = await store.get(key);
      await meanwhile();
      return value;
    },
    set: async (...entry) => {
      await store.set(...entry);
      if (writeFails) throw new Error("busy");
    },
  });
  const read = () => memory.get("language");
  const write = (value: string) => memory.set("language", value, "default");

  expect([await read(), await read()]).toEqual(["ur", "ur"]);
  await write("bn");
  expect(await read()).toBe("bn");
  await memory.delete("language");
  expect(await read()).toBeNull();
  expect(asked).toHaveLength(1);

  writeFails = true;
  await expect(write("en")).rejects.toThrow("busy");
  expect(await read()).toBe("en");

  await expect(write("en")).rejects.toThrow("busy");
  writeFails = false;
  meanwhile = () => write("ar");
  await read();
  expect(await read()).toBe("ar");
});
