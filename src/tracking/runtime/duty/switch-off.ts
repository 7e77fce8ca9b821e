import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";

export type SwitchOff = ReturnType<typeof createSwitchOff>;

/** Notes that the duty is no longer tracked and, unless told to leave it, stops what records for it. */
export function createSwitchOff({ clock, getDb }: SharedDeps, recording: Recording, store: DutyStore) {
  return async (duty: DutyRecord, why: StopReason, stop: "end" | "interruption" | "leave"): Promise<void> => {
    recording.sensors.stop();
    const db = await getDb();
    await db.exclusive((tx) => store.markTracking(tx, duty, false, clock.now()));
    if (stop !== "leave") await recording.grant.stop({ subject: duty.subject }, why, stop);
  };
}
