import { type Person } from "../../../standin/people";
import { type PlatformData } from "../../../standin/platform-data";
import { type Happening } from "../../../standin/testing/random-day";
import { type createWholeApp, type WholeApp } from "../../core/testing/whole-app";

export type World = ReturnType<typeof createWholeApp>;

/** Somebody who does a day's work on the phone and remembers what it said about each deed. */
export interface PersonAtWork {
  person: Person;
  /** Opens what this person sees after the sign-in, and returns a function that closes it. */
  openScreens(app: WholeApp): () => void;
  /** What this person may do on a day, one deed at a time, since the screens are busy meanwhile. */
  deeds: readonly Happening[];
  /** Deeds that were said to be saved, but neither have arrived nor show as waiting. */
  vanished(data: PlatformData): string[];
  /** Ends the day, when phone and network are well again. */
  finishDay(): Promise<void>;
  /** Where the platform's data differs from what this person was told. */
  complaints(data: PlatformData): string[];
}

/** What the phone said about a deed; "unknown" if the app ended before it said anything. */
export type Told = "saved" | "not saved" | "unknown";

/** Notes a deed before it is tried, and then what the phone has said. */
export async function noteDeed<Deed extends { told: Told }>(
  deeds: Deed[],
  deed: Omit<Deed, "told">,
  save: () => Promise<unknown>,
): Promise<void> {
  const entry = { ...deed, told: "unknown" } as Deed;
  deeds.push(entry);
  try {
    await save();
    entry.told = "saved";
  } catch {
    entry.told = "not saved";
  }
}
