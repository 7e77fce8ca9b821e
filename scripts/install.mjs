// Installs the packages unless all versions of the lock file are there already. Needs nothing but Node and npm.
import { spawnSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";

/** The packages that a lock file names, by their folders. */
const packagesOf = (lockFile) => JSON.parse(readFileSync(lockFile, "utf8")).packages;

/** npm's own list of what it has installed. */
const list = "node_modules/.package-lock.json";
const installed = existsSync(list) ? packagesOf(list) : {};

const isMissing = ([folder, { version, optional }]) =>
  // npm leaves out optional packages for other machines, and lists no folders of this repository.
  folder.startsWith("node_modules/") &&
  !optional &&
  (!installed[folder] || installed[folder].version !== version);

if (Object.entries(packagesOf("package-lock.json")).some(isMissing)) {
  console.log("Installing packages …");
  const { status } = spawnSync("npm", ["ci", "--no-fund", "--no-audit", "--loglevel=error"], {
    stdio: "inherit",
  });
  if (status !== 0) process.exit(status ?? 1);
}
