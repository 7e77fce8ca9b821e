import assert from "node:assert/strict";
import { execFileSync } from "node:child_process";
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { test } from "node:test";

test("a packed copy also works where others read sources, and the repository keeps its own", () => {
  const elsewhere = mkdtempSync(join(tmpdir(), "packed-"));
  const run = (...args: string[]) =>
    execFileSync(process.execPath, args, { cwd: elsewhere, encoding: "utf8" });
  const manifest = () => readFileSync(join(elsewhere, "domain/package.json"), "utf8");
  const packedExports = resolve("scripts/packed-exports.mjs");
  try {
    for (const part of ["dist", "package.json"]) {
      cpSync(`domain/${part}`, join(elsewhere, "domain", part), { recursive: true });
    }
    mkdirSync(join(elsewhere, "node_modules/@tarvo"), { recursive: true });
    symlinkSync(resolve("node_modules/zod"), join(elsewhere, "node_modules/zod"), "junction");
    symlinkSync(join(elsewhere, "domain"), join(elsewhere, "node_modules/@tarvo/domain"), "junction");

    const before = manifest();
    run(packedExports, "hide");
    const use = 'import { formatSar } from "@tarvo/domain/foundation"; console.log(formatSar(5, "en"));';
    assert.equal(run("--conditions=source", "--input-type=module", "--eval", use).trim(), "SAR 5.00");
    run(packedExports, "show");
    assert.equal(manifest(), before);
  } finally {
    rmSync(elsewhere, { recursive: true, force: true });
  }
});
