import { type DutyMotion } from "./duty.ts";
import { turnBetween } from "./geometry.ts";
import { isDirection, isWithin, secondsBetween } from "./gps-fix.ts";
import { DRIVING_SAFETY } from "./safety.ts";

const { maxGapMs, turnMinKmh } = DRIVING_SAFETY;

export interface MotionFixSample {
  timestamp: number;
  speedMps: number | null;
  headingDeg: number | null;
}

export interface MotionSample {
  timestamp: number;
  /** Length of the acceleration with gravity. */
  totalG: number | null;
  rotationDps: number | null;
}

interface RunningSum {
  peak: number | null;
  weighted: number;
  weight: number;
}

/** Sums up what the truck did between two positions: `take` hands the summary over and begins the next. */
export function createDutyMotionAccumulator() {
  let summary = emptySummary();
  let lastFix: MotionFixSample | null = null;
  let lastMotionAt = -Infinity;

  function fix(sample: MotionFixSample): void {
    if (!Number.isFinite(sample.timestamp) || (lastFix && sample.timestamp <= lastFix.timestamp)) return;
    const previous = lastFix;
    lastFix = { ...sample };
    if (!previous || sample.timestamp - previous.timestamp > maxGapMs) return;
    const [from, to] = [previous.speedMps, sample.speedMps];
    if (!isSize(from) || !isSize(to)) return;
    const seconds = secondsBetween(previous, sample);
    add(summary.forward, (to - from) / seconds, seconds);

    if (Math.min(from, to) * 3.6 < turnMinKmh) return;
    if (!isDirection(previous.headingDeg) || !isDirection(sample.headingDeg)) return;
    const radians = (turnBetween(previous.headingDeg, sample.headingDeg) * Math.PI) / 180;
    add(summary.lateral, (((from + to) / 2) * radians) / seconds, seconds);
  }

  function motion({ timestamp, totalG, rotationDps }: MotionSample): void {
    if (!Number.isFinite(timestamp) || timestamp <= lastMotionAt) return;
    const hasTotal = isSize(totalG);
    const hasRotation = isSize(rotationDps);
    if (!hasTotal && !hasRotation) return;
    lastMotionAt = timestamp;
    summary.sampleCount += 1;
    if (hasTotal) summary.peakG = Math.max(summary.peakG ?? 0, totalG);
    if (hasRotation) summary.peakRotation = Math.max(summary.peakRotation ?? 0, rotationDps);
  }

  /**
   * Returns the summary and begins the next one. The last fix is kept, so that the next fix is still measured against
   * it.
   */
  function take(): DutyMotion {
    const { sampleCount, forward, lateral, peakG, peakRotation } = summary;
    summary = emptySummary();
    return {
      sampleCount,
      peakLongitudinalMps2: forward.peak,
      meanLongitudinalMps2: mean(forward),
      peakLateralMps2: lateral.peak,
      meanLateralMps2: mean(lateral),
      peakTotalG: peakG,
      peakRotationDps: peakRotation,
    };
  }

  function reset(): void {
    summary = emptySummary();
    lastFix = null;
    lastMotionAt = -Infinity;
  }

  return { fix, motion, take, reset };
}

function emptySummary() {
  return {
    forward: emptySum(),
    lateral: emptySum(),
    sampleCount: 0,
    peakG: null as number | null,
    peakRotation: null as number | null,
  };
}

function emptySum(): RunningSum {
  return { peak: null, weighted: 0, weight: 0 };
}

function add(sum: RunningSum, value: number, weight: number): void {
  if (sum.peak === null || Math.abs(value) > Math.abs(sum.peak)) sum.peak = value;
  sum.weighted += value * weight;
  sum.weight += weight;
}

function mean({ weighted, weight }: RunningSum): number | null {
  return weight === 0 ? null : weighted / weight;
}

/** A finite length: a speed, an acceleration, a rate. */
function isSize(value: number | null): value is number {
  return isWithin(value, 0, Number.MAX_VALUE);
}
