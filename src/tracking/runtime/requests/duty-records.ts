import { type SharedDeps } from "../../base/contracts";
import { deadline, readDuty } from "../../base/duty-record";
import { queuedPositions } from "../../base/duty-store";
import { readDutyTrace } from "../../base/duty-trace";
import { readFleetDelivery } from "../../base/fleet-store";
import { type DutyRecording, type TrackingOperations } from "../../base/operations";
import { samplingPlan } from "../../base/sampling";

/** What screens see of how a duty is recorded and sent. */
export function createDutyRecords({ clock, getDb, native }: SharedDeps) {
  async function dutyOf(subject: string) {
    const duty = await readDuty(await getDb());
    return duty?.subject === subject ? duty : null;
  }

  async function readDutyRecording(subject: string): Promise<DutyRecording> {
    const duty = await dutyOf(subject);
    const plan = samplingPlan({ kind: "duty", trip: duty?.trip != null, platform: "android" });
    return {
      plan: duty?.tracking ? plan : null,
      native: await native.readNativeDutyRequest(),
      queued: await queuedPositions(await getDb(), subject),
      lastQueuedFixAt: duty?.lastFix ?? null,
    };
  }

  return {
    readDutyRecording,
    readDutyRequest: async (subject) => {
      const duty = await dutyOf(subject);
      const isOpen = duty !== null && clock.now() < deadline(duty);
      return isOpen ? native.readNativeDutyRequest() : { kind: "unavailable" };
    },
    readGpsTrace: async (subject) => native.readGpsTrace(await getDb(), subject),
    readFleetDelivery: async (subject) => readFleetDelivery(await getDb(), subject, clock.now()),
    readDutyTrace: async (subject) => readDutyTrace(await getDb(), subject),
  } satisfies Partial<TrackingOperations>;
}
