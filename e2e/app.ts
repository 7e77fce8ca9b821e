import assert from "node:assert/strict";
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Locator,
  type Page,
} from "playwright-core";
import { builtApp, startPlatform, type RunningPlatform } from "../standin/main";
import { faults } from "../standin/misbehaviour";
import { launchBrowser, openProfile } from "./browser";

/** How long one step of a story may take: long enough for a busy machine and the countdown after a crash. */
const PATIENCE_MS = 60_000 + DRIVING_SAFETY.answerMs;

/**
 * The warning of the browser's database after a page was left while the database was making a file. It is no fault of
 * the app, since phones use another database.
 */
const UNFINISHED_FILE = "Disassociating file with bad digest.";

export interface OpenApp {
  page: Page;
  context: BrowserContext;
  browser: Browser;
  platform: RunningPlatform;
  /** What the page complained about in its console. */
  complaints: string[];
  close(): Promise<void>;
}

export interface OpenOptions {
  /** The address to open first, since a page that is left at once may keep the database from the next one. */
  path?: string;
  locale?: string;
  folder?: string;
  /** Opens an ordinary window instead of a private one, so that what is measured is what people have. */
  ordinary?: boolean;
}

/** The browser build on a phone-sized page, with a stand-in platform of its own. */
export async function openApp(options: OpenOptions = {}): Promise<OpenApp> {
  const platform = await startPlatform({ port: 0, app: builtApp(options.folder ?? "dist/web") });
  const phone: BrowserContextOptions = {
    viewport: { width: 360, height: 740 },
    deviceScaleFactor: 2,
    locale: options.locale ?? "en-GB",
    timezoneId: "Asia/Riyadh",
    hasTouch: true,
    isMobile: true,
  };
  const context = options.ordinary
    ? await openProfile(phone)
    : await (await launchBrowser()).newContext(phone);
  const browser = context.browser()!;
  context.setDefaultTimeout(PATIENCE_MS);
  await context.addInitScript(moveAsOnAndroid);
  const page = await context.newPage();
  const complaints: string[] = [];
  page.on("pageerror", (error) => complaints.push(String(error)));
  page.on("console", (message) => {
    const isComplaint = ["error", "warning"].includes(message.type());
    if (isComplaint && message.text() !== UNFINISHED_FILE) complaints.push(message.text());
  });
  await page.goto(platform.address + (options.path ?? ""));
  const close = async () => {
    // Printed, since often only the page's console tells why a test failed.
    if (complaints.length > 0) console.error("The page's console:", complaints);
    // Errors are ignored, since a request that is still held back has nobody left to answer.
    await context.unrouteAll({ behavior: "ignoreErrors" });
    await browser.close();
    await platform.close();
  };
  return { page, context, browser, platform, complaints, close };
}

/**
 * Switches off that Chromium keeps the page in place when something above changes its height, since Android doesn't.
 */
function moveAsOnAndroid(): void {
  addEventListener("DOMContentLoaded", () => {
    document.head.append(
      Object.assign(document.createElement("style"), { textContent: "* { overflow-anchor: none }" }),
    );
  });
}

export async function press({ page }: OpenApp, name: string): Promise<void> {
  await page.getByRole("button", { name, exact: true }).click();
}

export async function sees({ page }: OpenApp, text: string): Promise<void> {
  await page.getByText(text, { exact: true }).waitFor();
}

/** Signs in through the pages of the identity service, as the person of that name. */
export async function signIn(
  { page, context }: { page: Pick<Page, "getByRole">; context: BrowserContext },
  name: string,
): Promise<void> {
  const opened = context.waitForEvent("page");
  await page.getByRole("button", { name: /^(Sign in with work account|الدخول بحساب العمل)$/ }).click();
  const service = await opened;
  const closed = service.waitForEvent("close");
  await service.getByRole("link", { name }).click();
  await closed;
}

/** Has the sign-in refused, and its renewal, too. Returns a function after which people can sign in again. */
export async function endSession({ context, platform }: OpenApp): Promise<() => Promise<void>> {
  const renewal = "**/oauth2/token";
  const revoked = { status: 400, json: { error: "invalid_grant" } };
  await context.route(renewal, (route) => route.fulfill(revoked));
  const takeRequests = platform.misbehave(faults.signedOut);
  return () => {
    takeRequests();
    return context.unroute(renewal);
  };
}

/** Has the app refresh, as when it comes back to the front. */
export async function comeBack({ page }: OpenApp): Promise<void> {
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
}

/** Waits for a text that must be in sight without scrolling: the answer to what was just pressed. */
export async function seesAtOnce({ page }: OpenApp, text: string | RegExp): Promise<void> {
  const inSight = (element: Element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const hit = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
    // An element around the text may take its touches for a moment, but doesn't cover the text.
    return top >= 0 && bottom <= innerHeight && (element.contains(hit) || !!hit?.contains(element));
  };
  const answers = page.getByText(text);
  await answers.first().waitFor();
  const seen = await Promise.all((await answers.all()).map((answer) => answer.evaluate(inSight)));
  assert.ok(seen.includes(true), `${text} is out of sight`);
}

/**
 * Makes the app's timers of `ms` take twenty times as long, since a busy machine may need more time. Returns a function
 * that undoes this.
 */
export async function slowDown(page: Page, ms: number): Promise<() => Promise<void>> {
  const original = await page.evaluateHandle((limit) => {
    const { setTimeout } = window;
    window.setTimeout = ((action: () => void, ms?: number) =>
      setTimeout(action, ms === limit ? 20 * limit : ms)) as typeof setTimeout;
    return setTimeout;
  }, ms);
  return () => page.evaluate((setTimeout) => void (window.setTimeout = setTimeout), original);
}

/** Waits until a finger reaches the middle of something where it is, with nothing over it. */
export async function isInReach(element: Locator): Promise<void> {
  const isReached = (node: Element) => {
    const { left, right, top, bottom } = node.getBoundingClientRect();
    return node.contains(document.elementFromPoint((left + right) / 2, (top + bottom) / 2));
  };
  const end = Date.now() + PATIENCE_MS;
  // Looks for it anew each time, since a slow page may draw it again, or draw a second one that is meant.
  while (!(await element.evaluate(isReached))) {
    assert.ok(Date.now() < end, `${element} is out of reach`);
    await element.page().waitForTimeout(50);
  }
}
