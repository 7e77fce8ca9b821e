import { spawnSync } from "node:child_process";
import { type Page } from "playwright-core";
import { openApp } from "../e2e/app";
import { departUnchecked, driveTo, seesAllSent, startDay, stopsOf } from "../e2e/driver-day";
import { buildWeb } from "../scripts/build-web";
import { benchBiggestDay } from "./biggest-day";
import { type Measure, medianOf } from "./measure";
import { button, SLOWER, tapMs } from "./phone-page";

const ROUNDS = 9;
const MOST_TIMES = { start: 5, tap: 3.5 };

interface Times {
  /** From opening the address to the first page that can be used. */
  start: number;
  /** From a tap there to the next page that can be used. */
  tap: number;
}

/** What a driver at a stop waits for, beside two empty pages made with the same tools. */
export async function benchPages(): Promise<Measure[]> {
  buildWeb();
  buildEmptyPages();
  const empty = await openApp({ folder: "dist/empty-page", ordinary: true });
  const app = await openApp({ ordinary: true });
  const times: Record<"empty" | "app", Times[]> = { empty: [], app: [] };
  try {
    const day = await startDay(app, "Imran Khan", "en");
    await departUnchecked(day);
    await driveTo(day, stopsOf(day)[0]);
    await seesAllSent(day);
    for (const { page, context } of [empty, app]) {
      const devtools = await context.newCDPSession(page);
      await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
    }
    const [deliver, photo] = [day.t("driver.stop.deliver"), day.t("driver.handover.addPhoto")];
    for (let round = 0; round < ROUNDS; round++) {
      times.empty.push(await measure(empty.page, empty.platform.address, "Go on", "Arrived"));
      times.app.push(await measure(app.page, app.platform.address, deliver, photo));
    }
  } finally {
    await empty.close();
    await app.close();
  }
  const compare = (name: string, baseline: string, what: keyof Times): Measure => {
    const medianTime = (all: Times[]) => medianOf(all.map((one) => one[what]));
    const [ms, baselineMs] = [medianTime(times.app), medianTime(times.empty)];
    return { name, ms, baseline, baselineMs, limitMs: MOST_TIMES[what] * baselineMs };
  };
  const opening = compare("opening the handover form", "opening an empty page", "tap");
  const { baseline, baselineMs } = opening;
  const goals = await benchBiggestDay();
  return [
    compare("first page with cached trips", "empty page", "start"),
    opening,
    ...goals.map((goal) => ({ ...goal, name: `60 stops, ${goal.name}`, baseline, baselineMs })),
  ];
}

function buildEmptyPages(): void {
  const build = spawnSync(
    "npx",
    ["expo", "export", "--platform", "web", "--output-dir", "../../dist/empty-page"],
    {
      cwd: "bench/empty-page",
      env: { ...process.env, EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", CI: "1" },
      encoding: "utf8",
    },
  );
  if (build.status !== 0) throw new Error(build.stderr);
}

/** Taps the first button once it can be used, and waits for the second. */
async function measure(page: Page, address: string, first: string, second: string): Promise<Times> {
  await page.goto(address, { waitUntil: "commit" });
  // The page's clock starts when its address is opened.
  const opened = await page.waitForFunction(`${button(first)} && performance.now()`, null, {
    polling: "raf",
  });
  const start = Number(await opened.jsonValue());
  // Waits until the page has done what its start put off.
  await page.waitForTimeout(2000);
  return { start, tap: await tapMs(page, button(first), button(second)) };
}
