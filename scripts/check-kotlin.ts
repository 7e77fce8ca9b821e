// Compiles the Kotlin of modules/ on Expo's own core and Android's own classes and runs its tests, without an Android SDK.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { SKIPPED } from "./skipped";

const UNREACHABLE = /Could not transfer artifact|Cannot access .* in offline mode|Unknown host/;
const CORE = "modules/check/expo";

const versionOf = (name: string): string =>
  JSON.parse(readFileSync(`node_modules/${name}/package.json`, "utf8")).version;

const reactNative = versionOf("react-native");
const recipe = readdirSync(CORE, { recursive: true, withFileTypes: true })
  .filter((entry) => entry.isFile())
  .map((entry) => join(entry.parentPath, entry.name))
  .sort()
  .reduce(
    (hash, file) => hash.update(file).update(readFileSync(file)),
    createHash("sha256").update(reactNative),
  )
  .digest("hex");
/** Names the compiled core: another one is made when a version or a file of its recipe changes. */
const revision = `${versionOf("expo-modules-core")}-${recipe.slice(0, 12)}`;

const maven = (folder: string, goal: string) =>
  spawnSync(
    "mvn",
    [
      "-B",
      "-ntp",
      "-Dorg.slf4j.simpleLogger.defaultLogLevel=warn",
      `-Drevision=${revision}`,
      `-Dreact-native.version=${reactNative}`,
      ...process.argv.slice(2),
      "-f",
      folder,
      goal,
    ],
    { encoding: "utf8" },
  );

const isCompiled = existsSync(
  join(homedir(), ".m2/repository/sa/kelto/expo", revision, `expo-${revision}.jar`),
);
const core = isCompiled ? null : maven(CORE, "install");
const { error, status, stdout } = core && core.status !== 0 ? core : maven("modules/check", "test");
const missing = error
  ? "Java 17 and Maven are needed"
  : status !== 0 && UNREACHABLE.test(stdout)
    ? "Maven can't reach its repository"
    : null;
console.log(missing ?? stdout);
process.exitCode = missing ? SKIPPED : (status ?? 1);
