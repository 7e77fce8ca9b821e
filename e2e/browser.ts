import { execFileSync } from "node:child_process";
import { existsSync, mkdtempSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type LaunchOptions,
} from "playwright-core";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

function findOnPath(): string | null {
  for (const name of names) {
    try {
      return execFileSync("which", [name], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] }).trim();
    } catch {
      // Try the next name.
    }
  }
  return null;
}

/** The package carries Chromium and, packed for another system, the two libraries that it needs. */
function unpackChromium(folder: string): void {
  const unpack = `import("@sparticuz/chromium").then((packed) => packed.default.executablePath())`;
  const own = mkdtempSync(`${folder}-`);
  const env = { ...process.env, AWS_LAMBDA_JS_RUNTIME: "nodejs22.x", TMPDIR: own };
  execFileSync(process.execPath, ["--eval", unpack], { env });
  try {
    renameSync(own, folder);
  } catch {
    // Another test was faster.
    rmSync(own, { recursive: true });
  }
}

function packedChromium(): { path: string; env: NodeJS.ProcessEnv } {
  const folder = join(tmpdir(), "field-app-chromium");
  if (!existsSync(folder)) unpackChromium(folder);
  const run = mkdtempSync(join(folder, "run-"));
  // The app's own fonts serve the rest of the page as well, so that every machine shows the same.
  const fonts = [resolve("node_modules/@expo-google-fonts"), resolve("assets/fonts"), join(folder, "fonts")];
  const directories = fonts.map((path) => `<dir>${path}</dir>`).join("");
  writeFileSync(
    join(run, "fonts.conf"),
    `<?xml version="1.0"?><fontconfig>${directories}<cachedir>${folder}/font-cache</cachedir></fontconfig>`,
  );
  const libraries = [join(folder, "al2023", "lib"), process.env.LD_LIBRARY_PATH].filter(Boolean).join(":");
  const env = { ...process.env, TMPDIR: run, FONTCONFIG_PATH: run, LD_LIBRARY_PATH: libraries };
  return { path: join(folder, "chromium"), env };
}

/** Chromium from the setting CHROMIUM, the PATH or the npm package, in this order. */
function launchOptions(): LaunchOptions {
  const installed = process.env.CHROMIUM ?? findOnPath();
  const { path, env } = installed ? { path: installed, env: process.env } : packedChromium();
  return {
    executablePath: path,
    env: Object.fromEntries(Object.entries(env).filter((entry): entry is [string, string] => !!entry[1])),
    args: [
      // Of the map that a stop opens, a test needs no more than that it opens.
      "--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1",
      ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
    ],
  };
}

export function launchBrowser(): Promise<Browser> {
  const options = launchOptions();
  // Once in some hundred times Chromium crashes while it starts, which tells nothing about the app.
  return chromium.launch(options).catch(() => chromium.launch(options));
}

/**
 * A browser's one ordinary window, with a profile that goes when it closes. Those of `launchBrowser` are private,
 * and there the database waits for another process at each page that it reads.
 */
export function openProfile(settings: BrowserContextOptions): Promise<BrowserContext> {
  return chromium.launchPersistentContext("", { ...launchOptions(), ...settings });
}
