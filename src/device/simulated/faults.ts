import { createChain } from "../../async/chain";
import { type Clock, pause } from "../../async/clock";

/** What goes wrong with a call into the phone. */
type Fault = "fail" | "hang" | { lateMs: number };

export interface Faults {
  /** Makes a call go wrong, by its name, until `clear`. A late call takes effect late, too. */
  set(call: string, fault: Fault): void;
  clear(call: string): void;
  /** `inOrder`: calls wait for earlier late ones, as in a native module with one queue. */
  apply<Port extends object>(port: Port, options?: { inOrder: boolean }): Port;
}

export function createFaults(clock: Clock): Faults {
  const faults = new Map<string, Fault>();

  const strike = async (name: string) => {
    const fault = faults.get(name);
    if (fault === "fail") throw new Error(`${name} failed`);
    if (typeof fault === "object") await pause(clock, fault.lateMs);
  };

  return {
    set: (call, fault) => void faults.set(call, fault),
    clear: (call) => void faults.delete(call),
    apply: (port, { inOrder } = { inOrder: false }) => {
      const queue = createChain();
      const guarded = Object.entries(port).map(([name, call]) => {
        if (typeof call !== "function" || ANSWERS_AT_ONCE.has(name)) return [name, failing(name, call)];
        return [
          name,
          (...parameters: unknown[]): Promise<unknown> => {
            if (faults.get(name) === "hang") return new Promise(() => undefined);
            const run = async (): Promise<unknown> => {
              await strike(name);
              return call(...parameters);
            };
            return inOrder ? queue(run) : run();
          },
        ];
      });
      return Object.fromEntries(guarded) as typeof port;
    },
  };

  function failing(name: string, call: (...parameters: unknown[]) => unknown) {
    return (...parameters: unknown[]) => {
      if (faults.get(name) === "fail") throw new Error(`${name} failed`);
      return call(...parameters);
    };
  }
}

const ANSWERS_AT_ONCE = new Set([
  "addListener",
  "backgroundSettings",
  "batteryState",
  "defineTask",
  "onTapped",
  "setServerOffset",
  "showInForeground",
  "vibrate",
]);
