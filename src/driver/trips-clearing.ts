import { createChain } from "../async/chain";
import { ignore } from "../async/ignore";
import { type Database } from "../device/database";
import { clearTripsCache } from "../services/platform/trips-cache";
import { type Secure } from "../services/sign-in/secure";

export type TripsClearing = ReturnType<typeof createTripsClearing>;

/**
 * Clears the stored trips when their driver signs out. A full disk keeps them, and steps that leave from then on
 * would later show as open: the key store remembers that the trips are still to be cleared.
 */
export function createTripsClearing(deps: {
  getDb: () => Promise<Database>;
  secure: Pick<Secure, "read" | "writeSecure">;
}) {
  const { getDb, secure } = deps;
  const inOrder = createChain();
  /** Whether trips are still to be cleared; null until the key store was asked. */
  let isDue: boolean | null = null;

  const note = (value: string | null) => secure.writeSecure("tripsToClear", value).catch(ignore);

  async function finish(): Promise<void> {
    isDue ??= (await secure.read("tripsToClear")) !== null;
    if (!isDue) return;
    await clearTripsCache(await getDb());
    isDue = false;
    await note(null);
  }

  return {
    /** Fails as long as the trips can't be cleared. */
    clear: () =>
      inOrder(async () => {
        isDue = true;
        await note("yes");
        await finish();
      }),
    /** To be awaited before the stored trips are read or written; fails while they are still to be cleared. */
    finish: () => inOrder(finish),
  };
}
