import { type Statements } from "../../../device/database";
import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { type DutyStart, type DutyStore } from "../../base/duty-store";
import { recordDutyTransition } from "../../base/duty-trace";

export type DutyBeginning = ReturnType<typeof createDutyBeginning>;

/** Opens duties, and takes over those of an earlier process. */
export function createDutyBeginning({ clock, getDb }: SharedDeps, store: DutyStore) {
  /** The duty that this process has begun or taken over. */
  let knownId: string | null = null;

  return {
    /** Opens a duty or moves the driver's open one to the trip. */
    begin: async (tx: Statements, start: DutyStart): Promise<void> => {
      knownId = (await store.beginDuty(tx, start)).id;
    },
    /**
     * Notes in the shift's log that the duty of an earlier process goes on; false if this process has begun the duty or
     * taken it over before.
     */
    takeOver: async ({ id, subject }: DutyRecord): Promise<boolean> => {
      if (knownId === id) return false;
      const db = await getDb();
      await db.exclusive((tx) => recordDutyTransition(tx, subject, restoredAt(clock.now())));
      knownId = id;
      return true;
    },
    forget: () => void (knownId = null),
  };
}

/** How a duty's log says that tracking went on after an interruption. */
export const restoredAt = (atMs: number) => ({ atMs, from: "on", to: "on", cause: "restore" }) as const;
