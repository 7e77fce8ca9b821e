import { ignore } from "../../../async/ignore";
import { type SavesInFlight } from "../../../driver/saves-in-flight";

export type SavePhase = "idle" | "saving" | "saved";

/** One save of a handover, in the order in which its steps run. */
export interface SaveSteps<Fix> {
  locate(): Promise<Fix | null>;
  /** Stores the closing and its photos together, or throws. */
  enqueue(fix: Fix | null): Promise<void>;
  clearDraft(): Promise<void>;
  home(): void;
  onError(): void;
}

/**
 * Saves the closing of a stop once, however often and from however many screens the driver asks for it. If he leaves
 * the form before anything is stored, he has changed his mind and the stop stays open. If he leaves later, the stop is
 * closed and he stays on the screen to which he went.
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
    // A draft that can't be deleted does no harm, since drafts of closed stops are tidied up later.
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
      const departuresBefore = departures;
      await save(steps, () => departures === departuresBefore && isFocused());
    },
  };
}
