/*
 * Copies the built package into an empty temporary folder, links it there under its own name, and
 * then runs and type-checks a small import of it. Each check is made twice, with and without the
 * `source` condition, which a project sets to read its own sources.
 */
import assert from "node:assert/strict";
import { execFileSync } from "node:child_process";
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { test } from "node:test";

test("a packed copy works for Node and TypeScript, also where a project reads sources of its own", () => {
  const elsewhere = mkdtempSync(join(tmpdir(), "packed-"));
  // A process that exits with a non-zero code makes `execFileSync` throw, so a run fails the test
  // even where its output isn't compared.
  const run = (...args: string[]) =>
    execFileSync(process.execPath, args, { cwd: elsewhere, encoding: "utf8" }).trim();
  try {
    for (const part of ["dist", "package.json"]) {
      cpSync(`domain/${part}`, join(elsewhere, "domain", part), { recursive: true });
    }
    mkdirSync(join(elsewhere, "node_modules/@tarvo"), { recursive: true });
    // `resolve` makes the target absolute, since a relative one would be looked up from the
    // temporary folder.
    symlinkSync(resolve("node_modules/zod"), join(elsewhere, "node_modules/zod"), "junction");
    symlinkSync(join(elsewhere, "domain"), join(elsewhere, "node_modules/@tarvo/domain"), "junction");
    writeFileSync(
      join(elsewhere, "use.mts"),
      'import { formatSar } from "@tarvo/domain/foundation";\nexport const price: string = formatSar(5, "en");\n',
    );

    const use = 'import { formatSar } from "@tarvo/domain/foundation"; console.log(formatSar(5, "en"));';
    assert.equal(run("--input-type=module", "--eval", use), "SAR 5.00");
    assert.equal(run("--conditions=source", "--input-type=module", "--eval", use), "SAR 5.00");
    const compile = [resolve("node_modules/typescript/bin/tsc"), "--noEmit", "--strict", "use.mts"];
    // No assertion is needed: a type error gives `tsc` a non-zero exit code.
    run(...compile, "--module", "nodenext");
    run(...compile, "--module", "esnext", "--moduleResolution", "bundler", "--customConditions", "source");
  } finally {
    rmSync(elsewhere, { recursive: true, force: true });
  }
});
