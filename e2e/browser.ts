import { execFileSync, spawnSync } from "node:child_process";
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from "node:fs";
import { dirname, join, resolve } from "node:path";
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type LaunchOptions,
} from "playwright-core";
import { SKIPPED } from "../scripts/skipped";

const NO_BROWSER =
  "No browser could be started. Install Google Chrome, or set CHROMIUM to the path of a Chromium.";

/**
 * The folder of the unpacked Chromium. A clean install deletes it, so it never holds another version than the package.
 */
const UNPACKED = resolve("node_modules/.cache/chromium");

function unpackChromium(): void {
  mkdirSync(dirname(UNPACKED), { recursive: true });
  const own = mkdtempSync(`${UNPACKED}-`);
  const unpack = `import("@sparticuz/chromium").then((packed) => packed.default.executablePath())`;
  try {
    // Names another system, since only for that one does the package also unpack the libraries that Chromium needs.
    const env = { ...process.env, AWS_LAMBDA_JS_RUNTIME: "nodejs22.x", TMPDIR: own };
    execFileSync(process.execPath, ["--eval", unpack], { env });
    renameSync(own, UNPACKED);
  } catch (error) {
    // No failure if another test has unpacked Chromium in the meantime.
    if (!existsSync(UNPACKED)) throw error;
  } finally {
    rmSync(own, { recursive: true, force: true });
  }
}

/** The Chromium that a package carries, on machines that can run it. */
function packedChromium(): LaunchOptions | null {
  if (process.platform !== "linux" || process.arch !== "x64") return null;
  if (!existsSync(UNPACKED)) unpackChromium();
  const executablePath = join(UNPACKED, "chromium");
  const libraries = [join(UNPACKED, "al2023", "lib"), process.env.LD_LIBRARY_PATH].filter(Boolean).join(":");
  const env = { ...process.env, FONTCONFIG_FILE: resolve("e2e/fonts.conf"), LD_LIBRARY_PATH: libraries };
  // Tries whether Chromium starts, since an older or smaller Linux lacks what the libraries need.
  const { status } = spawnSync(executablePath, ["--version"], { env });
  return status === 0 ? { executablePath, env } : null;
}

/** Starts what CHROMIUM names, else the package's Chromium, so that all see the same, else the installed Chrome. */
function start<Started>(launch: (options: LaunchOptions) => Promise<Started>): Promise<Started> {
  const own = process.env.CHROMIUM;
  const browser = own ? { executablePath: own } : (packedChromium() ?? { channel: "chrome" });
  // Reaches only this machine, since a test only needs to see that a stop's map opens, not the map.
  const options: LaunchOptions = {
    ...browser,
    args: ["--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1"],
  };
  // Once in some hundred times Chromium crashes while it starts, which tells nothing about the app.
  return launch(options)
    .catch(() => launch(options))
    .catch((cause: unknown) => {
      throw options.channel ? new Error(NO_BROWSER, { cause }) : cause;
    });
}

export function launchBrowser(): Promise<Browser> {
  return start((options) => chromium.launch(options));
}

/**
 * Opens a browser with one ordinary window, whose profile is deleted when it closes. The windows of `launchBrowser` are
 * private, and in a private window the database is slower, since it waits for another process at each page it reads.
 */
export function openProfile(settings: BrowserContextOptions): Promise<BrowserContext> {
  return start((options) => chromium.launchPersistentContext("", { ...options, ...settings }));
}

/** `npm run browser` begins here. */
if (process.argv[1]?.endsWith("browser.ts")) {
  launchBrowser().then(
    (browser) => browser.close(),
    ({ message }: Error) => {
      console.log(message);
      process.exitCode = message === NO_BROWSER ? SKIPPED : 1;
    },
  );
}
