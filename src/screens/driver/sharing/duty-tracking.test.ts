/*
 * Replays what happens to a driver, step by step, and checks after each step what he is told.
 * Statuses go through `dutyTracking`, whose result is carried into the next step, and
 * `whyUntracked` then narrows it down for the trip. The order of the steps is thus part of each
 * case: the same status can lead to a different answer depending on what came before.
 */
import { type DutyStatus } from "../../../tracking/base/operations";
import { type DutyTracking, dutyTracking, type WhyUntracked, whyUntracked } from "./duty-tracking";

const tracked: DutyStatus = { active: true, tracking: true, noticeRead: true };
/**
 * Names no reason, so `dutyTracking` falls back to "unknown".
 */
const interrupted: DutyStatus = { ...tracked, tracking: false };
const locationOff: DutyStatus = { ...interrupted, interruptionReason: "location_disabled" };
const offDuty: DutyStatus = { active: false, tracking: false, noticeRead: true };
const ended: DutyStatus = { ...offDuty, endedByItself: true };
const unread: DutyStatus = { ...offDuty, noticeRead: false };
const putOff: DutyStatus = { ...unread, deferred: true };

/** What the card tells besides a status; null while it reads one. */
const summaries = { unreadable: "driver.summary.dutyUnknown", "trip by trip": false } as const;

/**
 * Either a status that has been read, or the name of something else that happens. "app in front"
 * changes nothing and only asks for the answer again.
 */
type Event =
  | DutyStatus
  | keyof typeof summaries
  | "app in front"
  | "other day"
  | "trip planned"
  | "trip finished"
  | "next trip";

// Each case has a name and then pairs of an event and the answer expected right after it.
test.each<[string, ...[Event, WhyUntracked | null][]]>([
  ["a cause without a name", [interrupted, "unknown"], [tracked, null]],
  [
    "a new notice in the middle of a shift, which its card asks to read",
    [{ ...interrupted, noticeRead: false }, null],
  ],
  ["a shift that is ended on purpose", [tracked, null], [offDuty, null]],
  [
    "location off, and a shift that is then ended on purpose",
    [locationOff, "location_disabled"],
    [offDuty, null],
  ],
  [
    "a shift that has ended with the sign-in, until it is started again",
    [tracked, null],
    [offDuty, null],
    [ended, null],
    [ended, "start"],
    [ended, "start"],
    [tracked, null],
  ],
  [
    "a departure after a shift that has ended by itself, which starts the next one in a moment",
    ["trip planned", null],
    [ended, null],
    [ended, null],
    ["next trip", null],
    [ended, null],
    [tracked, null],
  ],
  [
    "the notice read on the road",
    [unread, "notice"],
    [offDuty, "start"],
    [offDuty, "start"],
    [tracked, null],
    [offDuty, null],
  ],
  [
    "the notice read before the departure, with which the shift begins",
    ["trip planned", null],
    [unread, "notice"],
    [offDuty, null],
    ["next trip", null],
    [tracked, null],
  ],
  ["the notice put off before the departure", ["trip planned", null], [unread, "notice"], [putOff, null]],
  ["the notice put off, and read later", [unread, "notice"], [putOff, null], [offDuty, null]],
  [
    "a return to the app",
    [unread, "notice"],
    ["app in front", "notice"],
    [offDuty, "start"],
    ["app in front", "start"],
  ],
  ["a status that can't be read for a while", [unread, "notice"], ["unreadable", null], [offDuty, "start"]],
  ["a change to sharing trip by trip", [locationOff, "location_disabled"], ["trip by trip", null]],
  [
    "a look at another day",
    [locationOff, "location_disabled"],
    ["other day", null],
    ["app in front", "location_disabled"],
  ],
  [
    "the notice read between two trips",
    [unread, "notice"],
    ["trip finished", null],
    [offDuty, null],
    ["next trip", null],
    [offDuty, null],
  ],
])("%s", (_, ...events) => {
  let is: DutyTracking = null;
  // A case that doesn't mention a trip at its start takes place on the road.
  let status: "planned" | "in_progress" | "completed" = "in_progress";
  for (const [event, told] of events) {
    if (event === "trip planned") status = "planned";
    if (event === "trip finished") status = "completed";
    if (event === "next trip") status = "in_progress";
    // Only a status moves the result on. In the case with the unreadable status, "notice"
    // therefore survives the gap, and the next status, off duty with the notice read, gives
    // "start".
    if (typeof event !== "string") is = dutyTracking(is, event, status === "in_progress");
    // Holds for this step only; null leaves the decision to the result and the trip.
    const duty = event === "unreadable" || event === "trip by trip" ? summaries[event] : null;
    // Another day has no trip to tell about, so the answer is null while `is` keeps its value.
    // That is why "location_disabled" comes back in the step after it.
    expect(whyUntracked(is, duty, event === "other day" ? null : { status })).toBe(told);
  }
});
