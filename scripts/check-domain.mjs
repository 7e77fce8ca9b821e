// Builds the domain package and uses it as its outside callers do: from plain Node, by its exported paths.
import { execFileSync } from "node:child_process";
import { readdirSync, rmSync } from "node:fs";
import { build } from "esbuild";

rmSync("domain/dist", { recursive: true, force: true });
execFileSync("npx", ["tsc", "-p", "domain"], { stdio: "inherit" });

const folders = readdirSync("domain/src", { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && entry.name !== "testing")
  .map((entry) => entry.name);

// Pages pick their records out of many small files; a server starts faster with a few large ones.
await build({
  entryPoints: folders.map((folder) => ({ in: `domain/dist/${folder}/index.js`, out: folder })),
  outdir: "domain/dist/node",
  bundle: true,
  splitting: true,
  format: "esm",
  platform: "node",
  packages: "external",
});

const stories = readdirSync("domain/stories").map((file) => `domain/stories/${file}`);

for (const folder of folders) {
  const names = Object.keys(await import(`@tarvo/domain/${folder}`));
  if (names.length === 0) throw new Error(`@tarvo/domain/${folder} exports nothing`);
  console.log(`@tarvo/domain/${folder}: ${names.length} names`);
}

// Days at the firm, played with the built package as the server and the console use it.
execFileSync(process.execPath, ["--import", "tsx", "--test", ...stories], { stdio: "inherit" });
