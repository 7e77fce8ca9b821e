import { VisitPlanSchema } from "@tarvo/domain/sales/visits/visit-plan";
import { VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { probeDatabase } from "../src/screens/employee/pulse/owner-client";
import { createWorkApi } from "../src/screens/employee/tasks/work-api";
import { createPolicySession } from "../src/screens/employee/terms/policy-session";
import { TERMS_VERSION } from "../src/screens/employee/terms/policy-text";
import { createApiClient } from "../src/services/platform/api-client";
import { faults } from "./misbehaviour";
import { type Person } from "./people";
import { address, openPlatform, salem, salesman } from "./testing/open-platform";

function openOffice() {
  const { platform, clock, identity } = openPlatform();
  // Clients differ only in their token, which is fetched once and then reused for every request.
  const signIn = (person: Person) => {
    const { accessToken } = identity.signIn(person);
    const getToken = async () => accessToken;
    return createApiClient({ baseUrl: address, clock, fetchImpl: platform.fetch, getToken });
  };
  return { platform, signIn };
}

test("a task goes from its acknowledgement to the submitted result", async () => {
  const { signIn } = openOffice();
  const work = createWorkApi(signIn(salesman));
  const first = await work.tasks();
  const second = await work.tasks(first.nextCursor!);
  // The two pages together hold every task, so the cursor neither skips nor repeats any by count.
  expect(first.tasks.length + second.tasks.length).toBe(first.total);
  expect(first.quoteFollowUps).toMatchObject([{ overdue: true }, { overdue: false }]);

  const [task, older] = first.tasks;
  expect(task?.status).toBe("open");
  const submit = { action: "done", text: "سُلّمت القائمة للثلاثة" } as const;
  // The result is refused with 409 while the task is still open and its steps are undone. The same
  // object succeeds below after the acknowledgement and the steps.
  await expect(work.update(task!.id, submit)).rejects.toMatchObject({ status: 409 });
  await work.update(task!.id, { action: "received" });
  for (const { id } of task!.steps) await work.update(task!.id, { action: "step", stepId: id, done: true });
  // The array must match in length, so this also shows that acknowledging and ticking steps add no
  // messages.
  expect(await work.update(task!.id, submit)).toMatchObject({
    status: "done",
    messages: [{ text: submit.text, mine: true }],
  });

  // The cursor leads back to the two oldest messages, and the null after them says that nothing
  // older is left.
  const earlier = await work.messages(older!.id, older!.messagesNextCursor!);
  expect(earlier).toMatchObject({ messages: [{ mine: true }, { mine: false }], nextCursor: null });
  // Someone else's task answers 404, just as one that does not exist would.
  await expect(createWorkApi(signIn(salem)).update(task!.id, { action: "received" })).rejects.toMatchObject({
    status: 404,
  });
});

test("a reply that comes again, since its answer was lost, is there once", async () => {
  const work = createWorkApi(openOffice().signIn(salesman));
  const { tasks } = await work.tasks();
  // Takes an open task without steps, so that no step has to be ticked before the result.
  const { id } = tasks.find(({ status, steps }) => status === "open" && steps.length === 0)!;
  const comment = { action: "comment", text: "اتصلت ولم يردوا" } as const;
  const result = { action: "done", text: "حُدّثت الأرقام" } as const;
  // The comment goes twice here, and the result once here and once below. Four updates must leave
  // just two messages.
  for (const update of [comment, comment, result]) await work.update(id, update);
  expect(await work.update(id, result)).toMatchObject({
    status: "done",
    messages: [{ text: comment.text }, { text: result.text }],
  });
});

test("a visit sent twice counts once, is told before the next one, and its customer is due on the day agreed", async () => {
  const { platform, signIn } = openOffice();
  const client = signIn(salesman);
  const planOf = async (date: string) =>
    VisitPlanSchema.parse(await client.request(`/v1/me/visit-plan?date=${date}`));
  const { items, counts } = await planOf("2026-03-02");
  // The shops data has three customers with a next step and three without visits, which fits
  // followUp 3 and neverVisited 3.
  expect(counts).toMatchObject({ total: items.length, overdue: 5, followUp: 3, neverVisited: 3 });

  const { customerNo } = items[0]!;
  const path = `/v1/customers/${customerNo}/visit-preparation?receivers=true`;
  expect(VisitPreparationSchema.parse(await client.request(path)).nearby).not.toEqual([]);
  // 05:00Z is 08:00 at +03:00, so the visit falls on the plan's own day. The position is left
  // empty and a reason given in its place.
  const visit = {
    clientId: "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e",
    customerNo,
    startedAt: "2026-03-02T05:00:00Z",
    endedAt: "2026-03-02T05:20:00Z",
    lat: null,
    lng: null,
    accuracyM: null,
    noLocationReason: "skipped",
    outcome: "طلب عينة",
    deal: false,
    notes: "أبيض فقط",
    nextAction: "إحضار العينة",
    nextActionDate: "2026-03-05",
  };
  await client.request("/v1/visits", { method: "POST", json: visit });
  // The same clientId again, as after a lost answer: the request must succeed without adding a
  // second visit.
  await client.request("/v1/visits", { method: "POST", json: visit });
  expect(platform.data.sales.visits.size).toBe(1);
  const { visits } = VisitPreparationSchema.parse(await client.request(path));
  // The outcome and the notes come back as one text, the outcome on the first line.
  expect(visits[0]?.notes).toBe("طلب عينة\nأبيض فقط");
  const isDue = async (date: string) =>
    (await planOf(date)).items.find((item) => item.customerNo === customerNo);
  // Once visited, the customer leaves that day's plan and returns on the agreed 5 March as a
  // follow-up.
  expect(await isDue("2026-03-02")).toBeUndefined();
  expect(await isDue("2026-03-05")).toMatchObject({ reason: "follow_up", nextAction: "إحضار العينة" });
  // A driver is refused with 403, although the customer exists.
  await expect(signIn(salem).request(path)).rejects.toMatchObject({ status: 403 });
});

test("the terms are accepted by each user, and only then come the choices", async () => {
  const { signIn } = openOffice();
  // Each call makes a fresh session with nothing cached, so acceptance can only come from the
  // platform.
  const sessionOf = (person: Person, version = TERMS_VERSION) => {
    const client = signIn(person);
    return createPolicySession({
      version,
      request: ({ path, ...request }) => client.request(path, request),
      readCached: async () => false,
      remember: async () => undefined,
      patience: async () => undefined,
    });
  };
  const session = sessionOf(salem);
  // A choice made before accepting ends in an error. The same choice goes through after the
  // acceptance and leaves workflowMetrics false.
  await session.run({ purpose: "pilotFeedback", allowed: true }, "ar");
  expect(session.getState().problem).toBe("error");
  await session.run("accept", "ar");
  await session.run({ purpose: "pilotFeedback", allowed: true }, "ar");
  expect(session.getState()).toMatchObject({ accepted: true, pilotFeedback: true, workflowMetrics: false });

  // The first user's acceptance must not count for this one, though both use the same platform.
  const other = sessionOf(salesman);
  await other.run("read", "ar");
  expect(other.getState()).toMatchObject({ accepted: false, problem: null });
  // Accepting a version other than the current one is reported as changed, not as a plain error.
  const outdated = sessionOf(salem, "2025-01-01");
  await outdated.run("accept", "ar");
  expect(outdated.getState().problem).toBe("changed");
});

test("a paused database says when to ask again", async () => {
  const { platform, signIn } = openOffice();
  // The fault lasts until stop is called, and its 5 seconds must reach the caller as
  // retryAfterSeconds.
  const stop = platform.misbehave(faults.waking(5));
  expect(await probeDatabase(signIn(salem))).toEqual({ status: "waking", retryAfterSeconds: 5 });
  stop();
  expect(await probeDatabase(signIn(salem))).toEqual({ status: "ready" });
});
