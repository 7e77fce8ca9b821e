import { createSimulatedPhone } from "../../../device/simulated/phone";
import { loadItem, ownerClient } from "./owner-client";
import { createOwnerPulse } from "./owner-pulse";

const answers: Record<string, unknown> = {
  "/v1/insights/brief": {
    generatedAt: "2026-03-02T05:00:00Z",
    anchorMonth: "2026-02",
    dataAsOf: null,
    cards: [],
  },
  "/v1/dashboard/summary": { lastImportAt: "2026-03-02T02:00:00Z" },
  "/v1/insights/overview": {
    kpis: {
      stockValue: 1_250_000,
      itemCount: 900,
      activeItemCount: 700,
      lowStockCount: 12,
      overstockCount: 4,
      stagnantCount: 31,
      stagnantValue: 80_000,
      salesValue3m: 640_000,
      salesTrendPct: 3.5,
      customerCount: 220,
      activeCustomerCount: 140,
      supplierCount: 35,
    },
    topSellers: [],
  },
  "/v1/health/db": { status: "ready" },
};

const waking = () =>
  Response.json(
    {
      error: {
        code: "database_waking",
        message: "Waking",
        messages: null,
        details: { retryAfterSeconds: 5 },
      },
    },
    { status: 503 },
  );

/** An owner's phone; `answer` may take any request over. */
function createOwner(answer: (path: string) => Response | Promise<Response> | undefined = () => undefined) {
  const requests: string[] = [];
  const simulated = createSimulatedPhone({
    fetch: async (address) => {
      const path = new URL(String(address)).pathname;
      requests.push(path);
      return answer(path) ?? Response.json(answers[path]);
    },
  });
  const phone = simulated.restart();
  let signOuts = 0;
  const client = ownerClient(
    {
      baseUrl: "https://api.test",
      getToken: async () => "owner",
      clock: phone.clock,
      fetchImpl: phone.fetch,
    },
    () => (signOuts += 1),
  );
  const pulse = createOwnerPulse({ client, phone });
  const loads = () => requests.filter((path) => path === "/v1/insights/brief").length;
  return { simulated, clock: simulated.clock, pulse, client, loads, requests, signOuts: () => signOuts };
}

test("a pulse that meets the paused database loads by itself once that is up", async () => {
  let up = false;
  const { clock, pulse, loads } = createOwner(() => (up ? undefined : waking()));
  const leave = pulse.mount();
  await clock.settle();
  expect(pulse.getState()).toMatchObject({ warmup: "waking", failure: null, overview: null });
  up = true;
  await clock.advance(5_000);
  expect(pulse.getState()).toMatchObject({
    warmup: "none",
    refreshing: false,
    overview: { lastImportAt: "2026-03-02T02:00:00Z", kpis: { itemCount: 900 } },
  });
  expect(loads()).toBe(2);
  leave();
});

test("a database that wakes up during a load is asked again only if that load fails", async () => {
  let up = false;
  const late: ((answer: Response) => void)[] = [];
  const { clock, pulse, loads } = createOwner((path) => {
    if (path === "/v1/health/db") return up ? undefined : waking();
    if (path === "/v1/insights/brief" && loads() === 1) return new Promise((resolve) => late.push(resolve));
    return undefined;
  });
  pulse.mount();
  await clock.settle();
  up = true;
  await clock.advance(5_000);
  expect(loads()).toBe(1);
  late[0]?.(waking());
  await clock.settle();
  expect(loads()).toBe(2);
  expect(pulse.getState()).toMatchObject({ failure: null, overview: { brief: { cards: [] } } });
});

test.each([
  ["a silent server", () => new Promise<Response>(() => undefined), { failure: "offline" }],
  ["a refusal", () => Response.json({}, { status: 403 }), { failure: "error", overview: null }],
])("after %s the pulse says what is wrong", async (_case, answer, state) => {
  let failing = false;
  const { clock, pulse, signOuts } = createOwner((path) =>
    failing && path !== "/v1/health/db" ? answer() : undefined,
  );
  pulse.mount();
  await clock.settle();
  expect(pulse.getState().overview).not.toBeNull();
  failing = true;
  void pulse.refresh();
  await clock.advance(30_000);
  expect(pulse.getState()).toMatchObject({ refreshing: false, ...state });
  expect(signOuts()).toBe(0);
});

test("a sign-in that no longer holds is signed out once, and what shows is cleared", async () => {
  let ended = false;
  const { clock, pulse, signOuts } = createOwner(() =>
    ended ? Response.json({}, { status: 401 }) : undefined,
  );
  pulse.mount();
  await clock.settle();
  ended = true;
  await pulse.refresh();
  await pulse.refresh();
  expect(pulse.getState()).toMatchObject({ overview: null, failure: "error" });
  expect(signOuts()).toBe(1);
});

test("an item without an insight page is read from the catalogue, a failing page is not", async () => {
  const { client, requests } = createOwner((path) => {
    if (path.endsWith("/A%2F1/insights")) return Response.json({}, { status: 404 });
    return path.endsWith("/insights") ? Response.json({}, { status: 500 }) : Response.json({});
  });
  const { signal } = new AbortController();
  await expect(loadItem(client, "A/1", signal)).rejects.toThrow("itemCode");
  await expect(loadItem(client, "B", signal)).rejects.toThrow("500");
  expect(requests).toEqual(["/v1/items/A%2F1/insights", "/v1/items/A%2F1", "/v1/items/B/insights"]);
});
