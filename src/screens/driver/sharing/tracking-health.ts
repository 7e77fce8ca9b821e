/*
 * Condenses the facts on recording, the queue and the power settings into a DutyHealth.
 * describeHealth puts it together and leaves the battery to batteryPolicy; fixAge turns the time
 * of a position into a rounded age. The facts and the present time come in as arguments.
 */
import { type BackgroundSettings } from "../../../device/sensor-range-module";
import { type DutyRecording, samplingMode } from "../../../tracking";
import { type TrackingBlocker, trackingBlockers } from "./tracking-blockers";

/** Android's standby buckets from this number on mean that the app is restricted. */
const RESTRICTED_BUCKET = 45;
const SECONDS_SHOWN = 90;
const STALE_MINUTES = 5;

export type BatteryPolicy = "exempt" | "standard" | "restricted" | "unknown";

export interface DutyHealth {
  sampling: ReturnType<typeof samplingMode>;
  /** When the last position was found; epoch ms. */
  lastFixAt: number | null;
  /** How many positions wait to be sent. */
  queued: number;
  battery: BatteryPolicy;
  powerSave: boolean;
  blockers: TrackingBlocker[];
}

export function describeHealth(facts: DutyRecording & { settings: BackgroundSettings | null }): DutyHealth {
  const { plan, native, settings, queued, lastQueuedFixAt } = facts;
  const nativeFixAt = native.kind === "request" ? native.lastFixAt : null;
  // Null, zero, negative and non-finite times are dropped, so they can't spoil the maximum. The
  // later time counts: a native fix at 5,000 and a queued one at 2,000 give 5,000.
  const fixTimes = [nativeFixAt, lastQueuedFixAt].filter(
    (at) => at !== null && Number.isFinite(at) && at > 0,
  );
  return {
    sampling: samplingMode(plan, native),
    lastFixAt: fixTimes.length > 0 ? Math.max(...fixTimes.map(Number)) : null,
    queued,
    battery: batteryPolicy(settings),
    powerSave: settings?.powerSaveMode === true,
    blockers: trackingBlockers(settings),
  };
}

export function batteryPolicy(settings: BackgroundSettings | null): BatteryPolicy {
  if (!settings) return "unknown";
  // A missing bucket counts as 0 and restricts nothing. Restriction is checked before the
  // exemption, so an exempt app in bucket 45 is still restricted.
  const { backgroundRestricted, standbyBucket = 0, batteryExempt } = settings;
  if (backgroundRestricted === true || standbyBucket >= RESTRICTED_BUCKET) return "restricted";
  if (batteryExempt === undefined) return "unknown";
  return batteryExempt ? "exempt" : "standard";
}

export interface FixAge {
  unit: "seconds" | "minutes";
  n: number;
  /** Whether the last position is so old that something may be wrong. */
  stale: boolean;
}

export function fixAge(lastFixAt: number | null, now: number): FixAge | null {
  if (lastFixAt === null || !Number.isFinite(lastFixAt)) return null;
  // A clock that was set back can put the position in the future; the age then stays at 0.
  const seconds = Math.max(0, Math.round((now - lastFixAt) / 1000));
  if (seconds < SECONDS_SHOWN) return { unit: "seconds", n: seconds, stale: false };
  // Rounded twice: 89,600 ms become 90 seconds and so 2 minutes. Staleness goes by the rounded
  // minutes, so it begins at 270 seconds.
  const minutes = Math.round(seconds / 60);
  return { unit: "minutes", n: minutes, stale: minutes >= STALE_MINUTES };
}
