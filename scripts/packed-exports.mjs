// This repository reads the library's sources, but a packed copy has only what was built. So `npm pack` finds a
// package.json without the `source` entries ("hide"), which come back once it is done ("show").
import { readFileSync, rmSync, writeFileSync } from "node:fs";

const file = "domain/package.json";
const kept = "node_modules/.domain-exports.json";

const manifest = JSON.parse(readFileSync(file, "utf8"));
const write = (exports) => writeFileSync(file, `${JSON.stringify({ ...manifest, exports }, null, 2)}\n`);

if (process.argv[2] === "show") {
  write(JSON.parse(readFileSync(kept, "utf8")));
  rmSync(kept);
} else {
  const entries = Object.entries(manifest.exports);
  // The entries are kept only if they aren't hidden already: after an interrupted packing the earlier copy has the true
  // ones.
  if (entries.some(([, { source }]) => source)) writeFileSync(kept, JSON.stringify(manifest.exports));
  const built = entries.map(([path, { source, ...targets }]) => [path, targets]);
  write(Object.fromEntries(built.filter(([, targets]) => Object.keys(targets).length > 0)));
}
