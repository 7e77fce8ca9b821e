import { createChain } from "../../async/chain";
import { fallBackTo, ignore } from "../../async/ignore";
import { type Protection, type SecureStorePort } from "../../device/secure-store";

const ENTRIES = {
  accessToken: { key: "kelto.auth.accessToken", protection: "whileUnlocked" },
  idToken: { key: "kelto.auth.idToken", protection: "whileUnlocked" },
  refreshToken: { key: "kelto.auth.refreshToken", protection: "whileUnlocked" },
  signInRequest: { key: "kelto.auth.request", protection: "whileUnlocked" },
  locale: { key: "kelto.locale", protection: "default" },
  theme: { key: "tarvo.appearance", protection: "default" },
  dispatchContact: { key: "tarvo.driver.dispatchContact", protection: "whileUnlocked" },
  tripsToClear: { key: "tarvo.driver.tripsToClear", protection: "default" },
} as const satisfies Record<string, { key: string; protection: Protection }>;

export type SecureName = keyof typeof ENTRIES;

/** A development sign-in has neither an id token nor a refresh token. */
export interface TokenSet {
  accessToken: string;
  idToken: string | null;
  refreshToken: string | null;
}

export type Secure = ReturnType<typeof createSecure>;

/**
 * The only access to the sign-in, the preferences and the dispatch contact in the phone's key store. Tracking keeps its
 * consent marker there by itself.
 */
export function createSecure(store: SecureStorePort) {
  /** Stands in for a key store that this phone lacks, until the app ends. */
  const memory = new Map<string, string>();
  const inTokenOrder = createChain();
  const inContactOrder = createChain();
  let contactGeneration = 0;
  let available: Promise<boolean> | null = null;
  const isAvailable = () => (available ??= store.isAvailable().catch(fallBackTo(false)));

  /** Reads an entry. Fails when the key store does, while `readSecure` then returns null. */
  async function read(name: SecureName): Promise<string | null> {
    const { key } = ENTRIES[name];
    if (!(await isAvailable())) return memory.get(key) ?? null;
    // Tries twice, since a busy key store fails now and then, and a sign-in or a shift could end with that.
    const ask = () => store.get(key);
    return ask().catch(ask);
  }

  const readSecure = (name: SecureName) => read(name).catch(fallBackTo(null));

  async function writeSecure(name: SecureName, value: string | null): Promise<void> {
    const { key, protection } = ENTRIES[name];
    if (await isAvailable()) {
      await (value === null ? store.delete(key) : store.set(key, value, protection));
    } else if (value === null) memory.delete(key);
    else memory.set(key, value);
  }

  async function readTokens(): Promise<TokenSet | null> {
    try {
      const [accessToken, idToken, refreshToken] = await Promise.all([
        read("accessToken"),
        read("idToken"),
        read("refreshToken"),
      ]);
      return accessToken === null ? null : { accessToken, idToken, refreshToken };
    } catch (error) {
      ignore(error);
      // Returns no tokens at all, since a part of a set would look like a sign-in that has ended, and be cleared for
      // good.
      return null;
    }
  }

  /**
   * Writes and clears of the tokens take turns. `isDue` is asked when this write's turn has come, so that a
   * late renewal can't bring back what a sign-out or another sign-in has replaced.
   */
  function writeTokens(tokens: TokenSet, isDue: () => Promise<boolean> = async () => true): Promise<void> {
    return inTokenOrder(async () => {
      if (await isDue()) await putTokens(tokens);
    });
  }

  function clearTokens(): Promise<void> {
    const noTokens = { accessToken: null, idToken: null, refreshToken: null };
    return finishAll([inTokenOrder(() => putTokens(noTokens)), clearDispatchContact()]);
  }

  function putTokens(tokens: Record<keyof TokenSet, string | null>): Promise<void> {
    return finishAll([
      writeSecure("accessToken", tokens.accessToken),
      writeSecure("idToken", tokens.idToken),
      writeSecure("refreshToken", tokens.refreshToken),
    ]);
  }

  /** The generation to note before a contact is fetched, and to hand to `storeDispatchContact` with the contact. */
  const dispatchContactGeneration = () => contactGeneration;

  /** Writes nothing if the contact was cleared since `generation`, since the new contact may be another driver's. */
  function storeDispatchContact(value: string | null, generation: number): Promise<void> {
    return inContactOrder(async () => {
      if (generation === contactGeneration) await writeSecure("dispatchContact", value);
    });
  }

  function clearDispatchContact(): Promise<void> {
    contactGeneration += 1;
    return storeDispatchContact(null, contactGeneration);
  }

  return {
    read,
    readSecure,
    writeSecure,
    readTokens,
    writeTokens,
    clearTokens,
    dispatchContactGeneration,
    storeDispatchContact,
    clearDispatchContact,
  };
}

/** Lets every step end before it reports the first failure. */
async function finishAll(steps: Promise<void>[]): Promise<void> {
  await Promise.allSettled(steps);
  await Promise.all(steps);
}
