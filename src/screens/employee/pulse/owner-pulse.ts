import { warmupBanner } from "@tarvo/domain/foundation/warm-up";
import { createWarmupController, type WarmupController } from "@tarvo/domain/foundation/warm-up-controller";
import { ignore } from "../../../async/ignore";
import { createState } from "../../../async/state";
import { TimeLimitError, withTimeLimit } from "../../../async/time-limit";
import { type Phone } from "../../../device/phone";
import { type ApiClient, ApiError } from "../../../services/platform/api-client";
import {
  classifyPulseFailure,
  loadPulse,
  probeDatabase,
  type Pulse,
  PULSE_TIMEOUT_MS,
  wakingRetryAfterSeconds,
} from "./owner-client";

export interface OwnerPulseState {
  overview: Pulse | null;
  refreshing: boolean;
  /** Why the last load failed; null if it didn't, or while the database is waking. */
  failure: "offline" | "error" | null;
  warmup: ReturnType<typeof warmupBanner>;
}

export interface OwnerPulseDeps {
  client: ApiClient;
  phone: Pick<Phone, "clock" | "appState">;
}

export type OwnerPulse = ReturnType<typeof createOwnerPulse>;

/** Keeps the owner's overview current, also while the paused database wakes up. */
export function createOwnerPulse({ client, phone }: OwnerPulseDeps) {
  const { clock, appState } = phone;
  const store = createState<OwnerPulseState>({
    overview: null,
    refreshing: true,
    failure: null,
    warmup: "none",
  });
  let controller: WarmupController | null = null;
  let running: AbortController | null = null;
  let everLoaded = false;
  let lastFailed = false;
  /** The database woke up during a load. If that load fails, it is repeated, since the next will probably succeed. */
  let reloadWaits = false;

  async function refresh(): Promise<void> {
    if (running) return;
    const load = new AbortController();
    running = load;
    store.change({ refreshing: true });
    try {
      const read = (signal: AbortSignal) => loadPulse(client, signal);
      const overview = await withTimeLimit(clock, PULSE_TIMEOUT_MS, read, { caller: load.signal });
      if (running === load) succeed(overview);
    } catch (error) {
      if (running === load) fail(error);
    }
    if (running !== load) return;
    running = null;
    store.change({ refreshing: false });
    const again = reloadWaits && lastFailed;
    reloadWaits = false;
    if (again) await refresh();
  }

  function succeed(overview: Pulse): void {
    everLoaded = true;
    lastFailed = false;
    store.change({ overview, failure: null });
    controller?.reportOk();
  }

  function fail(error: unknown): void {
    ignore(error);
    lastFailed = true;
    const refused = error instanceof ApiError && (error.status === 401 || error.status === 403);
    const warming = store.getState().warmup !== "none";
    const failure = classifyPulseFailure(error, { aborted: error instanceof TimeLimitError, warming });
    store.change({ ...(refused && { overview: null }), failure: failure === "waking" ? null : failure });
    if (failure === "waking") controller?.reportWaking(wakingRetryAfterSeconds(error));
  }

  function mount(): () => void {
    const mounted = createWarmupController({
      probe: () => probeDatabase(client),
      now: clock.now,
      timers: {
        setTimeout: (action, ms) => clock.after(ms, action),
        clearTimeout: (cancel) => (cancel as () => void)(),
      },
    });
    controller = mounted;
    let wasWaking = false;
    const unsubscribe = mounted.subscribe((state) => {
      const { phase } = state;
      const wokeUp = phase === "ready" && wasWaking;
      if (phase === "waking" || phase === "slow") wasWaking = true;
      if (phase === "ready" || phase === "idle") wasWaking = false;
      store.change({ warmup: warmupBanner(state) });
      if (!wokeUp || (everLoaded && !lastFailed)) return;
      if (running) reloadWaits = true;
      else void refresh();
    });
    const begin = () => {
      mounted.start();
      void refresh();
    };
    const stopListening = appState.onChange((active) => {
      if (active) begin();
    });
    begin();
    return () => {
      stopListening();
      unsubscribe();
      mounted.dispose();
      controller = null;
      reloadWaits = false;
      const load = running;
      running = null;
      load?.abort();
    };
  }

  const retryWarmup = () => controller?.retry();
  const { getState, subscribe } = store;
  return { getState, subscribe, client, mount, refresh, retryWarmup };
}
