import { ignore } from "../../../async/ignore";
import { type SavesInFlight } from "../../../driver/saves-in-flight";

export type SavePhase = "idle" | "saving" | "saved";

/** One save of a handover, in the order in which its steps run. */
export interface SaveSteps<Fix> {
  locate(): Promise<Fix | null>;
  /** Stores all of it or throws. */
  enqueue(fix: Fix | null): Promise<void>;
  clearDraft(): Promise<void>;
  home(): void;
  onError(): void;
}

/**
 * Closes a stop once, however often and from wherever it is asked to. Whoever leaves before anything was stored
 * has changed his mind; whoever leaves later finds it done, and stays where he went.
 */
export function createSaveGuard(key: string, inFlight: SavesInFlight, isFocused: () => boolean) {
  let phase: SavePhase = "idle";
  /** How often the driver has left the screen. */
  let departures = 0;

  function end(next: "idle" | "saved"): void {
    phase = next;
    inFlight.remove(key);
  }

  async function save<Fix>(steps: SaveSteps<Fix>, isHere: () => boolean): Promise<void> {
    try {
      const fix = await steps.locate();
      if (!isHere()) return end("idle");
      await steps.enqueue(fix);
    } catch (error) {
      ignore(error);
      end("idle");
      if (isHere()) steps.onError();
      return;
    }
    // A draft that stays behind is tidied up later: the stop is closed.
    await steps.clearDraft().catch(ignore);
    end("saved");
    if (isHere()) steps.home();
  }

  return {
    subscribe: inFlight.subscribe,
    phase: () => phase,
    isBusy: () => inFlight.has(key),
    leave: () => void (departures += 1),

    async submit<Fix>(steps: SaveSteps<Fix>): Promise<void> {
      if (phase !== "idle" || inFlight.has(key) || !isFocused()) return;
      phase = "saving";
      inFlight.add(key);
      const before = departures;
      await save(steps, () => departures === before && isFocused());
    },
  };
}
