/*
 * Plays a driver through a working day on the app, then compares the platform's data with what the
 * app said about the deeds. The deeds and checks work on the runtime, tracking and crash prompt in
 * `screens`, which `openScreens` replaces at a sign-in, so it has to run before them. Notice
 * choices and crash answers are noted as "unknown" before they are tried, and get a verdict once
 * the app gives one. The complaints rest on these notes: what was told as saved must have arrived,
 * while "unknown" leaves both outcomes open.
 */
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { type Person } from "../../../standin/people";
import { type PlatformData } from "../../../standin/platform-data";
import { pause } from "../../async/clock";
import { type WholeApp } from "../../core/testing/whole-app";
import { pendingEvents, viewTrips } from "../../driver/days";
import { type DriverRuntime } from "../../driver/runtime";
import { createWorkingDriver } from "../../driver/testing/working-driver";
import { type DriverOp } from "../../driver/types";
import { type CrashAnswer } from "../../tracking/base/safety-store";
import { createCrashPrompt, type CrashPrompt, currentCrash } from "../driver/safety/crash-prompt";
import { noteDeed, type PersonAtWork, type Told, type World } from "./person-at-work";

interface Screens {
  app: WholeApp;
  runtime: DriverRuntime;
  prompt: CrashPrompt;
  /**
   * Turns false when these screens close, so that a deed still waiting on them can tell that their
   * answer no longer counts.
   */
  isOpen: boolean;
}

interface NoticeDeed {
  choice: DriverNoticeChoice["choice"];
  at: number;
  told: Told;
}

interface CrashDeed {
  answer: CrashAnswer;
  told: Told;
}

/** A driver who delivers, shares the position and answers what the phone asks. */
export function createDriverAtWork(world: World, person: Person, random: () => number): PersonAtWork {
  const { phone, clock, platform } = world;
  const { sub: subject, employeeCode } = person;
  const delivering = createWorkingDriver(world, person, random);
  const choices: NoticeDeed[] = [];
  /** The driver's answers to each crash, the last one at the end. */
  const answers = new Map<string, CrashDeed[]>();
  // Draws from the random function passed in, so the same numbers lead to the same day.
  const chance = (share: number) => random() < share;
  let screens: Screens;

  // On some mornings the truck has left before anybody looks at the phone.
  const [firstTrip] = platform.data.tripsOf(employeeCode!).filter(({ status }) => status === "planned");
  if (firstTrip && chance(0.5)) {
    Object.assign(firstTrip, { status: "in_progress", startedAt: new Date(clock.now()).toISOString() });
  }

  // Hands the unsent events to the view along with today's trips, so that a step still waiting on
  // the phone can count. Gives undefined when the view has no trips or none is in progress.
  const tripUnderWay = () => {
    const { days, today, pending } = screens.runtime.getSnapshot();
    return viewTrips(days[today], pendingEvents(pending))?.find(({ status }) => status === "in_progress");
  };

  async function deliver(): Promise<void> {
    const { app, runtime } = screens;
    await delivering.work({ device: app.phone }, runtime);
  }

  // A failure ends up in the note and isn't thrown, so `share` goes on to start the duty even if
  // the choice was not saved.
  async function answerNotice(choice: NoticeDeed["choice"]): Promise<void> {
    const { tracking } = screens.app;
    await noteDeed(choices, { choice, at: clock.now() }, () =>
      tracking.recordDutyNoticeChoice(subject, "en", choice),
    );
  }

  async function share(): Promise<void> {
    const { tracking } = screens.app;
    const trip = tripUnderWay();
    // Allows what sharing needs, as the screens have every driver do who wants to share.
    phone.location.enabled = true;
    phone.permissions.location = "granted";
    if (person.dutyTracking) {
      // Looks at the last choice made, whatever was told about it. With no choice yet, or after
      // "not_now", the driver answers "read" first; after a "read" he doesn't answer again.
      if (choices.at(-1)?.choice !== "read") await answerNotice("read");
      return tracking.startDriverDuty(subject, trip?.id);
    }
    // Without duty tracking, sharing belongs to a trip, so there is nothing to start between
    // trips. A duty above starts even without one.
    if (!trip) return;
    const notice = { notificationTitle: "Sharing", notificationBody: "Open the trip to stop" };
    await tracking.startTripTracking({ subject, trip, ...notice });
  }

  async function stopSharing(): Promise<void> {
    const { tracking } = screens.app;
    await (person.dutyTracking ? tracking.stopDriverDuty(subject) : tracking.stopTripTracking(subject));
  }

  function drive(): void {
    const { lat, lng } = phone.truck.state();
    // A tenth of a degree of latitude is about 11 km, so at 60 km/h the drive lasts some eleven
    // minutes.
    phone.truck.drive([{ to: { lat: lat + 0.1, lng }, kmh: 60, accelerationMps2: 2 }]);
  }

  /** Lets the driver have an accident, for which he must be driving. */
  async function haveAccident(): Promise<void> {
    if (chance(0.5)) await share();
    drive();
    // At 2 m/s² the truck needs about 8.3 s to reach 60 km/h (16.7 m/s), so it is at full speed
    // when the crash comes after 15 s.
    await pause(screens.app.phone.clock, 15_000);
    phone.crash();
    await pause(screens.app.phone.clock, 3_000);
    // An accident left unanswered here can still be answered by a later deed, as long as the
    // prompt shows it.
    if (chance(0.7)) await answerCrash();
  }

  async function answerCrash(): Promise<void> {
    // Held on to, since `screens` may belong to another sign-in by the time the answer is through.
    const shown = screens;
    const { prompt } = shown;
    const crash = currentCrash(prompt.getState());
    if (!crash) return;
    const entry: CrashDeed = { answer: chance(0.5) ? "ok" : "help", told: "unknown" };
    // Noted before the attempt. The list keeps this same object, so the verdict set below shows up
    // in it.
    answers.set(crash.id, [...(answers.get(crash.id) ?? []), entry]);
    await prompt.respond(entry.answer);
    // The prompt reports a failed save in its state, so the verdict is read from there. If the
    // screens closed meanwhile, it stays "unknown".
    if (shown.isOpen) entry.told = prompt.getState().saveFailed ? "not saved" : "saved";
  }

  return {
    person,
    openScreens(app) {
      const runtime = app.driver.driverRuntime(subject);
      const release = app.driver.retainDriverRuntime();
      const { clock, appState, notifications } = app.phone;
      const prompt = createCrashPrompt({ subject, clock, appState, notifications, tracking: app.tracking });
      const closePrompt = prompt.start();
      // An object of its own for this opening: the returned function marks this one as closed,
      // even if `screens` already holds the next.
      const opened = { app, runtime, prompt, isOpen: true };
      screens = opened;
      return () => {
        opened.isOpen = false;
        closePrompt();
        release();
      };
    },
    deeds: [
      [40, "delivers", deliver],
      [4, "takes back", () => delivering.undo({ device: screens.app.phone }, screens.runtime)],
      [3, "looks after refused steps", () => delivering.settleRefused(screens.runtime)],
      ...(person.dutyTracking ? ([[3, "defers the notice", () => answerNotice("not_now")]] as const) : []),
      [10, "shares", share],
      [2, "stops sharing", stopSharing],
      [8, "drives off", drive],
      [8, "has an accident", haveAccident],
      [4, "answers a crash", answerCrash],
    ],
    // While the runtime isn't ready or its storage fails, the snapshot can't prove that anything
    // is gone, so nothing is reported. Otherwise it gives the ids of saved steps and photos that
    // are neither waiting, refused, given up nor on the platform. A photo counts as arrived once
    // it is confirmed.
    vanished(data) {
      const { ready, storageOk, pending, rejected } = screens.runtime.getSnapshot();
      if (!ready || !storageOk) return [];
      const shown = new Set([...pending, ...rejected].map(idOf));
      return delivering.deeds
        .filter(({ told }) => told === "saved")
        .flatMap(({ events, photos }) => [...events, ...photos].map(({ clientId }) => clientId))
        .filter((id) => !shown.has(id) && !delivering.givenUp.has(id))
        .filter((id) => !data.events.has(id) && !data.photos.get(id)?.confirmedAt);
    },
    // Ten minutes pass before both rounds of settling, and ten more at the end, so that what the
    // last round set off can still be sent.
    async finishDay() {
      await world.until(stopSharing());
      for (const retries of [1, 0]) {
        await clock.advance(10 * 60_000);
        await world.until(delivering.settleRefused(screens.runtime, retries));
      }
      await clock.advance(10 * 60_000);
    },
    complaints: (data) => [
      ...deliveryComplaints(data),
      ...choiceComplaints(data),
      ...[...answers].flatMap(([id, said]) => crashComplaints(data, id, said)),
    ],
  };

  function deliveryComplaints(data: PlatformData): string[] {
    const { deeds, givenUp } = delivering;
    const { pending, rejected, unreadable } = screens.runtime.getSnapshot();
    // Steps that were given up or refused may be missing from the platform without being lost.
    const settled = new Set([...givenUp, ...rejected.map(idOf)]);
    const left = pending.length + unreadable;
    const complaints = left > 0 ? [`${left} steps are left on the phone`] : [];
    for (const { told, events, photos } of deeds) {
      for (const event of events) {
        const entry = data.events.get(event.clientId);
        const step = `${event.type} ${event.clientId}`;
        if (told === "saved" && !entry && !settled.has(event.clientId)) complaints.push(`${step} is lost`);
        if (told === "not saved" && entry) complaints.push(`${step} was said to be unsaved`);
        if (entry && entry.driver !== employeeCode) complaints.push(`${step} is under ${entry.driver}`);
        // The time of a departure may differ, since a clock that is far too fast doesn't date departures.
        const isRedated = event.type === "trip.started";
        // Takes over the platform's time for a departure, so that the comparison below still
        // covers all its other fields.
        const sent = entry && isRedated ? { ...event, occurredAt: entry.event.occurredAt } : event;
        if (entry && JSON.stringify(entry.event) !== JSON.stringify(sent)) complaints.push(`${step} differs`);
      }
      for (const { clientId, stopId } of told === "saved" ? photos : []) {
        if (settled.has(clientId)) continue;
        const photo = data.photos.get(clientId);
        // The bytes must spell the photo's own id: for the id "a1" they read "photo a1". A
        // mixed-up or cut-off upload therefore counts as lost.
        const isWhole = photo?.confirmedAt && new TextDecoder().decode(photo.bytes!) === `photo ${clientId}`;
        if (!isWhole) complaints.push(`photo ${clientId} is lost`);
        else if (photo.driver !== employeeCode || photo.request.stopId !== stopId)
          complaints.push(`photo ${clientId} is misfiled`);
      }
    }
    return complaints;
  }

  // Compares numbers, not contents. With three choices saved and one unknown, three or four on the
  // platform are right, while two or five bring a complaint.
  function choiceComplaints(data: PlatformData): string[] {
    const kept = [...data.noticeChoices.values()].filter(({ driver }) => driver === employeeCode);
    const told = (...said: Told[]) => choices.filter((deed) => said.includes(deed.told)).length;
    const isRight = told("saved") <= kept.length && kept.length <= told("saved", "unknown");
    return isRight ? [] : [`${kept.length} notice choices instead of ${told("saved")}`];
  }

  function crashComplaints(data: PlatformData, id: string, said: CrashDeed[]): string[] {
    const crash = data.crashes.get(id);
    if (crash?.driver !== employeeCode) return [`crash ${id} is lost`];
    const lastSaved = said.findLastIndex(({ told }) => told === "saved");
    // The last saved answer replaces those before it, but a later unknown one may have arrived
    // too. After "ok" saved and "help" unknown, both are possible; had "help" been "not saved",
    // just "ok" would be. Without a saved answer, the crash itself must be there, but what it says
    // isn't checked.
    const possible = said.slice(Math.max(0, lastSaved)).filter(({ told }) => told !== "not saved");
    const last = crash.responses.at(-1)?.answer ?? crash.answer;
    const isRight = lastSaved < 0 || possible.some(({ answer }) => answer === last);
    return isRight ? [] : [`crash ${id} says ${last}`];
  }
}

const idOf = (op: DriverOp) => (op.kind === "event" ? op.event : op.photo).clientId;
