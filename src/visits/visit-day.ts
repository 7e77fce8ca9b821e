import { type QuoteReminder, QuoteReminderSchema } from "@tarvo/domain/people/work-tasks";
import { type VisitPreparation } from "@tarvo/domain/sales/visits/visit-preparation";
import { z } from "zod";
import { createChain } from "../async/chain";
import { every } from "../async/every";
import { ignore } from "../async/ignore";
import { createState } from "../async/state";
import { type Phone } from "../device/phone";
import { type TranslationKey } from "../i18n/en";
import { saudiToday } from "../i18n/saudi-time";
import { type ApiClient } from "../services/platform/api-client";
import { readableRows } from "../services/platform/read-answer";
import { type KvStore } from "../services/sql/key-value";
import { readCache } from "./cache";
import { type PlanAnswer, PlanAnswerSchema } from "./plan-answer";
import { type Arrival, buildCapture, emptyForm, followUpDate, type VisitForm } from "./visit-capture";
import { loadDraft, saveDraft, type VisitDraft } from "./visit-draft";
import { captureLocation, noLocation, type VisitLocation } from "./visit-location";
import { loadVisitPreparation } from "./visit-preparation";
import { createVisitQueue, type VisitQueue } from "./visit-queue";
import { visitRequest } from "./visit-request";
import { finishedVisits, ownEntries, type VisitStorage } from "./visit-storage";

const REFRESH_EVERY_MS = 30_000;
const AUTOSAVE_DELAY_MS = 500;

/** Only what the page shows of a quotation is read. */
const QuotesSchema = z.object({ rows: readableRows(QuoteReminderSchema) });

export interface VisitDayState {
  /** Whether the phone's storage is open. */
  ready: boolean;
  busy: boolean;
  plan: PlanAnswer | null;
  quoteRows: readonly QuoteReminder[];
  quoteRefreshFailed: boolean;
  preparation: VisitPreparation | null;
  /** The customer at whom the plan goes on; null once a visit has been saved. */
  openedFromPlan: string | null;
  /** The visit in progress. */
  visit: Pick<VisitDraft, "arrival" | "customer"> | null;
  form: VisitForm;
  /** Whether the form could not be saved because something in it is invalid. */
  invalid: boolean;
  draftRestored: boolean;
  /** The time up to which a visit's minutes are counted; moves with each refresh. */
  now: number;
  pendingCount: number;
  lastSync: string | null;
  error: TranslationKey | null;
  /** Whether what is shown may be old. */
  cached: boolean;
  saved: boolean;
  /** Whether the queue's last pass has left visits unsent. */
  syncRetry: boolean;
}

export interface VisitDayDeps {
  /** The representative; without one nothing is opened or asked. */
  subject: string | null;
  client: ApiClient;
  phone: Pick<Phone, "clock" | "appState" | "network" | "random" | "permissions" | "location">;
  openStorage: () => Promise<VisitStorage>;
  /** The user to whom the stored tokens belong now. */
  currentIdentity: () => Promise<string | null>;
}

interface Held {
  queue: VisitQueue;
  /** The representative's own entries. */
  kv: KvStore;
  /** The queue's latest pass. */
  pass: Promise<unknown>;
  /**
   * The forced pass that follows the latest one. All who ask for one until then share it, since on the road the network
   * changes many times in a row.
   */
  nextForced: Promise<void> | null;
}

export type VisitDay = ReturnType<typeof createVisitDay>;

/** A sales representative's day: the plan, the preparation of a visit, the visit, and its way to the server. */
export function createVisitDay(deps: VisitDayDeps) {
  const { subject, client, phone, openStorage, currentIdentity } = deps;
  const { clock, appState, network, random } = phone;
  const store = createState<VisitDayState>({
    ready: false,
    busy: false,
    plan: null,
    quoteRows: [],
    quoteRefreshFailed: false,
    preparation: null,
    openedFromPlan: null,
    visit: null,
    form: emptyForm,
    invalid: false,
    draftRestored: false,
    now: clock.now(),
    pendingCount: 0,
    lastSync: null,
    error: null,
    cached: false,
    saved: false,
    syncRetry: false,
  });
  const draftsInOrder = createChain();
  /** Null before the storage is open and once the screen has gone: a sign-out may have emptied it since. */
  let held: Held | null = null;
  let mounting: object | null = null;
  let running = false;
  /** How many answers have brought a plan. */
  let plansRead = 0;
  let cancelAutosave = () => {};

  const now = () => new Date(clock.now()).toISOString();

  function show(changes: Partial<VisitDayState>): void {
    const before = store.getState();
    store.change(changes);
    const { visit, form, busy } = store.getState();
    if (visit !== before.visit || form !== before.form || busy !== before.busy) planAutosave();
  }

  function mount(): () => void {
    if (subject === null) return () => {};
    const mine = {};
    mounting = mine;
    const isMounted = () => mounting === mine;
    let opening = false;
    /**
     * Refreshes the day. Opens the storage first if that has failed until now, for instance because the phone was full.
     */
    const goOn = async (options?: { force: boolean }) => {
      if (held) return refresh(options);
      if (opening) return;
      opening = true;
      await open(subject, isMounted).catch((error: unknown) => {
        ignore(error);
        if (isMounted()) show({ error: "salesman.storageError" });
      });
      opening = false;
    };
    void goOn();
    const stopListening = appState.onChange((active) => {
      if (active) void goOn({ force: true });
      // The form is saved as the app leaves the screen, since Android may end the app there.
      else keepDraft();
    });
    const cancelTimer = every(clock, REFRESH_EVERY_MS, () => void goOn());
    // Any change that leaves a connection may be the way out of a dead zone.
    const stopFollowing = network.onChange((online) => online && void goOn({ force: true }));
    return () => {
      keepDraft();
      mounting = null;
      held = null;
      stopListening();
      stopFollowing();
      cancelTimer();
    };
  }

  async function open(owner: string, isMounted: () => boolean): Promise<void> {
    const storage = await openStorage();
    const queue = createVisitQueue({
      store: finishedVisits(storage, owner),
      kv: storage.kv,
      subject: owner,
      client,
      currentIdentity,
      isOnline: network.isOnline,
      now: clock.now,
      newId: random.uuid,
    });
    const kv = ownEntries(storage.kv, owner);
    const draft = await loadDraft(kv, clock.now());
    const copy = PlanAnswerSchema.safeParse(readCache(await kv.get("plan"), clock.now()));
    if (!isMounted()) return;
    held = { queue, kv, pass: Promise.resolve(), nextForced: null };
    if (draft) {
      const { arrival, customer, form } = draft;
      show({ visit: { arrival, customer }, form, draftRestored: true });
    }
    if (copy.success) show({ plan: copy.data, cached: true });
    show({ ready: true, error: null });
    await readStatus(held);
    await refresh();
  }

  async function readStatus({ queue }: Held): Promise<void> {
    const { pending, lastSyncAt } = await queue.status();
    show({ pendingCount: pending, lastSync: lastSyncAt });
  }

  /** Sends what waits and reads the plan anew; a forced one doesn't wait for the back-off of failed sends. */
  async function refresh({ force = false } = {}): Promise<void> {
    const storage = held;
    if (!storage || !appState.isActive()) return;
    show({ now: clock.now() });
    if (!force) return refreshNow(storage, false);
    storage.nextForced ??= storage.pass.then(() => {
      storage.nextForced = null;
      return refreshNow(storage, true);
    });
    return storage.nextForced;
  }

  async function refreshNow(storage: Held, force: boolean): Promise<void> {
    if (held !== storage) return;
    const readBefore = plansRead;
    await refreshPlan(storage, force).catch((error: unknown) => {
      ignore(error);
      // A request that a dead zone has swallowed may fail only after the plan has been read anew.
      if (held !== storage || plansRead > readBefore) return;
      const { plan, error: shown } = store.getState();
      // An error on show stays, since it may be the answer to what the user has just done.
      if (!shown) show({ cached: plan !== null, error: "salesman.connectionError" });
    });
    if (held !== storage) return;
    try {
      const { rows } = QuotesSchema.parse(await visitRequest(client, "/v1/sales/big-quotes"));
      const quoteRows = keepEqual(store.getState().quoteRows, rows);
      if (held === storage) show({ quoteRows, quoteRefreshFailed: false });
    } catch (error) {
      ignore(error);
      if (held === storage) show({ quoteRefreshFailed: true });
    }
  }

  async function refreshPlan(storage: Held, force: boolean): Promise<void> {
    const pass = storage.queue.flush({ force });
    storage.pass = pass.catch(ignore);
    const { failed } = await pass;
    if (held !== storage) return;
    show({ syncRetry: failed > 0 });
    await readStatus(storage);
    if (held !== storage) return;
    const day = saudiToday(clock.now());
    const plan = PlanAnswerSchema.parse(await visitRequest(client, `/v1/me/visit-plan?date=${day}`));
    // Checked again, since after a sign-out the customers' names must not come back to the phone.
    if (held !== storage) return;
    plansRead += 1;
    const { plan: former, preparation, cached } = store.getState();
    const outdated = cached ? preparation : null;
    show({ plan: keepEqual(former, plan), cached: outdated !== null, error: null });
    // On a full disk the plan on show is still the new one.
    await storage.kv.set("plan", JSON.stringify({ savedAt: clock.now(), data: plan })).catch(ignore);
    if (outdated) await readAgain(outdated).catch(ignore);
  }

  /** Reads a customer once more who was opened without a network, unless another page is on show by then. */
  async function readAgain(preparation: VisitPreparation): Promise<void> {
    const { data, offline } = await load(preparation.customer.customerNo);
    if (!offline && store.getState().preparation === preparation) show({ preparation: data, cached: false });
  }

  function load(customerNo: string) {
    const entry = store.getState().plan?.items.find((item) => item.customerNo === customerNo);
    return loadVisitPreparation(client, customerNo, entry);
  }

  /** One of the user's operations at a time: a second one is dropped. */
  async function exclusively(operation: () => Promise<void>): Promise<void> {
    running = true;
    try {
      await operation();
    } finally {
      running = false;
      show({ busy: false });
    }
  }

  async function openCustomer(customerNo: string): Promise<void> {
    if (running) return;
    await exclusively(async () => {
      show({ busy: true, error: null, saved: false });
      const { preparation, openedFromPlan } = store.getState();
      try {
        const { data, offline } = await load(customerNo);
        show({
          preparation: data,
          cached: offline,
          openedFromPlan: preparation ? openedFromPlan : customerNo,
        });
      } catch (error) {
        ignore(error);
        show({ preparation: null, cached: false, error: "salesman.connectionError" });
      }
    });
  }

  function closePreparation(): void {
    // A visit that is about to begin would open over the plan.
    if (!running) show({ preparation: null, error: null });
  }

  async function start({ withLocation }: { withLocation: boolean }): Promise<void> {
    const storage = held;
    const { preparation } = store.getState();
    if (running || !storage || !preparation) return;
    await exclusively(async () => {
      show({ busy: true, error: null });
      const { customerNo, nameAr, nameEn } = preparation.customer;
      const beginning = { clientId: random.uuid(), customerNo, startedAt: now() };
      const keep = async (location: VisitLocation) => {
        const arrival: Arrival = { ...beginning, ...location };
        const visit = { arrival, customer: { customerNo, nameAr, nameEn } };
        await draftsInOrder(() => saveDraft(storage.kv, { ...visit, form: emptyForm }));
        return visit;
      };
      try {
        // Kept at once: the app may end while the position is still being found.
        let visit = await keep(noLocation(withLocation ? "unavailable" : "skipped"));
        if (withLocation) {
          const location = await captureLocation(phone);
          if (held !== storage) return;
          visit = await keep(location);
        }
        show({ now: clock.now(), visit, preparation: null, form: emptyForm, draftRestored: false });
      } catch (error) {
        ignore(error);
        show({ error: "salesman.storageError" });
      }
    });
  }

  function edit(changes: Partial<VisitForm>): void {
    show({ form: { ...store.getState().form, ...changes }, invalid: false });
  }

  function setFollowUp({ inDays }: { inDays: number }): void {
    edit({ nextActionDate: followUpDate(inDays, clock.now()) });
  }

  function planAutosave(): void {
    cancelAutosave();
    if (!store.getState().busy) cancelAutosave = clock.after(AUTOSAVE_DELAY_MS, keepDraft);
  }

  function keepDraft(): void {
    cancelAutosave();
    const storage = held;
    const { visit, form, busy } = store.getState();
    if (!storage || !visit || busy) return;
    draftsInOrder(async () => {
      // A page also goes when the terms close over it; after a sign-out it must leave nothing behind.
      const mayKeep = held === storage || (await currentIdentity()) === subject;
      if (mayKeep) await saveDraft(storage.kv, { ...visit, form });
    }).catch((error: unknown) => {
      ignore(error);
      show({ error: "salesman.storageError" });
    });
  }

  async function save(): Promise<void> {
    const storage = held;
    const { visit, form } = store.getState();
    if (running || !storage || !visit) return;
    const { arrival } = visit;
    // A clock that was set back during the visit must not keep it from being saved.
    const endedAt = new Date(Math.max(clock.now(), Date.parse(arrival.startedAt))).toISOString();
    const capture = buildCapture(arrival, form, endedAt);
    show({ invalid: !capture.success });
    if (!capture.success) return;
    await exclusively(async () => {
      show({ busy: true });
      try {
        await draftsInOrder(() => storage.queue.save(capture.data));
      } catch (error) {
        ignore(error);
        return show({ error: "salesman.storageError" });
      }
      show({ visit: null, openedFromPlan: null, draftRestored: false, error: null, saved: true });
      await readStatus(storage).catch(ignore);
      void refresh();
    });
  }

  const { getState, subscribe } = store;
  return {
    getState,
    subscribe,
    mount,
    refresh,
    openCustomer,
    closePreparation,
    start,
    edit,
    setFollowUp,
    save,
  };
}

/** The former value when the new one says the same, so that the page need not draw it again. */
function keepEqual<Value>(former: Value, next: Value): Value {
  return JSON.stringify(former) === JSON.stringify(next) ? former : next;
}
