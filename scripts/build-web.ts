import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/** What goes into the browser build. Its fingerprint tells whether the last build is still up to date. */
const inputs = [
  "src",
  "domain/src",
  "assets",
  "public",
  "index.ts",
  "app.config.ts",
  "metro.config.js",
  "babel.config.js",
  "package-lock.json",
  ".env",
];
const output = "dist/web";
const stamp = `${output}/.fingerprint`;

/**
 * The settings from the environment, but with the addresses of the stand-in platform, which serves the browser build.
 */
export const browserSettings = {
  ...Object.fromEntries(
    Object.entries(process.env)
      .filter(([name]) => name.startsWith("EXPO_PUBLIC_"))
      .sort(),
  ),
  EXPO_PUBLIC_API_URL: "/",
  EXPO_PUBLIC_AUTH_MODE: process.env.EXPO_PUBLIC_AUTH_MODE ?? "cognito",
  EXPO_PUBLIC_AUTH_AUTHORITY: "/",
  EXPO_PUBLIC_AUTH_CLIENT_ID: "field-app",
  EXPO_PUBLIC_AUTH_DOMAIN: "/",
  // Empty unless set: the platform itself names the dispatch desk, and no terms are in force that people must accept.
  EXPO_PUBLIC_DISPATCH_PHONE: process.env.EXPO_PUBLIC_DISPATCH_PHONE ?? "",
  EXPO_PUBLIC_TERMS_VERSION: process.env.EXPO_PUBLIC_TERMS_VERSION ?? "",
};

function* filesOf(path: string): Generator<string> {
  if (!existsSync(path)) return;
  if (/\.\w+$/.test(path)) return yield path;
  for (const entry of readdirSync(path, { withFileTypes: true })) {
    const child = join(path, entry.name);
    if (entry.isDirectory()) yield* filesOf(child);
    else if (!entry.name.includes(".test.")) yield child;
  }
}

function fingerprint(): string {
  const hash = createHash("sha256").update(JSON.stringify(browserSettings));
  for (const input of inputs) for (const file of filesOf(input)) hash.update(file).update(readFileSync(file));
  return hash.digest("hex");
}

/** Builds the app for the browser into `dist/web`, unless nothing has changed. */
export function buildWeb(): void {
  const current = fingerprint();
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === current) return;
  console.log("Building the browser app …");
  const build = spawnSync("npx", ["expo", "export", "--platform", "web", "--output-dir", output], {
    env: { ...process.env, ...browserSettings, EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", CI: "1" },
    encoding: "utf8",
  });
  if (build.status !== 0) {
    console.error(build.stdout, build.stderr);
    process.exit(build.status ?? 1);
  }
  writeFileSync(stamp, current);
}

if (process.argv[1]?.endsWith("build-web.ts")) buildWeb();
