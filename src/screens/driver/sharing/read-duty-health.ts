import { type Services } from "../../../services/create";
import { readDuty } from "../../../tracking/base/duty-record";
import { queuedPositions } from "../../../tracking/base/duty-store";
import { samplingPlan } from "../../../tracking/base/sampling";
import { type Tracking } from "../../../tracking/create";
import { readBackgroundSettings } from "./background-settings";
import { describeHealth, type DutyHealth } from "./tracking-health";

/** How the tracking of a driver's shift is doing on this phone. */
export async function readDutyHealth(
  subject: string,
  { getDb, native }: Pick<Services, "getDb"> & Pick<Tracking, "native">,
): Promise<DutyHealth> {
  const db = await getDb();
  const current = await readDuty(db);
  const duty = current?.subject === subject ? current : null;
  const plan = samplingPlan({ kind: "duty", trip: duty?.trip != null, platform: "android" });
  return describeHealth({
    plan: duty?.tracking ? plan : null,
    native: await native.readNativeDutyRequest(),
    settings: readBackgroundSettings(native),
    queued: await queuedPositions(db, subject),
    lastQueuedFixAt: duty?.lastFix ?? null,
  });
}
