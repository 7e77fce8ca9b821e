/*
 * Runs each `ts` block of the README in a process of its own and compares its output with the
 * comment behind its `console.log`.
 */
import assert from "node:assert/strict";
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { test } from "node:test";
import { transformSync } from "esbuild";

const README = readFileSync("domain/README.md", "utf8");
const examples = [...README.matchAll(/```ts\n([\s\S]*?)```/g)].map(([, example]) => example!);

test("the README's examples run as they stand", () => {
  assert.equal(examples.length, 5);
  for (const example of examples) {
    // An example without such a comment gives undefined, which no output equals, so it fails.
    const promised = /console\.log\(.*\/\/ (.*)/.exec(example)?.[1];
    const run = ["--input-type=module", "--eval", transformSync(example, { loader: "ts" }).code];
    assert.equal(execFileSync(process.execPath, run, { encoding: "utf8" }).trim(), promised);
  }
});
