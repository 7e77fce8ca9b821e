import assert from "node:assert/strict";
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { test } from "node:test";

test("the README's example runs as it stands", () => {
  const [, example = ""] = /```ts\n([\s\S]*?)```/.exec(readFileSync("domain/README.md", "utf8")) ?? [];
  const promised = /console\.log\(.*\/\/ (.*)/.exec(example)?.[1];
  const run = ["--input-type=module", "--eval", example];
  assert.equal(execFileSync(process.execPath, run, { encoding: "utf8" }).trim(), promised);
});
