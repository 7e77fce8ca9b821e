import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { chromium, type Browser } from "playwright-core";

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
async function unpackChromium(): Promise<{ path: string; env: NodeJS.ProcessEnv }> {
  const folder = join(tmpdir(), "field-app-chromium");
  mkdirSync(folder, { recursive: true });
  const before = { ...process.env };
  Object.assign(process.env, { AWS_LAMBDA_JS_RUNTIME: "nodejs22.x", TMPDIR: folder });
  const { default: packed } = await import("@sparticuz/chromium");
  const path = await packed.executablePath();
  const env = { ...process.env, TMPDIR: mkdtempSync(join(folder, "run-")), FONTCONFIG_PATH: folder };
  process.env = before;
  // The app's own fonts serve the rest of the page as well, so that every machine shows the same.
  const fonts = [resolve("node_modules/@expo-google-fonts"), join(folder, "fonts")];
  const directories = fonts.map((path) => `<dir>${path}</dir>`).join("");
  writeFileSync(
    join(folder, "fonts.conf"),
    `<?xml version="1.0"?><fontconfig>${directories}<cachedir>${folder}/font-cache</cachedir></fontconfig>`,
  );
  return { path, env };
}

/** Chromium from the setting CHROMIUM, the PATH or the npm package, in this order. */
export async function launchBrowser(): Promise<Browser> {
  const installed = process.env.CHROMIUM ?? findOnPath();
  const { path, env } = installed ? { path: installed, env: process.env } : await unpackChromium();
  return chromium.launch({
    executablePath: path,
    env: Object.fromEntries(Object.entries(env).filter((entry): entry is [string, string] => !!entry[1])),
    args: process.getuid?.() === 0 ? ["--no-sandbox"] : [],
  });
}
