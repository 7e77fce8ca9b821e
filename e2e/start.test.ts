import assert from "node:assert/strict";
import { test } from "node:test";
import { openApp } from "./app";

test("the app opens and reaches the platform, with nothing to complain about", async () => {
  const app = await openApp();
  try {
    await app.page.getByText("The platform answers").waitFor();
    assert.deepEqual(app.complaints, []);
  } finally {
    await app.close();
  }
});
