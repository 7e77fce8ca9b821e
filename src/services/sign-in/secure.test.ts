/*
 * Checks that `createSecure` keeps tokens and the dispatch contact consistent when the key store
 * fails, is missing or is cleared. The tests wrap the simulated phone's store, replacing single
 * methods with failing ones, and read back through the same interface or straight from
 * `phone.secure`.
 */
import { createSimulatedPhone } from "../../device/simulated/phone";
import { createSecure } from "./secure";

const tokens = { accessToken: "access", idToken: "id", refreshToken: "refresh" };

test("tokens survive a restart, and a set without a refresh token leaves none behind", async () => {
  const phone = createSimulatedPhone();
  const secure = createSecure(phone.restart().secureStore);
  await secure.writeTokens(tokens);
  // Null must remove the earlier value, not leave it in place.
  await secure.writeTokens({ ...tokens, idToken: null, refreshToken: null });
  const restarted = createSecure(phone.restart().secureStore);
  expect(await restarted.readTokens()).toEqual({ accessToken: "access", idToken: null, refreshToken: null });
  // Without an access token there is no set at all, whatever else is stored.
  await restarted.writeSecure("accessToken", null);
  expect(await restarted.readTokens()).toBeNull();
});

test("a key store that fails once signs nobody out", async () => {
  const store = createSimulatedPhone().restart().secureStore;
  let failures = 0;
  // Only the very first `get` rejects, whichever key it asks for.
  const get = (key: string) => (failures++ === 0 ? Promise.reject(new Error("busy")) : store.get(key));
  const secure = createSecure({ ...store, get });
  await secure.writeTokens(tokens);
  expect(await secure.readTokens()).toEqual(tokens);
});

test("tokens that can't all be read at the moment don't pass for a sign-in that can't be renewed", async () => {
  const phone = createSimulatedPhone();
  const store = phone.restart().secureStore;
  let busy = true;
  const secure = createSecure({
    ...store,
    get: (key) => (busy && key.endsWith("refreshToken") ? Promise.reject(new Error("busy")) : store.get(key)),
  });
  await secure.writeTokens(tokens);
  // A set with a null refresh token would look like one that was refused, and the renewal would
  // end the sign-in. So the whole set reads as null until the store answers again.
  expect([await secure.readTokens(), await secure.readSecure("refreshToken")]).toEqual([null, null]);
  busy = false;
  expect(await secure.readTokens()).toEqual(tokens);
});

test("a clear deletes all it can before it reports a failure, and later writes go on", async () => {
  const phone = createSimulatedPhone();
  const store = phone.restart().secureStore;
  const secure = createSecure({
    ...store,
    delete: (key) => (key.endsWith("accessToken") ? Promise.reject(new Error("locked")) : store.delete(key)),
  });
  await secure.writeTokens(tokens);
  await secure.storeDispatchContact("contact", secure.dispatchContactGeneration());
  await expect(secure.clearTokens()).rejects.toThrow("locked");
  // Only the value whose deletion failed remains; the other tokens and the contact are gone.
  expect([...phone.secure.values()]).toEqual(["access"]);
  await secure.writeTokens(tokens);
  expect(await secure.readTokens()).toEqual(tokens);
});

test("a dispatch contact fetched before a clear is never stored after it", async () => {
  const phone = createSimulatedPhone();
  const secure = createSecure(phone.restart().secureStore);
  const fetchedFor = secure.dispatchContactGeneration();
  const queued = secure.storeDispatchContact("queued before", fetchedFor);
  // Nothing is awaited before the late store is called, so the calls overlap. What counts is that
  // `fetchedFor` was taken before the clear.
  const cleared = [secure.clearTokens(), secure.clearDispatchContact()];
  const late = secure.storeDispatchContact("fetched before", fetchedFor);
  await Promise.all([queued, ...cleared, late]);
  expect(await secure.readSecure("dispatchContact")).toBeNull();
  await secure.storeDispatchContact("new", secure.dispatchContactGeneration());
  expect(await secure.readSecure("dispatchContact")).toBe("new");
});

test("without a key store the values last as long as the app", async () => {
  const phone = createSimulatedPhone();
  const isAvailable = () => Promise.reject(new Error("no key store"));
  const secure = createSecure({ ...phone.restart().secureStore, isAvailable });
  await secure.writeTokens(tokens);
  expect(await secure.readTokens()).toEqual(tokens);
  await secure.clearTokens();
  expect(await secure.readTokens()).toBeNull();
  // The values were held in memory and never reached the phone's store.
  expect(phone.secure.size).toBe(0);
});
