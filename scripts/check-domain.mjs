// Builds the domain package and uses it as its outside callers do: from plain Node, by its exported paths.
import { execFileSync } from "node:child_process";
import { readdirSync, rmSync } from "node:fs";

rmSync("domain/dist", { recursive: true, force: true });
execFileSync("npx", ["tsc", "-p", "domain"], { stdio: "inherit" });

const folders = readdirSync("domain/src", { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && entry.name !== "testing")
  .map((entry) => entry.name);
for (const folder of folders) {
  const names = Object.keys(await import(`@tarvo/domain/${folder}`));
  if (names.length === 0) throw new Error(`@tarvo/domain/${folder} exports nothing`);
  console.log(`@tarvo/domain/${folder}: ${names.length} names`);
}

const { toHalalas } = await import("@tarvo/domain/foundation");
if (toHalalas("10.05") !== 1005n) throw new Error("The built package computes wrong amounts");
