import { spawnSync } from "node:child_process";
import { type Browser } from "playwright-core";
import { launchBrowser } from "../e2e/browser";
import { buildWeb } from "../scripts/build-web";
import { startPlatform } from "../standin/main";
import { type Measure } from "./measure";

const ROUNDS = 9;
/** How much slower than this machine the phone is. */
const SLOWER = 4;
const MOST_TIMES = 3.5;

/** What the page's own script finds once the page can be used. */
const pages = {
  app: {
    folder: "dist/web",
    usable: `[...document.querySelectorAll("[role=button]:not([aria-disabled])")]
      .some((button) => button.textContent === "Sign in with work account")`,
  },
  empty: { folder: "dist/empty-page", usable: `document.body.innerText.includes("Ready")` },
};

/** From opening the address to the first page that can be used, beside an empty page made with the same tools. */
export async function benchFirstPage(): Promise<Measure[]> {
  buildWeb();
  buildEmptyPage();
  const browser = await launchBrowser();
  const times: Record<keyof typeof pages, number[]> = { app: [], empty: [] };
  try {
    for (let round = 0; round < ROUNDS; round++) {
      for (const name of ["empty", "app"] as const) times[name].push(await open(browser, name));
    }
  } finally {
    await browser.close();
  }
  const ms = median(times.app);
  const baselineMs = median(times.empty);
  return [{ name: "first page", ms, baseline: "empty page", baselineMs, ok: ms <= MOST_TIMES * baselineMs }];
}

function buildEmptyPage(): void {
  const output = `../../${pages.empty.folder}`;
  const build = spawnSync("npx", ["expo", "export", "--platform", "web", "--output-dir", output], {
    cwd: "bench/empty-page",
    env: { ...process.env, EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", CI: "1" },
    encoding: "utf8",
  });
  if (build.status !== 0) throw new Error(build.stderr);
}

async function open(browser: Browser, name: keyof typeof pages): Promise<number> {
  const { folder, usable } = pages[name];
  const platform = await startPlatform({ port: 0, folder });
  const context = await browser.newContext({ viewport: { width: 360, height: 740 }, locale: "en-GB" });
  try {
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
    await page.goto(platform.address, { waitUntil: "commit" });
    // The page's clock starts when its address is opened.
    const opened = await page.waitForFunction(`${usable} && performance.now()`, null, { polling: "raf" });
    return Number(await opened.jsonValue());
  } finally {
    await context.close();
    await platform.close();
  }
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
}
