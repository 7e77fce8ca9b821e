import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";

const script = resolve("scripts/install.mjs");
const inLock = {
  "": { version: "1.0.0" },
  domain: { version: "1.0.4" },
  "node_modules/domain": { resolved: "domain", link: true },
  "node_modules/zod": { version: "4.6.7" },
  "node_modules/for-macs": { version: "2.0.0", optional: true },
};
const { "": _root, "node_modules/for-macs": _optional, ...afterInstall } = inLock;

test.each([
  ["nothing was installed", true, null],
  ["npm has installed the same", false, afterInstall],
  ["a package is of another version", true, { ...afterInstall, "node_modules/zod": { version: "4.6.6" } }],
  ["a package is missing", true, { domain: {}, "node_modules/zod": { version: "4.6.7" } }],
])("when %s, packages are installed: %s", (_when, installs, packages) => {
  const folder = mkdtempSync(join(tmpdir(), "install-"));
  const write = (name: string, text: string) => writeFileSync(join(folder, name), text, { mode: 0o755 });
  write("npm", "#!/bin/sh\necho npm $1\n");
  write("package-lock.json", JSON.stringify({ packages: inLock }));
  mkdirSync(join(folder, "node_modules"));
  if (packages) write("node_modules/.package-lock.json", JSON.stringify({ packages }));
  const env = { ...process.env, PATH: `${folder}:${process.env.PATH}` };
  const said = execFileSync(process.execPath, [script], { cwd: folder, env, encoding: "utf8" });
  expect(said.includes("npm ci")).toBe(installs);
});
