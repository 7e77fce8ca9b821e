import { randomUUID } from "node:crypto";
import { sum } from "@tarvo/domain/foundation/statistics";
import { openApp } from "../e2e/app";
import { departUnchecked, type DriverDay, press, sees, seesAllSent, startDay } from "../e2e/driver-day";
import { type LiveTrip } from "../standin/trip-record";
import { medianOf } from "./measure";
import { button, SLOWER, tapMs } from "./phone-page";

const STOPS = 60;
const ROUNDS = 3;
const STARTS = 9;

/** The limits in ms: something changes within 100 ms of a tap, and a new page is there within 300 ms. */
const LIMITS = {
  "load check opens": 300,
  "all stops open": 300,
  "a load row's menu": 100,
  "undo: first sign": 100,
  "cold start: waiting for the phone": 100,
};
type Goal = keyof typeof LIMITS;

export interface GoalTime {
  name: string;
  ms: number;
  limitMs: number;
}

/** Measures what a driver with sixty stops waits for. */
export async function benchBiggestDay(): Promise<GoalTime[]> {
  const app = await openApp({ ordinary: true });
  const times = new Map<Goal, number[]>();
  const note = (goal: Goal, ms: number) => times.set(goal, [...(times.get(goal) ?? []), ms]);
  try {
    app.platform.data.trips.forEach(fill);
    const day = await startDay(app, "Imran Khan", "en");
    const devtools = await app.context.newCDPSession(app.page);
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
    for (let round = 0; round < ROUNDS; round++) await lookAround(day, note);
    await departUnchecked(day);
    await press(day, "driver.stop.fail");
    await app.page.getByRole("radio", { name: day.t("driver.failure.refused") }).click();
    for (let round = 0; round < ROUNDS; round++) await takeBack(day, note);
    await press(day, "driver.safety.close");
    await seesAllSent(day);
    for (let round = 0; round < STARTS; round++) note("cold start: waiting for the phone", await idleMs(day));
  } finally {
    await app.close();
  }
  return [...times].map(([name, all]) => ({ name, ms: medianOf(all), limitMs: LIMITS[name] }));
}

type Note = (goal: Goal, ms: number) => void;

function fill(trip: LiveTrip): void {
  const { stops } = trip;
  const [first] = stops;
  if (!first) return;
  while (stops.length < STOPS) stops.push({ ...structuredClone(first), id: randomUUID() });
  for (const [index, stop] of stops.entries()) stop.sequence = index + 1;
  trip.loadOrder = stops.map(({ id }) => id).toReversed();
}

async function lookAround({ page, t, ...day }: DriverDay, note: Note): Promise<void> {
  const [check, all] = [t("driver.load.check"), t("driver.trip.all", { count: STOPS })];
  const row = t("driver.load.position", { n: 1, total: STOPS });
  await page.waitForTimeout(2_000);
  note("load check opens", await tapMs(page, button(check), button(row)));
  await page.waitForTimeout(2_000);
  const menu = `document.querySelector('[aria-label^="${t("driver.load.more")}"]')`;
  note("a load row's menu", await tapMs(page, menu, button(t("driver.load.notOnTruck"))));
  await press({ page, t, ...day }, "driver.back");
  await page.waitForTimeout(2_000);
  const stop = t("driver.stop.position", { n: 1, total: STOPS });
  note("all stops open", await tapMs(page, button(all), button(stop)));
  await press({ page, t, ...day }, "driver.back");
}

async function takeBack(day: DriverDay, note: Note): Promise<void> {
  const { page, t } = day;
  await press(day, "driver.failure.submit");
  await sees(day, "driver.undo.action");
  await page.waitForTimeout(1_000);
  const sign = `document.querySelector('[role=button][aria-busy=true]')`;
  note("undo: first sign", await tapMs(page, button(t("driver.undo.action")), sign));
  await sees(day, "driver.handover.draftRestored");
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds. */
  ts: number;
  dur?: number;
}

/** How long the page is idle at its start, since it waits for the database above all. */
async function idleMs({ page, app, t }: DriverDay): Promise<number> {
  // Waits until the page has done what an earlier start put off.
  await page.waitForTimeout(2_000);
  await app.browser.startTracing(page, { categories: ["toplevel", "blink.user_timing"] });
  await page.goto(app.platform.address, { waitUntil: "commit" });
  const shown = `${button(t("driver.stop.navigate"))} && performance.mark("shown")`;
  await page.waitForFunction(shown, null, { polling: "raf" });
  // The time counts only from when the code is loaded, since a phone has it at hand.
  const loadedMs = await page.evaluate(() => {
    const loaded = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
    const scripts = loaded.filter(({ initiatorType }) => initiatorType === "script");
    return Math.max(...scripts.map(({ responseEnd }) => responseEnd));
  });
  const trace = String(await app.browser.stopTracing());
  const { traceEvents } = JSON.parse(trace) as { traceEvents: TraceEvent[] };
  const end = traceEvents.findLast(({ name }) => name === "shown")!;
  const ofPage = traceEvents.filter(({ pid, tid }) => pid === end.pid && tid === end.tid);
  const start = ofPage.findLast(({ name }) => name === "navigationStart")!.ts + 1_000 * loadedMs;
  const busy = ofPage
    .filter(({ name }) => name === "ThreadControllerImpl::RunTask")
    .map(({ ts, dur = 0 }) => Math.max(0, Math.min(ts + dur, end.ts) - Math.max(ts, start)));
  return (end.ts - start - sum(busy)) / 1_000;
}
