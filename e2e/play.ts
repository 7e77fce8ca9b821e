import assert from "node:assert/strict";
import { test } from "node:test";
import { type OpenApp, openApp, type OpenOptions } from "./app";

/** For one story, also on a busy machine: one that takes longer hangs. */
const TIME_LIMIT_MS = 600_000;

/** How many files expo-sqlite makes for its database in a browser. */
const DATABASE_FILES = 6;

/** Tests a story with an app of its own, in which the page has nothing to complain about. */
export function play(name: string, story: (app: OpenApp) => Promise<void>, options?: OpenOptions): void {
  test(name, { timeout: TIME_LIMIT_MS }, async () => {
    const app = await openApp(options);
    try {
      await hasDatabase(app);
      await story(app);
      assert.deepEqual(app.complaints, []);
    } finally {
      await app.close();
    }
  });
}

/**
 * Waits until the browser's database has all its files. It makes them only at its first start, which the sign-in
 * doesn't wait for, so a database whose page was left before would be unable to write.
 */
async function hasDatabase({ page }: OpenApp): Promise<void> {
  await page.evaluate(async (count) => {
    const root = await navigator.storage.getDirectory();
    for (let found = 0; found < count;) {
      await new Promise((resolve) => setTimeout(resolve, 20));
      const folder = await root.getDirectoryHandle("expo-sqlite").catch(() => null);
      const files = folder?.keys();
      for (found = 0; files && !(await files.next()).done;) found++;
    }
  }, DATABASE_FILES);
}

/** Takes back the complaints that hold these words, since the test has caused them on purpose. */
export function forgive(app: OpenApp, words: string): void {
  const others = app.complaints.filter((complaint) => !complaint.includes(words));
  app.complaints.splice(0, Infinity, ...others);
}
