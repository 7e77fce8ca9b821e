import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { mulberry32 } from "@tarvo/domain/purchasing/demand/statistics";
import { pause } from "../../async/clock";
import { type About } from "../about";
import { createBackgroundClock } from "../background-clock";
import { type Connection } from "../database";
import { createDatabaseLock } from "../database-lock";
import { createKeyMemory } from "../key-memory";
import { type Phone } from "../phone";
import { type SecureStorePort } from "../secure-store";
import { createProcessTimers } from "./process-timers";
import { createSimulatedCamera, type SimulatedCamera } from "./simulated-camera";
import { createSimulatedFiles, type SimulatedFiles } from "./simulated-files";
import { createSimulatedRandom } from "./simulated-random";
import { openSqliteFile } from "./sqlite";
import { createTrackingHardware, type TrackingHardware } from "./tracking-hardware";
import { createVirtualClock, type VirtualClock } from "./virtual-clock";

export interface SimulatedPhone extends TrackingHardware {
  clock: VirtualClock;
  files: SimulatedFiles;
  camera: SimulatedCamera;
  /** The secure store's entries; they outlive the process. */
  secure: Map<string, string>;
  /** Where the database files lie. */
  folder: string;
  setOnline(online: boolean): void;
  /**
   * In a dead zone nothing is answered, yet the phone keeps its connection and only reports a change at both ends of
   * the zone.
   */
  setDeadZone(dead: boolean): void;
  setActive(active: boolean): void;
  setDiskFull(full: boolean): void;
  /** Sets whether the disk has no room for even the few bytes of the key store. */
  setKeyStoreFull(full: boolean): void;
  /** Starts the app's process anew. Answers to calls of the former process never arrive. */
  restart(): Phone;
  /** Ends the app's process, and with it the recording of positions. */
  kill(): void;
  /** Switches the phone off and on. */
  reboot(): void;
}

export interface SimulatedPhoneOptions {
  /** Answers the app's requests: the stand-in platform, called directly. */
  fetch?: typeof fetch;
  clock?: VirtualClock;
  seed?: number;
  about?: Partial<About>;
  /**
   * Whether the app's timers stand still in the background. The phone's own timers then ring only while it has a
   * reason to be awake.
   */
  timersSleep?: boolean;
}

const noServer: typeof fetch = async () => {
  throw new TypeError("Network request failed");
};

const noAnswer = () => new Promise<never>(() => undefined);

/** A whole phone: one virtual clock, real SQLite files, and switches for what goes wrong in the field. */
export function createSimulatedPhone(options: SimulatedPhoneOptions = {}): SimulatedPhone {
  const clock = options.clock ?? createVirtualClock();
  const folder = mkdtempSync(join(tmpdir(), "field-app-"));
  const random = createSimulatedRandom(mulberry32(options.seed ?? 1));
  const secure = new Map<string, string>();
  const online = createSwitch(true);
  const deadZone = createSwitch(false);
  const active = createSwitch(true);
  let diskFull = false;
  let keyStoreFull = false;
  const mayWrite = () => !diskFull;

  const server = options.fetch ?? noServer;
  const reachServer: typeof fetch = async (...request) => {
    if (!online.get()) return noServer(...request);
    if (deadZone.get()) return noAnswer();
    const answer = await server(...request);
    if (deadZone.get()) return noAnswer();
    // The connection broke while the answer was on its way: the server has acted, the phone knows nothing.
    return online.get() ? answer : noServer(...request);
  };
  const files = createSimulatedFiles({ now: clock.now, fetch: reachServer, mayWrite, databases: folder });
  const camera = createSimulatedCamera(files, clock.now);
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
  const tracking = createTrackingHardware({
    clock,
    uuid: random.uuid,
    isActive: active.get,
  });

  function restart(): Phone {
    endProcess();
    const process = { alive: true, tasks: 0 };
    const drawsFrames = () => !options.timersSleep || active.get();
    const timers = createProcessTimers(clock, drawsFrames);
    const isAwake = () => drawsFrames() || process.tasks > 0 || tracking.keepsAwake();
    const wakeUps = createProcessTimers(clock, isAwake);
    const connections: Connection[] = [];
    const stopListening: (() => void)[] = [];
    endProcess = () => {
      process.alive = false;
      tracking.disconnect();
      timers.end();
      wakeUps.end();
      for (const stop of stopListening) stop();
      for (const connection of connections) void connection.close().catch(() => undefined);
    };

    /** Calls of a dead process still take effect, but are never answered. */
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

    const listen = (toggle: Switch) => (listener: (value: boolean) => void) => {
      const stop = toggle.onChange(listener);
      stopListening.push(stop);
      return stop;
    };

    const appState = { isActive: active.get, onChange: listen(active) };
    const processClock = createBackgroundClock(timers.clock, {
      elapsed: clock.elapsed,
      appState,
      sleep: (ms) => pause(wakeUps.clock, ms),
    });
    appState.onChange(timers.catchUp);
    appState.onChange(wakeUps.catchUp);
    const runTask = async (work: () => Promise<boolean>) => {
      process.tasks += 1;
      wakeUps.catchUp();
      return work().finally(() => (process.tasks -= 1));
    };
    return {
      ...tracking.connect({ clock: processClock, appState, runTask }, mortal),
      clock: processClock,
      openDatabase: async (name) => {
        const connection = openSqliteFile(join(folder, name), mayWrite);
        connections.push(connection);
        return createDatabaseLock(mortal(connection), { clock: processClock, isActive: active.get });
      },
      secureStore: createKeyMemory(mortal(openKeyStore(secure, () => !keyStoreFull))),
      files: mortal(files.port),
      camera: mortal(camera.port),
      network: {
        isOnline: async () => online.get(),
        onChange: (listener) => {
          const stops = [listen(online)(listener), listen(deadZone)(() => listener(online.get()))];
          return () => stops.forEach((stop) => stop());
        },
      },
      appState,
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

  function kill(): void {
    endProcess();
    active.set(false);
  }

  return {
    ...tracking.hardware,
    clock,
    files,
    camera,
    secure,
    folder,
    setOnline: online.set,
    setDeadZone: deadZone.set,
    setActive: active.set,
    setDiskFull: (full) => void (diskFull = full),
    setKeyStoreFull: (full) => void (keyStoreFull = full),
    restart,
    kill,
    reboot: () => {
      kill();
      tracking.reboot();
    },
  };
}

/**
 * The key store, which keeps its entries in memory as well, as Android's does. On a full disk a change holds until
 * the process ends, and only a deletion says that it failed.
 */
function openKeyStore(disk: Map<string, string>, mayWrite: () => boolean): SecureStorePort {
  const unsaved = new Map<string, string | null>();
  const write = (): boolean => {
    if (!mayWrite()) return false;
    for (const [key, value] of unsaved) {
      if (value === null) disk.delete(key);
      else disk.set(key, value);
    }
    unsaved.clear();
    return true;
  };
  return {
    isAvailable: async () => true,
    get: async (key) => (unsaved.has(key) ? unsaved.get(key)! : (disk.get(key) ?? null)),
    set: async (key, value) => {
      unsaved.set(key, value);
      write();
    },
    delete: async (key) => {
      unsaved.set(key, null);
      if (!write()) throw new Error("Could not delete the item from SecureStore");
    },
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
