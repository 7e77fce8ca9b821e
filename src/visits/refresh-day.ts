import { type QuoteReminder, QuoteReminderSchema } from "@tarvo/domain/people/work-tasks";
import { type VisitPreparation } from "@tarvo/domain/sales/visits/visit-preparation";
import { z } from "zod";
import { ignore } from "../async/ignore";
import { createSingleFlight } from "../async/single-flight";
import { type Phone } from "../device/phone";
import { type TranslationKey } from "../i18n/en";
import { saudiToday } from "../i18n/saudi-time";
import { type ApiClient } from "../services/platform/api-client";
import { parseAnswer, readableRows } from "../services/platform/read-answer";
import { type KvStore } from "../services/sql/key-value";
import { readCache } from "./cache";
import { type PlanAnswer, PlanAnswerSchema } from "./plan-answer";
import { loadVisitPreparation } from "./visit-preparation";
import { type VisitQueue } from "./visit-queue";
import { visitRequest } from "./visit-request";

/** Only what the page shows of a quotation is read. */
const QuotesSchema = z.object({ rows: readableRows(QuoteReminderSchema) });

/** What the page shows of the day, and whether that is up to date. */
export interface ShownDay {
  plan: PlanAnswer | null;
  quoteRows: readonly QuoteReminder[];
  quoteRefreshFailed: boolean;
  preparation: VisitPreparation | null;
  /** The time up to which a visit's minutes are counted; moves with each refresh. */
  now: number;
  pendingCount: number;
  /** The customers whose visits wait to be sent. */
  pendingCustomers: readonly string[];
  lastSync: string | null;
  error: TranslationKey | null;
  /** Whether what is shown may be old. */
  cached: boolean;
  /** Whether the queue's last pass has left visits unsent. */
  syncRetry: boolean;
}

/** What the phone stores for one representative. */
export interface OwnStorage {
  queue: VisitQueue;
  kv: KvStore;
}

export interface DayRefreshingOptions {
  client: ApiClient;
  phone: Pick<Phone, "clock" | "appState">;
  getState: () => ShownDay;
  change: (changes: Partial<ShownDay>) => void;
  /** Null before it is open and once the page has gone. */
  storage: () => OwnStorage | null;
}

/** Sends finished visits, and keeps up to date what the page shows of the day. */
export function createDayRefreshing({ client, phone, getState, change, storage }: DayRefreshingOptions) {
  const { clock, appState } = phone;
  /** The queue's latest pass. */
  let pass = Promise.resolve({ failed: 0 });
  /** How many answers have brought a plan. */
  let plansRead = 0;

  /**
   * The forced refresh that follows a pass. All who ask for one until then share it, since on the road the network
   * changes many times in a row.
   */
  const forceAfter = createSingleFlight(async (earlier: Promise<unknown>) => {
    await earlier.catch(ignore);
    await refreshNow(true);
  });

  /** Sends what waits and reads the plan anew; a forced one doesn't wait for the back-off of failed sends. */
  async function refresh({ force = false } = {}): Promise<void> {
    if (!storage() || !appState.isActive()) return;
    change({ now: clock.now() });
    await (force ? forceAfter(pass) : refreshNow(false));
  }

  async function refreshNow(force: boolean): Promise<void> {
    const readBefore = plansRead;
    await refreshPlan(force).catch((error: unknown) => {
      ignore(error);
      // A request that a dead zone has swallowed may fail only after the plan has been read anew.
      if (plansRead > readBefore) return;
      const { plan, error: shown } = getState();
      // An error on show stays, since it may be the answer to what the user has just done.
      if (!shown) change({ cached: plan !== null, error: "salesman.connectionError" });
    });
    if (storage()) await refreshQuotes();
  }

  async function refreshPlan(force: boolean): Promise<void> {
    const own = storage();
    if (!own) return;
    pass = own.queue.flush({ force });
    const { failed } = await pass;
    change({ syncRetry: failed > 0 });
    await readStatus(own);
    if (!storage()) return;
    const day = saudiToday(clock.now());
    const plan = parseAnswer(PlanAnswerSchema, await visitRequest(client, `/v1/me/visit-plan?date=${day}`));
    // Checked again, since after a sign-out the customers' names must not come back to the phone.
    if (!storage()) return;
    plansRead += 1;
    const { plan: former, preparation, cached } = getState();
    const outdated = cached ? preparation : null;
    change({ plan: keepEqual(former, plan), cached: outdated !== null, error: null });
    // On a full disk the plan on show is still the new one.
    await own.kv.set("plan", JSON.stringify({ savedAt: clock.now(), data: plan })).catch(ignore);
    if (outdated) await readAgain(outdated).catch(ignore);
  }

  /** Reads a customer once more who was opened without a network, unless another page is on show by then. */
  async function readAgain(preparation: VisitPreparation): Promise<void> {
    const { data, offline } = await readCustomer(preparation.customer.customerNo);
    if (!offline && getState().preparation === preparation) change({ preparation: data, cached: false });
  }

  function readCustomer(customerNo: string) {
    const entry = getState().plan?.items.find((item) => item.customerNo === customerNo);
    return loadVisitPreparation(client, customerNo, entry);
  }

  async function refreshQuotes(): Promise<void> {
    try {
      const { rows } = parseAnswer(QuotesSchema, await visitRequest(client, "/v1/sales/big-quotes"));
      change({ quoteRows: keepEqual(getState().quoteRows, rows), quoteRefreshFailed: false });
    } catch (error) {
      ignore(error);
      change({ quoteRefreshFailed: true });
    }
  }

  async function readStatus({ queue }: OwnStorage): Promise<void> {
    const { pending, lastSyncAt } = await queue.status();
    const pendingCustomers = keepEqual(getState().pendingCustomers, await queue.pendingCustomers());
    change({ pendingCount: pending, pendingCustomers, lastSync: lastSyncAt });
  }

  /** What the page shows of the saved copy of the plan, if there is one. */
  async function readSaved(kv: KvStore): Promise<Partial<ShownDay>> {
    const copy = PlanAnswerSchema.safeParse(readCache(await kv.get("plan"), clock.now()));
    return copy.success ? { plan: copy.data, cached: true } : {};
  }

  return { refresh, readCustomer, readStatus, readSaved };
}

/** The former value when the new one says the same, so that the page need not draw it again. */
function keepEqual<Value>(former: Value, next: Value): Value {
  return JSON.stringify(former) === JSON.stringify(next) ? former : next;
}
