import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { createDutyMovement } from "@tarvo/domain/delivery/duty-movement";
import { createDrivingSafetyDetector, type SafetyFix } from "@tarvo/domain/delivery/safety-detector";
import { drive, type Stretch } from "../domain/src/delivery/testing/drive.ts";
import { mulberry32 } from "../domain/src/purchasing/demand/statistics.ts";
import { type Measure } from "./measure";

const SHIFT_SECONDS = 14 * 3600;
const FRAMES_PER_SECOND = 25;
const POSITION_EVERY_SECONDS = 15;
const MOST_MS = 4000;
const MOST_GROWTH_KB = 256;

/** Half an hour of a delivery round. */
const ROUND: Stretch[] = [
  { seconds: 20, toKmh: 60 },
  { seconds: 280 },
  { seconds: 10, toKmh: 25 },
  { seconds: 8, turnDeg: 90 },
  { seconds: 22, toKmh: 80 },
  { seconds: 300, sky: "city" },
  { seconds: 60, sky: "tunnel" },
  { seconds: 480 },
  { seconds: 20, toKmh: 0 },
  { seconds: 600 },
];

interface Engines {
  fix(fix: SafetyFix): void;
  frame(timestamp: number, totalG: number, userAccelerationG: number): void;
}

/** A whole shift through the engines that watch the drive, against the bare loop over the same stream. */
export function benchDrivingEngines(): Measure[] {
  const { fixes } = drive(
    Array(SHIFT_SECONDS / 1800)
      .fill(ROUND)
      .flat(),
  );
  const random = mulberry32(1);
  const shaking = Array.from({ length: 1000 }, () => random() * 0.4);
  const play = (engines: Engines, from: number, to: number) => {
    const start = performance.now();
    for (const fix of fixes.slice(from, to)) {
      engines.fix(fix);
      for (let frame = 0; frame < FRAMES_PER_SECOND; frame++) {
        const shake = shaking[(fix.timestamp / 1000 + frame * 7) % shaking.length]!;
        engines.frame(fix.timestamp + frame * 40, 1 + shake, shake);
      }
    }
    return performance.now() - start;
  };

  const baselineMs = play(bareLoop(), 0, fixes.length);
  const engines = drivingEngines();
  const firstHour = play(engines, 0, 3600);
  const heapBefore = settledHeap();
  const rest = play(engines, 3600, fixes.length);
  const growthKb = (settledHeap() - heapBefore) / 1024;
  const ms = firstHour + rest;
  return [
    {
      name: "driving engines, a 14 h shift",
      ms,
      baseline: "bare loop",
      baselineMs,
      limitMs: MOST_MS,
      holds: growthKb <= MOST_GROWTH_KB,
    },
  ];
}

function drivingEngines(): Engines {
  const safety = createDrivingSafetyDetector();
  const movement = createDutyMovement();
  const accumulator = createDutyMotionAccumulator();
  let fixes = 0;
  return {
    fix(fix) {
      safety.fix(fix);
      const reading = movement.fix(fix);
      if (reading) accumulator.fix({ ...reading, timestamp: fix.timestamp });
      if (++fixes % POSITION_EVERY_SECONDS === 0) accumulator.take();
    },
    frame(timestamp, totalG, userAccelerationG) {
      safety.motion({ timestamp, magnitudeG: totalG, userAccelerationG });
      accumulator.motion({ timestamp, totalG, rotationDps: userAccelerationG });
    },
  };
}

function bareLoop(): Engines & { sum: number } {
  return {
    sum: 0,
    fix(fix) {
      this.sum += fix.lat;
    },
    frame(timestamp, totalG) {
      this.sum += timestamp * totalG;
    },
  };
}

function settledHeap(): number {
  setFlagsFromString("--expose-gc");
  const collect = runInNewContext("gc") as () => void;
  collect();
  collect();
  return process.memoryUsage().heapUsed;
}
