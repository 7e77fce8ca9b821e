import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type About } from "../about";
import { createDatabaseLock, type Connection } from "../database-lock";
import { type Phone } from "../phone";
import { createSeededRandom, createSimulatedRandom } from "./seeded-random";
import { createSimulatedFiles, type SimulatedFiles } from "./simulated-files";
import { openSqliteFile } from "./sqlite";
import { createVirtualClock, type VirtualClock } from "./virtual-clock";

export interface SimulatedPhone {
  clock: VirtualClock;
  files: SimulatedFiles;
  /** The secure store's entries; they outlive the process. */
  secure: Map<string, string>;
  /** Where the database files lie. */
  folder: string;
  setOnline(online: boolean): void;
  setActive(active: boolean): void;
  setDiskFull(full: boolean): void;
  /** Starts the app's process anew: what the former one still had under way never comes back to it. */
  restart(): Phone;
}

export interface SimulatedPhoneOptions {
  /** Answers the app's requests: the stand-in platform, called directly. */
  fetch?: typeof fetch;
  clock?: VirtualClock;
  seed?: number;
  about?: Partial<About>;
}

const noServer: typeof fetch = async () => {
  throw new TypeError("Network request failed");
};

/** A whole phone: one virtual clock, real SQLite files, and switches for what goes wrong in the field. */
export function createSimulatedPhone(options: SimulatedPhoneOptions = {}): SimulatedPhone {
  const clock = options.clock ?? createVirtualClock();
  const folder = mkdtempSync(join(tmpdir(), "field-app-"));
  const random = createSimulatedRandom(createSeededRandom(options.seed ?? 1));
  const secure = new Map<string, string>();
  const online = createSwitch(true);
  const active = createSwitch(true);
  let diskFull = false;
  const mayWrite = () => !diskFull;

  const server = options.fetch ?? noServer;
  const reachServer: typeof fetch = async (...request) => {
    if (!online.get()) return noServer(...request);
    const answer = await server(...request);
    // The connection broke while the answer was on its way: the server has acted, the phone knows nothing.
    return online.get() ? answer : noServer(...request);
  };
  const files = createSimulatedFiles({ now: clock.now, fetch: reachServer, mayWrite });
  const about: About = {
    os: "android",
    osVersion: "14",
    apiLevel: 34,
    manufacturer: "Simulated",
    model: "Phone",
    appVersion: "1.0.0",
    build: "1",
    ...options.about,
  };

  let endProcess = () => {};

  function restart(): Phone {
    endProcess();
    const process = { alive: true };
    const cancels = new Set<() => void>();
    const connections: Connection[] = [];
    const stopListening: (() => void)[] = [];
    endProcess = () => {
      process.alive = false;
      for (const cancel of cancels) cancel();
      for (const stop of stopListening) stop();
      for (const connection of connections) void connection.close().catch(() => undefined);
    };

    /** What a dead process started still happens out there, but never answers. */
    const mortal = <Port extends object>(port: Port): Port =>
      Object.fromEntries(
        Object.entries(port).map(([name, operation]) => [
          name,
          (...parameters: unknown[]) => {
            if (!process.alive) return new Promise(() => undefined);
            const result: unknown = operation(...parameters);
            if (!(result instanceof Promise)) return result;
            return new Promise((resolve, reject) => {
              result.then(
                (value) => process.alive && resolve(value),
                (error: unknown) => process.alive && reject(error),
              );
            });
          },
        ]),
      ) as Port;

    const after = (ms: number, action: () => void) => {
      const cancel = clock.after(ms, () => {
        cancels.delete(cancel);
        action();
      });
      cancels.add(cancel);
      return () => {
        cancels.delete(cancel);
        cancel();
      };
    };
    const listen = (toggle: Switch) => (listener: (value: boolean) => void) => {
      const stop = toggle.onChange(listener);
      stopListening.push(stop);
      return stop;
    };

    const processClock = { now: clock.now, after };
    return {
      clock: processClock,
      openDatabase: async (name) => {
        const connection = openSqliteFile(join(folder, name), mayWrite);
        connections.push(connection);
        return createDatabaseLock(mortal(connection), { clock: processClock, isActive: active.get });
      },
      secureStore: mortal({
        isAvailable: async () => true,
        get: async (key: string) => secure.get(key) ?? null,
        set: async (key: string, value: string) => void secure.set(key, value),
        delete: async (key: string) => void secure.delete(key),
      }),
      files: mortal(files.port),
      network: { isOnline: async () => online.get(), onChange: listen(online) },
      appState: { isActive: active.get, onChange: listen(active) },
      accessibility: {
        recommendedTimeoutMs: async (ms) => ms,
        isScreenReaderOn: async () => false,
        announce: () => undefined,
        focusOn: () => undefined,
      },
      random,
      about,
      fetch: mortal({ fetch: reachServer }).fetch,
    };
  }

  return {
    clock,
    files,
    secure,
    folder,
    setOnline: online.set,
    setActive: active.set,
    setDiskFull: (full) => void (diskFull = full),
    restart,
  };
}

interface Switch {
  get(): boolean;
  set(value: boolean): void;
  onChange(listener: (value: boolean) => void): () => void;
}

function createSwitch(value: boolean): Switch {
  const listeners = new Set<(value: boolean) => void>();
  return {
    get: () => value,
    set: (next) => {
      if (next === value) return;
      value = next;
      for (const listener of [...listeners]) listener(next);
    },
    onChange: (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
