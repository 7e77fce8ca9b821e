import { createSimulatedPhone } from "../device/simulated/phone";
import { createApiClient } from "../services/platform/api-client";
import { createSqliteKv, KV_TABLE_SQL } from "../services/sql/key-value";
import { createSqliteOutbox, outboxTableSql } from "../services/sql/outbox";
import { type PlannedVisit } from "./plan-answer";
import { loadVisitPreparation } from "./visit-preparation";
import { createVisitQueue } from "./visit-queue";

/** The app of one phone against a server that answers with `answer`. */
function createField(answer: (request: Request) => Response | Promise<Response>) {
  const requests: Request[] = [];
  const simulated = createSimulatedPhone({
    fetch: async (address, init) => {
      const request = new Request(address, init);
      requests.push(request.clone());
      return answer(request);
    },
  });
  const phone = simulated.restart();
  let signedIn = "rep-a";
  const client = createApiClient({
    baseUrl: "https://api.test",
    clock: phone.clock,
    fetchImpl: phone.fetch,
    getToken: async () => signedIn,
  });
  return {
    simulated,
    phone,
    client,
    requests,
    signIn: (subject: string) => void (signedIn = subject),
    identity: async () => signedIn,
  };
}

describe("the visit queue", () => {
  const visit = {
    clientId: "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e",
    customerNo: "C-1",
    startedAt: "2026-03-02T05:00:00.000Z",
    endedAt: "2026-03-02T05:20:00.000Z",
    lat: null,
    lng: null,
    accuracyM: null,
    noLocationReason: "skipped" as const,
    outcome: "Order agreed",
    deal: true,
    nextAction: "none",
    nextActionDate: null,
  };

  async function openQueues(field: ReturnType<typeof createField>) {
    const database = await field.phone.openDatabase("visits.db");
    await database.script(outboxTableSql("salesman_outbox") + KV_TABLE_SQL);
    const shared = {
      store: createSqliteOutbox(database, "salesman_outbox"),
      kv: createSqliteKv(database),
      client: field.client,
      currentIdentity: field.identity,
      isOnline: field.phone.network.isOnline,
      now: field.phone.clock.now,
      newId: field.phone.random.uuid,
    };
    return ["rep-a", "rep-b"].map((subject) => createVisitQueue({ ...shared, subject })) as [
      ReturnType<typeof createVisitQueue>,
      ReturnType<typeof createVisitQueue>,
    ];
  }

  test("sends the fields of a visit that the server keeps, and those only", async () => {
    const field = createField(() => new Response("{}"));
    const [queue] = await openQueues(field);
    await queue.save({ ...visit, satisfied: true });
    await queue.flush();
    const body = await field.requests[0]?.json();
    expect(Object.keys(body)).toEqual([
      "clientId",
      "customerNo",
      "startedAt",
      "endedAt",
      "lat",
      "lng",
      "accuracyM",
      "noLocationReason",
      "outcome",
      "deal",
      "quotationNo",
      "notes",
      "nextAction",
      "nextActionDate",
    ]);
    expect(body).toMatchObject({ ...visit, notes: "", quotationNo: null });
  });

  test.each([
    ["keeps a visit", "a hotspot's page", "\n<html>Sign in to the guest network</html>", 1],
    ["is done with a visit", "nothing", null, 0],
    ["is done with a visit", "a word", "Created", 0],
  ])("%s that was answered with %s", async (_then, _what, body, remaining) => {
    const field = createField(() => new Response(body, { headers: { "Content-Type": "text/html" } }));
    const [queue] = await openQueues(field);
    await queue.save(visit);
    expect(await queue.flush()).toMatchObject({ remaining });
  });

  test("keeps each representative's visits for their own sign-in", async () => {
    const field = createField(() => new Response("{}"));
    const [mine, theirs] = await openQueues(field);
    await mine.save(visit);
    expect(await theirs.pending()).toEqual([]);
    expect((await theirs.status()).pending).toBe(0);
    expect(await theirs.flush()).toEqual({ sent: 0, failed: 0, remaining: 0 });
    field.signIn("rep-b");
    expect(await mine.flush()).toEqual({ sent: 0, failed: 1, remaining: 1 });
    expect(await mine.pending()).toMatchObject([{ lastError: "Visit belongs to another session" }]);
    expect(field.requests).toEqual([]);
    field.signIn("rep-a");
    expect(await mine.flush({ force: true })).toEqual({ sent: 1, failed: 0, remaining: 0 });
    expect((await mine.status()).lastSyncAt).not.toBeNull();
    expect((await theirs.status()).lastSyncAt).toBeNull();
  });

  test("never gives a visit up and refuses one that could never leave", async () => {
    const field = createField(() => new Response(null, { status: 422 }));
    const [queue] = await openQueues(field);
    await queue.save(visit);
    for (let pass = 0; pass < 12; pass += 1) await queue.flush({ force: true });
    expect(await queue.pending()).toMatchObject([{ attempts: 12 }]);
    await expect(queue.save({ ...visit, customerNo: null, shopClientId: visit.clientId })).rejects.toThrow();
    expect(await queue.pending()).toHaveLength(1);
  });
});

describe("visit preparation", () => {
  const entry = {
    customerNo: "C 1",
    name: "مؤسسة",
    nameEn: "Est.",
    district: "العليا",
    districtEn: "Olaya",
  } as PlannedVisit;
  const planned = {
    customer: {
      customerNo: "C 1",
      nameAr: "مؤسسة",
      nameEn: "Est.",
      district: "العليا",
      districtEn: "Olaya",
      mobile: null,
    },
    visits: [],
    nearby: [],
  };

  test("falls back on the day's plan offline, after 15 silent seconds, for a 404, in an ended session and from a failing server", async () => {
    let answer: () => Response | Promise<Response> = () => new Response("{}", { status: 404 });
    const { simulated, client, requests } = createField(() => answer());
    expect(await loadVisitPreparation(client, "C 1", entry)).toEqual({ data: planned, offline: false });
    expect(requests[0]?.url).toBe("https://api.test/v1/customers/C%201/visit-preparation?receivers=true");
    answer = () => new Promise(() => undefined);
    const silent: unknown[] = [];
    void loadVisitPreparation(client, "C 1", entry).then((loaded) => silent.push(loaded));
    await simulated.clock.advance(15_000);
    expect(silent).toEqual([{ data: planned, offline: true }]);
    answer = () => new Response('{"customer":{"cust', { headers: { "Content-Type": "application/json" } });
    expect(await loadVisitPreparation(client, "C 1", entry)).toEqual({ data: planned, offline: true });
    for (const status of [401, 500, 503]) {
      answer = () => new Response("{}", { status });
      expect(await loadVisitPreparation(client, "C 1", entry)).toEqual({ data: planned, offline: true });
    }
    simulated.setOnline(false);
    expect(await loadVisitPreparation(client, "C 1", entry)).toEqual({ data: planned, offline: true });
    await expect(loadVisitPreparation(client, "C 2", entry)).rejects.toThrow();
  });

  test("takes null for an empty list, since a new customer has had no visits yet", async () => {
    const customer = { ...planned.customer, receivers: null };
    const { client } = createField(() => Response.json({ customer, visits: null, nearby: null }));
    const { data } = await loadVisitPreparation(client, "C 1");
    expect(data).toEqual({ ...planned, customer: { ...planned.customer, receivers: [] } });
  });

  test("goes on with the day's plan if the answer can't be read, and the phone's log names the field", async () => {
    const log = jest.spyOn(console, "log").mockImplementation();
    const build = jest.replaceProperty(process, "env", { ...process.env, NODE_ENV: "production" });
    const { client } = createField(() => Response.json({ ...planned, balance: 1250 }));
    expect(await loadVisitPreparation(client, "C 1", entry)).toEqual({ data: planned, offline: true });
    expect(log.mock.calls).toEqual([["Went on after: ZodError\n  balance"]]);
    build.restore();
    log.mockRestore();
    await expect(loadVisitPreparation(client, "C 2", entry)).rejects.toThrow("balance");
  });

  test("tells any other failure", async () => {
    const refused = createField(() => new Response("{}", { status: 422 }));
    await expect(loadVisitPreparation(refused.client, "C 1", entry)).rejects.toMatchObject({ status: 422 });
    const foreign = createField(() => new Response("<html>Sign in</html>"));
    await expect(loadVisitPreparation(foreign.client, "C 1", entry)).rejects.toThrow("No JSON");
    const wordy = createField(() => new Response("Sign in"));
    await expect(loadVisitPreparation(wordy.client, "C 1", entry)).rejects.toThrow("expected object");
    const faulty = {
      ...refused.client,
      request: () => Promise.reject(new TypeError("undefined is no function")),
    };
    await expect(loadVisitPreparation(faulty, "C 1", entry)).rejects.toThrow("no function");
  });
});
