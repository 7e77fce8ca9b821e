/*
 * Keeps one person's unsent replies as a single JSON record under a key that ends in their
 * subject; writes are chained, and reading sifts out entries that don't have the form of a draft.
 */
import { createChain } from "../../../async/chain";
import { type KvStore } from "../../../services/sql/key-value";

/** Replies not sent yet, by task. */
export type TaskDrafts = Readonly<Record<string, string>>;

/**
 * Lowering this also discards longer drafts already stored, the next time they are read.
 */
export const DRAFT_TEXT_MAX = 4_000;

const TASK_ID = /^[\da-f-]{36}$/i;

export type TaskDraftStore = ReturnType<typeof createTaskDraftStore>;

export function createTaskDraftStore(kv: KvStore, subject: string) {
  const key = `work:reply-drafts:${subject}`;
  const inOrder = createChain();
  return {
    load: async (): Promise<TaskDrafts> => {
      const stored = await kv.get(key);
      return stored ? keepDrafts(JSON.parse(stored)) : {};
    },
    /** Stores the drafts as they are now, even if earlier writes come first. */
    save: (drafts: TaskDrafts): Promise<void> => {
      const text = JSON.stringify(drafts);
      return inOrder(() => kv.set(key, text));
    },
  };
}

function keepDrafts(stored: unknown): TaskDrafts {
  // In JavaScript null has the type "object" too, so it needs a check of its own.
  if (stored === null || typeof stored !== "object" || Array.isArray(stored)) return {};
  const isDraft = ([id, text]: [string, unknown]) =>
    TASK_ID.test(id) && typeof text === "string" && text.length <= DRAFT_TEXT_MAX;
  return Object.fromEntries(Object.entries(stored).filter(isDraft));
}
