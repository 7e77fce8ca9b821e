// Compiles the Kotlin of modules/ against Android's own classes and runs its tests, without an Android SDK.
import { spawnSync } from "node:child_process";

/** `npm test` counts this as skipped. */
const SKIPPED = 75;
const UNREACHABLE = /Could not transfer artifact|Cannot access .* in offline mode|Unknown host/;

const { error, status, stdout } = spawnSync(
  "mvn",
  ["-B", "-ntp", "-Dorg.slf4j.simpleLogger.defaultLogLevel=warn", "-f", "modules/tracking", "test"],
  {
    encoding: "utf8",
  },
);
const missing = error
  ? "Java 17 and Maven are needed"
  : status !== 0 && UNREACHABLE.test(stdout)
    ? "Maven can't reach its repository"
    : null;
console.log(missing ?? stdout);
process.exitCode = missing && !process.env.KOTLIN_REQUIRED ? SKIPPED : (status ?? 1);
