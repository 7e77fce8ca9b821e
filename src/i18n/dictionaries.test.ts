import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { TRIP_TRACKING_MAX_MS } from "@tarvo/domain/delivery/vocabulary";
import { ar } from "./ar";
import { bn } from "./bn";
import { en, type TranslationKey } from "./en";
import { type AppLocale } from "./locales";
import { foldDigits } from "./numbers-in-order";
import { ur } from "./ur";

const locales: Record<AppLocale, Partial<Record<TranslationKey, string>>> = { ar, en, ur, bn };

/** Texts that name a button, a choice or a field: people look for exactly that word. */
const labelsNamed: Partial<Record<TranslationKey, TranslationKey[]>> = {
  "driver.duty.notice.choice.body": ["driver.duty.notNow"],
  "driver.duty.notice.checks.body": ["driver.safety.ok"],
  "driver.duty.notice.ends.body": ["driver.duty.start"],
  "driver.duty.trace.notice_deferred": ["driver.duty.notNow"],
  "driver.battery.afterInterruption": ["driver.recovery.action.restart"],
  "driver.sheet.whyLocation.body": ["driver.profile", "driver.profile.notice"],
  "driver.sheet.autoChecks.body": ["driver.recovery.action.watchdog"],
  "driver.safety.disclosure": ["driver.safety.ok"],
  "driver.finish.waitUndo": ["driver.undo.action"],
  "driver.sync.held": ["driver.undo.action"],
  "driver.sheet.partial.body": ["driver.handover.notes"],
  "driver.sheet.camera.body": ["driver.openSettings"],
  "driver.sheet.cameraFail.body": ["driver.openSettings"],
  "driver.stop.goFirst": ["driver.load.open", "driver.load.go"],
  "driver.sheet.loadOrder.body": ["driver.load.noPhoto", "driver.load.notOnTruck"],
  "driver.sheet.curb.body": ["driver.stop.fail", "driver.failure.asked_inside"],
  "driver.sheet.finishOffline.body": ["driver.sync.open"],
  "salesman.quoteRefreshFailed": ["sync.now"],
};

const hours = DRIVER_DUTY.maxMs / 3_600_000;
const tripHours = TRIP_TRACKING_MAX_MS / 3_600_000;
const afterTrip = DRIVER_DUTY.afterTripMs / 60_000;
const interval = DRIVER_DUTY.movingIntervalMs / 1_000;
const days = DRIVER_DUTY.retentionDays;

/** The times in what drivers consent to. */
const promisedTimes: Partial<Record<TranslationKey, number[]>> = {
  "driver.duty.notice": [interval, days, afterTrip, hours],
  "driver.duty.notice.often.body": [interval],
  "driver.duty.notice.kept.body": [days],
  "driver.duty.notice.ends.body": [afterTrip, hours],
  "driver.tracking.disclosure": [tripHours],
  "driver.tracking.wallDisclosure": [tripHours],
};

const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort().join(" ");
const numbers = (text: string): string[] => foldDigits(text).match(/\d+/g) ?? [];
const plainApostrophes = (text: string) => text.replaceAll("’", "'");

describe.each(Object.entries(locales))("the texts in %s", (locale, texts) => {
  const entries = Object.entries(texts) as [TranslationKey, string][];
  const keysWhere = (isWrong: (text: string, english: string, key: TranslationKey) => boolean) =>
    entries.filter(([key, text]) => isWrong(text, en[key], key)).map(([key]) => key);

  it("have the placeholders of the English ones", () => {
    expect(keysWhere((text, english) => placeholders(text) !== placeholders(english))).toEqual([]);
  });

  it("have as many lines as the English ones, none of them empty or with blanks around it", () => {
    expect(keysWhere((text, english) => text.split("\n").length !== english.split("\n").length)).toEqual([]);
    expect(keysWhere((text) => text.split("\n").some((line) => line === "" || line !== line.trim()))).toEqual(
      [],
    );
  });

  it("keep every number", () => {
    // Arabic says "two minutes" in one word.
    const spelledOut: TranslationKey[] = locale === "ar" ? ["driver.duty.notice.often.body"] : [];
    const lost = keysWhere((text, english) =>
      numbers(english).some((number) => !numbers(text).includes(number)),
    );
    expect(lost.filter((key) => !spelledOut.includes(key))).toEqual([]);
  });

  it("promise drivers the times that the app keeps to", () => {
    const untrue = keysWhere((text, _english, key) =>
      (promisedTimes[key] ?? []).some((time) => !numbers(text).includes(String(time))),
    );
    expect(untrue).toEqual([]);
  });

  it("name buttons and choices as these are labelled", () => {
    const misnamed = keysWhere((text, _english, key) =>
      (labelsNamed[key] ?? []).some(
        (label) => !plainApostrophes(text).includes(plainApostrophes(texts[label] ?? label)),
      ),
    );
    expect(misnamed).toEqual([]);
  });

  it("hold no direction marks, but for the line that opens with a Latin menu name", () => {
    const marked = keysWhere((text) => /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/.test(text));
    expect(marked.filter((key) => key !== "driver.battery.tecno")).toEqual([]);
  });
});
