import { type WorkMessage, type WorkTask } from "@tarvo/domain/people/work-tasks";
import { faults } from "../../../../standin/misbehaviour";
import { people } from "../../../../standin/people";
import { config } from "../../../../standin/testing/connected-phone";
import { createCore } from "../../../core/create";
import { createWholeApp } from "../../../core/testing/whole-app";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { testToken } from "../../../services/sign-in/testing/token";
import { createSqliteKv } from "../../../services/sql/key-value";
import { openMyDay } from "./open-my-day";
import { currentTask, emptyText, taskMilestones } from "./task-rules";

const id = (number: number) => `00000000-0000-4000-8000-${String(number).padStart(12, "0")}`;

const message = (number: number, createdAt: string, text = `Message ${number}`): WorkMessage => ({
  id: id(number),
  text,
  authorName: null,
  createdAt,
  mine: false,
});

const task = (number: number, changes: Partial<WorkTask> = {}): WorkTask => ({
  id: id(number),
  employeeId: id(900),
  title: `Task ${number}`,
  detail: "",
  dueAt: null,
  status: "open",
  steps: [],
  meetingId: null,
  meetingActionItemId: null,
  meetingSummary: null,
  messages: [],
  messagesNextCursor: null,
  createdAt: "2026-03-01T08:00:00Z",
  ...changes,
});

const page = (tasks: WorkTask[], nextCursor: string | null = null) => ({
  total: 3,
  nextCursor,
  tasks,
  employeeLinked: true,
});

/** One employee's list on one phone, against a server that gives the next of `answers` to each request. */
async function createDay(...answers: unknown[]) {
  const requests: { path: string; body: unknown }[] = [];
  const simulated = createSimulatedPhone({
    fetch: async (address, init) => {
      const { pathname, search } = new URL(String(address));
      requests.push({ path: pathname + search, body: init?.body && JSON.parse(String(init.body)) });
      return Response.json(await answers.shift());
    },
  });
  const { services } = createCore(simulated.restart(), config, async () => undefined);
  const kv = createSqliteKv(await services.getDb());
  const work = openMyDay({ ...services, accessToken: async () => testToken({ sub: "rep" }) }, "rep");
  const stored = async () => JSON.parse((await kv.get("work:reply-drafts:rep")) ?? "{}");
  return { simulated, work, kv, requests, stored, state: work.getState };
}

test("a further page joins the list, and the first page replaces it together with the older messages", async () => {
  const older = message(1, "2026-03-01T08:00:00Z");
  const oldest = message(2, "2026-02-01T08:00:00Z");
  const withHistory = task(1, { messagesNextCursor: "m/1" });
  const { work, state, requests } = await createDay(
    page([withHistory, task(2)], "next page"),
    { messages: [older], nextCursor: "m/2" },
    { messages: [oldest], nextCursor: null },
    page([task(2, { title: "Newer" }), task(3)]),
    page([task(1)]),
  );
  work.mount();
  await work.load();
  await work.loadEarlierMessages(id(1));
  await work.loadEarlierMessages(id(1));
  await work.loadMore();
  expect(state().list?.tasks.map(({ title }) => title)).toEqual(["Task 1", "Newer", "Task 3"]);
  expect(state().list?.nextCursor).toBeNull();
  expect(state().list?.tasks[0]?.messages).toEqual([oldest, older]);
  await work.load();
  expect(state().list?.tasks).toEqual([task(1)]);
  expect(requests.map(({ path }) => path)).toEqual([
    "/v1/me/tasks?limit=10",
    `/v1/me/tasks/${id(1)}/messages?cursor=m%2F1`,
    `/v1/me/tasks/${id(1)}/messages?cursor=m%2F2`,
    "/v1/me/tasks?limit=10&cursor=next%20page",
    "/v1/me/tasks?limit=10",
  ]);
});

test.each([
  ["they stay", 4, 0],
  ["after more than a page from the manager, all can be loaded again", 7, 3],
])("a reply hides nothing between the earlier messages and the newest: %s", async (_then, count, loads) => {
  const all = [1, 2, 3, 4, 5, 6, 7].map((number) => message(number, `2026-03-0${number}T08:00:00Z`));
  const pageTo = (end: number) => ({
    messages: all.slice(Math.max(0, end - 2), end),
    nextCursor: end > 2 ? `m/${end - 2}` : null,
  });
  const taskWith = ({ messages, nextCursor }: ReturnType<typeof pageTo>) =>
    task(1, { messages, messagesNextCursor: nextCursor });
  const { work, state } = await createDay(
    page([taskWith(pageTo(3))]),
    pageTo(1),
    taskWith(pageTo(count)),
    ...[5, 3, 1].map(pageTo),
  );
  work.mount();
  await work.load();
  await work.loadEarlierMessages(id(1));
  await work.update(id(1), { action: "comment", text: `Message ${count}` });
  for (let load = 0; load < loads; load += 1) await work.loadEarlierMessages(id(1));
  expect(state().list?.tasks).toEqual([task(1, { messages: all.slice(0, count) })]);
});

test("a second step while one runs is dropped, and a silent server ends it after 15 seconds", async () => {
  const { simulated, work, state, requests } = await createDay(new Promise(() => undefined));
  work.mount();
  const load = work.load();
  await work.update(id(1), { action: "received" });
  expect(state().busy).toBe(true);
  await simulated.clock.advance(15_000);
  await load;
  expect(state()).toMatchObject({ busy: false, failure: "load", list: null });
  expect(requests).toHaveLength(1);
});

test("a reply sent leaves the phone, one changed meanwhile stays, and drafts outlive the screen", async () => {
  let confirm = (_task: WorkTask) => {};
  const late = new Promise((resolve) => (confirm = resolve));
  const { simulated, work, state, stored, requests } = await createDay(page([task(1)]), task(1), late);
  const leave = work.mount();
  await work.load();
  work.editDraft(id(2), "Later");
  work.editDraft(id(1), " On my way ");
  await work.update(id(1), { action: "comment", text: "On my way" });
  expect(requests[1]?.body).toEqual({ action: "comment", text: "On my way" });
  expect([state().drafts, state().confirmed]).toEqual([{ [id(2)]: "Later" }, true]);

  work.editDraft(id(1), "Done");
  const sending = work.update(id(1), { action: "done", text: "Done" });
  work.editDraft(id(1), "Done, and");
  leave();
  confirm(task(1, { status: "done" }));
  await sending;
  await simulated.clock.settle();
  expect(await stored()).toEqual({ [id(1)]: "Done, and", [id(2)]: "Later" });
});

test("a reply whose answer was lost is not offered for sending again once the list shows it", async () => {
  const sent = { ...message(2, "2026-03-02T05:00:00Z", "Done"), mine: true };
  const earlier = { ...sent, id: id(1) };
  const managers = { ...sent, id: id(3), mine: false };
  const { work, state } = await createDay(
    page([task(1, { messages: [earlier] })]),
    "lost",
    page([task(1, { messages: [earlier, managers] })]),
    page([task(1, { messages: [earlier, managers, sent] })]),
  );
  work.mount();
  await work.load();
  work.editDraft(id(1), "Done");
  await work.update(id(1), { action: "comment", text: "Done" });
  expect(state()).toMatchObject({ failure: "update", drafts: { [id(1)]: "Done" } });
  await work.load();
  expect([state().drafts, state().confirmed]).toEqual([{ [id(1)]: "Done" }, false]);
  await work.load();
  expect([state().drafts, state().confirmed]).toEqual([{}, true]);
});

test("an answer about another task changes nothing, and a manager's action is never sent", async () => {
  const { work, state, requests } = await createDay(
    page([task(1)]),
    task(1, { status: "received" }),
    task(2),
  );
  work.mount();
  await work.load();
  await work.update(id(1), { action: "received" });
  expect(state()).toMatchObject({ failure: null, confirmed: true });
  await work.update(id(1), { action: "received" });
  expect(state()).toMatchObject({ failure: "update", confirmed: false });
  expect(state().list?.tasks).toEqual([task(1, { status: "received" })]);
  await work.update(id(1), { action: "verify" });
  expect(state().failure).toBe("update");
  expect(requests).toHaveLength(3);
});

test("a word that came after this build hides no task, and a row that can't be read no other", async () => {
  const followUp = { source: "tarvo", id: id(5), number: "Q-5", nextFollowUp: "2026-03-02", overdue: false };
  const told = message(1, "2026-03-01T08:00:00Z");
  const odd = { ...told, text: null as never };
  const { work, state } = await createDay(
    {
      ...page([
        task(1, { status: "paused" as never, messages: [odd, told] }),
        task(3, { title: null as never }),
        task(2, { messages: [odd] }),
      ]),
      quoteFollowUps: [{ ...followUp, source: "a marketplace" }, followUp],
    },
    { ...task(2, { messages: [odd] }), status: "paused" },
  );
  work.mount();
  await work.load();
  expect(state().list?.tasks).toEqual([task(1, { status: "received", messages: [told] }), task(2)]);
  expect(state().list?.quoteFollowUps).toEqual([followUp]);
  await work.update(id(2), { action: "received" });
  expect(state()).toMatchObject({ failure: null, confirmed: true });
  expect(state().list?.tasks[1]).toEqual(task(2, { status: "received" }));
});

test("null hides neither a task without steps nor a message, but steps that can't be read hide their task", async () => {
  const told = message(1, "2026-03-01T08:00:00Z");
  const { work, state } = await createDay(
    page([
      task(1, { steps: null as never, messages: [{ ...told, textEn: null as never }] }),
      task(2, { steps: ["odd"] as never }),
    ]),
  );
  work.mount();
  await work.load();
  expect(state().list?.tasks).toEqual([task(1, { messages: [told] })]);
});

test("a further page without anything that can be read leads on to the next one", async () => {
  const oldest = message(1, "2026-02-01T08:00:00Z");
  const odd = { ...oldest, text: null };
  const { work, state } = await createDay(
    page([task(1, { messagesNextCursor: "m/1" })], "2"),
    { messages: [odd], nextCursor: "m/2" },
    { messages: [odd, oldest], nextCursor: null },
    page([{ ...task(2), title: null as never }], "3"),
    page([task(3)]),
  );
  work.mount();
  await work.load();
  for (const messages of [[], [oldest]]) {
    await work.loadEarlierMessages(id(1));
    expect(state()).toMatchObject({ failure: null, list: { tasks: [{ messages }] } });
  }
  for (let pages = 0; pages < 2; pages += 1) {
    await work.loadMore();
    expect(state().failure).toBeNull();
  }
  expect(state().list?.tasks.map(({ title }) => title)).toEqual(["Task 1", "Task 3"]);
});

test("a full disk is told, and the text stays on screen until it can be kept", async () => {
  const { simulated, work, state, stored } = await createDay();
  work.mount();
  await simulated.clock.settle();
  simulated.setDiskFull(true);
  work.editDraft(id(1), "Text");
  await simulated.clock.settle();
  expect(state()).toMatchObject({ draftFailure: true, drafts: { [id(1)]: "Text" } });
  simulated.setDiskFull(false);
  work.editDraft(id(1), "Text!");
  await simulated.clock.settle();
  expect(state().draftFailure).toBe(false);
  expect(await stored()).toEqual({ [id(1)]: "Text!" });
});

test.each([
  [
    "only tasks' texts of a sendable length",
    { [id(1)]: "a", task: "b", [id(2)]: "x".repeat(4_001) },
    { [id(1)]: "a" },
  ],
  ["nothing of a list", ["a"], {}],
  ["nothing of a number", 7, {}],
])("the stored drafts give %s", async (_case, value, drafts) => {
  const { simulated, work, kv, state } = await createDay();
  await kv.set("work:reply-drafts:rep", JSON.stringify(value));
  work.mount();
  await simulated.clock.settle();
  expect(state()).toMatchObject({ draftsReady: true, draftFailure: false });
  expect(state().drafts).toEqual(drafts);
});

test("a task can be submitted once it is under way and every step is done", () => {
  const steps = [true, false, false].map((done, index) => ({ id: id(index), text: `${index}`, done }));
  const done = steps.map((step) => ({ ...step, done: true }));
  expect(taskMilestones(task(1, { steps }))).toEqual({
    editable: true,
    completed: 1,
    total: 3,
    next: steps[1],
    ready: false,
  });
  expect(taskMilestones(task(1, { steps: done, status: "received" })).ready).toBe(true);
  expect(taskMilestones(task(1)).ready).toBe(true);
  expect(taskMilestones(task(1, { status: "done" }))).toMatchObject({ editable: false, ready: false });
  expect(currentTask(task(1, { status: "done" }))).toBe(true);
  expect(currentTask(task(1, { status: "verified" }))).toBe(false);
});

test("an empty list says whether more may follow", () => {
  expect(emptyText(page([task(1)], "more"))).toBe("work.emptyPartial");
  expect(emptyText(page([task(1)]))).toBe("work.emptyCurrent");
  expect(emptyText(page([]))).toBe("work.empty");
});

test("what one employee has sent never goes out again in the name of the next", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.clock.advance(1_000);
  const [fahad, imran] = ["Fahad Alqahtani", "Imran Khan"].map((name) =>
    people.find(({ nameEn }) => nameEn === name),
  );
  await world.signIn(app, fahad!);
  const work = openMyDay(app.services, fahad!.sub);
  work.mount();
  await world.until(work.load());

  world.platform.misbehave((act, after) => faults.slow(10_000)(() => faults.signedOut(act, after), after), {
    when: ({ url }) => url.endsWith("/update"),
  });
  const taskId = work.getState().list!.tasks[0]!.id;
  const sending = work.update(taskId, { action: "comment", text: "On my way" });
  await world.until(app.session.signOut());
  await world.signIn(app, imran!);
  await world.until(sending);
  expect(work.getState().failure).toBe("update");
  expect(world.requests.filter(({ path }) => path.endsWith("/update"))).toHaveLength(1);
});
