/*
 * Plays a sales representative through a day of visits and replies to tasks, and checks that the
 * app's word about them holds. Both kinds of work take several deeds: a visit is started by one
 * and finished by a later one, and a reply is typed first and sent later. The deeds use the visit
 * day and the task work in `screens`, which `openScreens` must have filled. Their notes are
 * compared with the platform's data, while unsent replies are checked as soon as a new process has
 * read them.
 */
import { isDeepStrictEqual } from "node:util";
import { type Person } from "../../../standin/people";
import { type PlatformData } from "../../../standin/platform-data";
import { pause } from "../../async/clock";
import { type WholeApp } from "../../core/testing/whole-app";
import { openVisitDay } from "../../visits/create";
import { type VisitDay } from "../../visits/visit-day";
import { type MyDayWork } from "../employee/tasks/my-day-work";
import { openMyDay } from "../employee/tasks/open-my-day";
import { type TaskDrafts } from "../employee/tasks/task-drafts";
import { noteDeed, type PersonAtWork, type Told, type World } from "./person-at-work";

/**
 * One attempt to save a visit. Several may share a `clientId`, since a visit that wasn't saved
 * stays open and is finished again with new words.
 */
interface VisitDeed {
  clientId: string;
  customerNo: string;
  outcome: string;
  told: Told;
}

interface ReplyDeed {
  taskId: string;
  text: string;
  told: Told;
}

/** A sales representative who visits customers and answers the manager. */
export function createRepresentativeAtWork(world: World, person: Person, random: () => number): PersonAtWork {
  const visits: VisitDeed[] = [];
  const replies: ReplyDeed[] = [];
  /** The unsent replies as the phone may have kept them; only one while that is known. */
  let kept: TaskDrafts[] = [{}];
  // Complaints about unsent replies, gathered during the day because the platform's data can't
  // show them.
  const seen: string[] = [];
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)];
  let written = 0;
  // The counter makes every text of this person different, so a text is enough to find its reply
  // or visit again.
  const words = () => `${person.nameEn}'s words ${(written += 1)}`;
  let screens: { app: WholeApp; day: VisitDay; work: MyDayWork; isOpen: boolean };

  async function visit(): Promise<void> {
    const { day } = screens;
    const { visit: open, plan, ready } = day.getState();
    if (!ready) return;
    // An open visit is finished before another customer is opened.
    if (open) return finishVisit();
    const customer = pick(plan?.items ?? []);
    if (!customer) return;
    await day.openCustomer(customer.customerNo);
    await day.start({ withLocation: random() < 0.5 });
  }

  async function finishVisit(): Promise<void> {
    const { day } = screens;
    const { clientId, customerNo } = day.getState().visit!.arrival;
    const outcome = words();
    day.edit({ outcome, noFollowUp: true });
    // Leaves the outcome typed but unsaved at times. The visit stays open, and the next deed
    // overwrites the text.
    if (random() < 0.3) return;
    await noteDeed(visits, { clientId, customerNo, outcome }, async () => {
      await day.save();
      // A visit that is still open after saving means failure; throwing makes `noteDeed` write
      // "not saved".
      if (day.getState().visit) throw new Error("Not saved");
    });
  }

  async function reply(): Promise<void> {
    const shown = screens;
    const { app, work } = shown;
    const { list, draftsReady, drafts } = work.getState();
    if (!draftsReady) return;
    if (!list) return work.load();
    const task = pick(list.tasks)!;
    const draft = drafts[task.id];
    if (draft === undefined) {
      work.editDraft(task.id, words());
      await pause(app.phone.clock, 1_000);
      const { drafts: typed, draftFailure } = work.getState();
      // A second after typing, with the screens still open and no failure, the typed drafts count
      // as kept and older possibilities go. If the app closed meanwhile, all of them stay, since
      // any may be what the phone holds.
      if (shown.isOpen && !draftFailure) kept = [typed];
      return;
    }
    // After a failure only the list tells whether the reply has arrived.
    await work.load();
    const latest = work.getState();
    if (latest.failure) return;
    const arrived = latest.list?.tasks.find(({ id }) => id === task.id)?.messages;
    // The reply got through although its draft is still there, so the draft is emptied; sending it
    // again would make it stand twice.
    if (arrived?.some(({ text }) => text === draft)) work.editDraft(task.id, "");
    else {
      await noteDeed(replies, { taskId: task.id, text: draft }, async () => {
        await work.update(task.id, { action: "comment", text: draft });
        if (!work.getState().confirmed) throw new Error("Not confirmed");
      });
    }
  }

  /** Checks that a new process of the app finds the drafts that the one before has kept. */
  function followDrafts(work: MyDayWork): void {
    let isRead = false;
    let last = work.getState().drafts;
    work.subscribe(() => {
      const { drafts, draftsReady, draftFailure } = work.getState();
      // Until the first reading is done, a change is what the phone held and has to match `kept`.
      // Later changes come from typing or sending and become new possibilities. From [{}], typing
      // "A" gives both {} and the draft with "A", and a process that ends right then may leave
      // either.
      if (isRead && drafts !== last) kept.push(drafts);
      const isFound = draftFailure || kept.some((known) => isDeepStrictEqual(known, drafts));
      if (!isRead && draftsReady && !isFound) seen.push(`unsent replies became ${JSON.stringify(drafts)}`);
      isRead ||= draftsReady;
      last = drafts;
    });
  }

  return {
    person,
    openScreens(app) {
      const token = app.session.getState().session!.accessToken;
      const day = openVisitDay(app.services, token);
      const work = openMyDay(app.services, person.sub);
      // Subscribes before mounting, so that the first reading of the drafts can't be missed.
      followDrafts(work);
      const stops = [day.mount(), work.mount()];
      const opened = { app, day, work, isOpen: true };
      screens = opened;
      void work.load();
      return () => {
        opened.isOpen = false;
        stops.forEach((stop) => stop());
      };
    },
    deeds: [
      [40, "visits", visit],
      [15, "replies", reply],
    ],
    vanished(data) {
      const { ready, pendingCount } = screens.day.getState();
      const saved = new Set(visits.filter(({ told }) => told === "saved").map(({ clientId }) => clientId));
      // The app tells how many visits wait, but not which. If three saved visits haven't arrived
      // and two are pending, one is gone, and all three ids are returned.
      const waiting = [...saved].filter((id) => !data.sales.visits.has(id));
      return ready && waiting.length > pendingCount ? waiting : [];
    },
    finishDay: () => world.clock.advance(10 * 60_000),
    complaints: (data) => [...seen, ...visitComplaints(data), ...replyComplaints(data)],
  };

  function visitComplaints(data: PlatformData): string[] {
    const { pendingCount, error } = screens.day.getState();
    const complaints = pendingCount > 0 ? [`${pendingCount} visits are left on the phone: ${error}`] : [];
    for (const clientId of new Set(visits.map((deed) => deed.clientId))) {
      const deeds = visits.filter((deed) => deed.clientId === clientId);
      const kept = data.sales.visits.get(clientId);
      const last = deeds.findLastIndex(({ told }) => told === "saved");
      // The platform may hold the last saved outcome or a later unknown one. With "1" saved, "2"
      // not saved and "3" unknown, "1" and "3" are right.
      const possible = deeds.slice(Math.max(0, last)).filter(({ told }) => told !== "not saved");
      // A visit that was never said to be saved may be missing, but if it did arrive, it must
      // match an attempt whose result is unknown.
      if (last < 0 && !kept) continue;
      const isRight = possible.some(
        ({ outcome, customerNo }) =>
          kept?.salesman === person.employeeCode &&
          kept.visit.outcome === outcome &&
          kept.visit.customerNo === customerNo,
      );
      if (!isRight)
        complaints.push(`visit ${clientId} says ${kept?.visit.outcome}, not ${deeds[last]?.outcome}`);
    }
    return complaints;
  }

  function replyComplaints(data: PlatformData): string[] {
    return [...new Set(replies.map(({ text }) => text))].flatMap((text) => {
      const tried = replies.filter((deed) => deed.text === text);
      const kept = data.work.tasks.flatMap(({ id, messages }) =>
        messages.filter((message) => message.text === text).map(() => id),
      );
      const isSent = tried.some(({ told }) => told === "saved");
      // Attempts with the same text come from the draft of one task, so the first tells where the
      // reply belongs. It may stand there once at most, and must stand there if any attempt was
      // told as saved; after unknown attempts alone, none or one is right.
      const isRight = kept.length <= 1 && kept.every((id) => id === tried[0]!.taskId);
      return isRight && (kept.length === 1 || !isSent) ? [] : [`reply "${text}" stands ${kept.length} times`];
    });
  }
}
