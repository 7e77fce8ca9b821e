import { createChain } from "../async/chain";
import { every } from "../async/every";
import { fallBackTo, ignore } from "../async/ignore";
import { createSingleFlight } from "../async/single-flight";
import { createState } from "../async/state";
import { type Phone } from "../device/phone";
import { type ApiClient } from "../services/platform/api-client";
import { createDayRefreshing, type OwnStorage, type ShownDay } from "./refresh-day";
import { buildCapture, emptyForm, followUpDate, type VisitForm } from "./visit-capture";
import { loadDraft, saveDraft, type VisitDraft } from "./visit-draft";
import { captureLocation, noLocation } from "./visit-location";
import { createVisitQueue } from "./visit-queue";
import { finishedVisits, ownEntries, type VisitStorage } from "./visit-storage";

const REFRESH_EVERY_MS = 30_000;
const AUTOSAVE_DELAY_MS = 500;

export interface VisitDayState extends ShownDay {
  /** Whether the phone's storage is open. */
  ready: boolean;
  busy: boolean;
  /** The customer at whom the plan goes on; null once a visit has been saved. */
  openedFromPlan: string | null;
  /** The visit in progress. */
  visit: Pick<VisitDraft, "arrival" | "customer"> | null;
  form: VisitForm;
  /** Whether the form could not be saved because something in it is invalid. */
  invalid: boolean;
  draftRestored: boolean;
  saved: boolean;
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

export type VisitDay = ReturnType<typeof createVisitDay>;

/** A sales representative's day: the plan, the preparation of a visit, the visit, and its way to the server. */
export function createVisitDay(deps: VisitDayDeps) {
  const { subject, client, phone, openStorage, currentIdentity } = deps;
  const { clock, appState, network, random } = phone;
  const { getState, subscribe, change } = createState<VisitDayState>({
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
    pendingCustomers: [],
    lastSync: null,
    error: null,
    cached: false,
    saved: false,
    syncRetry: false,
  });
  const draftsInOrder = createChain();
  let opened: OwnStorage | null = null;
  let isMounted = false;
  let cancelAutosave = () => {};

  /** The storage while it may be used: not once the page has gone, since a sign-out may have emptied it. */
  const storage = () => (isMounted ? opened : null);
  const day = createDayRefreshing({ client, phone, getState, change, storage });

  function mount(): () => void {
    if (subject === null) return () => {};
    isMounted = true;
    /**
     * Refreshes the day. Opens the storage first if that has failed until now, for instance because the phone was full.
     */
    const goOn = (options?: { force: boolean }) =>
      void (opened ? day.refresh(options) : open(subject).catch(showStorageError));
    goOn();
    const stops = [
      appState.onChange((active) => {
        if (active) goOn({ force: true });
        // The form is saved as the app leaves the screen, since Android may end the app there.
        else keepDraft();
      }),
      every(clock, REFRESH_EVERY_MS, goOn),
      // Any change that leaves a connection may be the way out of a dead zone.
      network.onChange((online) => online && goOn({ force: true })),
    ];
    return () => {
      keepDraft();
      isMounted = false;
      stops.forEach((stop) => stop());
    };
  }

  /** Opens the storage, shows what it holds and refreshes the day. */
  const open = createSingleFlight(async (owner: string) => {
    const shared = await openStorage();
    const queue = createVisitQueue({
      store: finishedVisits(shared, owner),
      kv: shared.kv,
      subject: owner,
      client,
      currentIdentity,
      isOnline: network.isOnline,
      now: clock.now,
      newId: random.uuid,
    });
    const kv = ownEntries(shared.kv, owner);
    const draft = await loadDraft(kv, clock.now());
    const saved = await day.readSaved(kv);
    opened = { queue, kv };
    if (draft) {
      const { form, ...visit } = draft;
      change({ visit, form, draftRestored: true });
    }
    // After the visit, since the page would otherwise draw the plan first.
    change({ ...saved, ready: true, error: null });
    await day.readStatus(opened);
    await day.refresh({ force: true });
  });

  function showStorageError(error: unknown): void {
    ignore(error);
    change({ error: "salesman.storageError" });
  }

  /** One of the user's operations at a time: a second one is dropped. */
  async function exclusively(operation: () => Promise<void>): Promise<void> {
    if (getState().busy) return;
    change({ busy: true });
    await operation().catch(showStorageError);
    change({ busy: false });
  }

  function openCustomer(customerNo: string): Promise<void> {
    return exclusively(async () => {
      change({ error: null, saved: false });
      const { preparation, openedFromPlan } = getState();
      const answer = await day.readCustomer(customerNo).catch(fallBackTo(null));
      if (!answer) return change({ preparation: null, cached: false, error: "salesman.connectionError" });
      change({
        preparation: answer.data,
        cached: answer.offline,
        openedFromPlan: preparation ? openedFromPlan : customerNo,
      });
    });
  }

  function closePreparation(): void {
    // A visit that is about to begin would open over the plan.
    if (!getState().busy) change({ preparation: null, error: null });
  }

  async function start({ withLocation }: { withLocation: boolean }): Promise<void> {
    const own = storage();
    const { preparation } = getState();
    if (!own || !preparation) return;
    await exclusively(async () => {
      change({ error: null });
      const { customerNo, nameAr, nameEn } = preparation.customer;
      const startedAt = new Date(clock.now()).toISOString();
      const location = noLocation(withLocation ? "unavailable" : "skipped");
      const arrival = { clientId: random.uuid(), customerNo, startedAt, ...location };
      const visit = { arrival, customer: { customerNo, nameAr, nameEn } };
      const keep = () => draftsInOrder(() => saveDraft(own.kv, { ...visit, form: emptyForm }));
      // Kept at once: the app may end while the position is still being found.
      await keep();
      if (withLocation) {
        visit.arrival = { ...arrival, ...(await captureLocation(phone)) };
        if (!storage()) return;
        await keep();
      }
      change({ now: clock.now(), visit, preparation: null, form: emptyForm, draftRestored: false });
    });
  }

  function edit(changes: Partial<VisitForm>): void {
    change({ form: { ...getState().form, ...changes }, invalid: false });
    cancelAutosave();
    cancelAutosave = clock.after(AUTOSAVE_DELAY_MS, keepDraft);
  }

  function setFollowUp({ inDays }: { inDays: number }): void {
    edit({ nextActionDate: followUpDate(inDays, clock.now()) });
  }

  function keepDraft(): void {
    const own = storage();
    if (!own) return;
    draftsInOrder(async () => {
      const { visit, form } = getState();
      if (!visit) return;
      // A page also goes when the terms close over it; after a sign-out it must leave nothing behind.
      const mayKeep = storage() !== null || (await currentIdentity()) === subject;
      if (mayKeep) await saveDraft(own.kv, { ...visit, form });
    }).catch(showStorageError);
  }

  async function save(): Promise<void> {
    const own = storage();
    const { visit, form } = getState();
    if (!own || !visit) return;
    const { arrival } = visit;
    // A clock that was set back during the visit must not keep it from being saved.
    const endedAt = new Date(Math.max(clock.now(), Date.parse(arrival.startedAt))).toISOString();
    const capture = buildCapture(arrival, form, endedAt);
    change({ invalid: !capture.success });
    if (!capture.success) return;
    await exclusively(async () => {
      // Saved and closed in one step: a draft that is kept in between would bring the visit back.
      await draftsInOrder(async () => {
        await own.queue.save(capture.data);
        change({ visit: null, openedFromPlan: null, draftRestored: false, error: null, saved: true });
      });
      await day.readStatus(own).catch(ignore);
      void day.refresh();
    });
  }

  return {
    getState,
    subscribe,
    mount,
    refresh: day.refresh,
    openCustomer,
    closePreparation,
    start,
    edit,
    setFollowUp,
    save,
  };
}
