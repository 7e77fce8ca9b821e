import { ignore } from "../../../async/ignore";
import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { type Recording } from "../recording/create";

/** Takes the duty off its trip, after which it waits for the next one. */
export function createFinishTrip(
  { getDb }: SharedDeps,
  recording: Recording,
  store: DutyStore,
  reconcile: (duty: DutyRecord, subject: string) => Promise<unknown>,
) {
  return async (duty: DutyRecord, tripId: string, at: number): Promise<void> => {
    const { subject } = duty;
    // A failure doesn't matter here, since the truck is off the trip even if the phone can't stop recording at once.
    await recording.grant.stop({ subject, tripId }, "trip over").catch(ignore);
    const db = await getDb();
    await db.exclusive((tx) => store.finishDutyTrip(tx, duty, tripId, at));
    await reconcile(duty, subject);
  };
}
