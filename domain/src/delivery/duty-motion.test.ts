import { createDutyMotionAccumulator, type MotionFixSample } from "./duty-motion.ts";
import { DutyMotionSchema } from "./duty.ts";
import { noMotion } from "./testing/duty.ts";

const at = (seconds: number, speedMps: number | null, headingDeg: number | null = null): MotionFixSample => ({
  timestamp: seconds * 1000,
  speedMps,
  headingDeg,
});

test.each<[string, MotionFixSample[], Partial<typeof noMotion> | Record<string, unknown>]>([
  ["a rise in speed", [at(0, 10), at(1, 12)], { peakLongitudinalMps2: 2, meanLongitudinalMps2: 2 }],
  [
    "the largest change and the mean by time",
    [at(0, 10), at(1, 13), at(3, 7), at(4, 7)],
    { peakLongitudinalMps2: 3, meanLongitudinalMps2: -0.75 },
  ],
  [
    "a turn to the right across north",
    [at(0, 20, 350), at(2, 20, 10)],
    {
      peakLongitudinalMps2: 0,
      meanLongitudinalMps2: 0,
      peakLateralMps2: expect.closeTo(3.49, 2),
      meanLateralMps2: expect.closeTo(3.49, 2),
    },
  ],
  [
    "no turn from a heading of 360 or at walking pace",
    [at(0, 20, 350), at(1, 20, 360), at(2, 5, 10), at(3, 5, 90)],
    { peakLongitudinalMps2: -15, meanLongitudinalMps2: -5 },
  ],
  ["nothing across a gap", [at(0, 10), at(4, 20)], {}],
  ["nothing across a fix without speed", [at(0, 10), at(1, null), at(2, 20)], {}],
  ["nothing from a fix that comes late", [at(2, 10), at(1, 20), at(2, 30)], {}],
])("fixes give %s", (_, samples, expected) => {
  const accumulator = createDutyMotionAccumulator();
  samples.forEach(accumulator.fix);
  expect(accumulator.take()).toEqual({ ...noMotion, ...expected });
});

test("motion samples count when they hold a measure and come in order", () => {
  const { motion, take } = createDutyMotionAccumulator();
  motion({ timestamp: 0, totalG: null, rotationDps: 30 });
  motion({ timestamp: 40, totalG: null, rotationDps: null });
  motion({ timestamp: 40, totalG: 1.4, rotationDps: 12 });
  motion({ timestamp: 40, totalG: 9, rotationDps: 900 });
  motion({ timestamp: 80, totalG: -1, rotationDps: NaN });
  motion({ timestamp: 80, totalG: 1.1, rotationDps: null });
  expect(DutyMotionSchema.parse(take())).toEqual({
    ...noMotion,
    sampleCount: 3,
    peakTotalG: 1.4,
    peakRotationDps: 30,
  });
  expect(take()).toEqual(noMotion);
});

test("the next position measures on from the last fix, a new duty begins afresh", () => {
  const accumulator = createDutyMotionAccumulator();
  accumulator.fix(at(0, 10));
  accumulator.take();
  accumulator.fix(at(1, 12));
  expect(accumulator.take().peakLongitudinalMps2).toBe(2);
  accumulator.fix(at(2, 20));
  accumulator.motion({ timestamp: 2000, totalG: 5, rotationDps: null });
  accumulator.reset();
  accumulator.fix(at(3, 20));
  expect(accumulator.take()).toEqual(noMotion);
  // The phone's clock may have been set back.
  accumulator.motion({ timestamp: 1000, totalG: 1.2, rotationDps: null });
  expect(accumulator.take()).toEqual({ ...noMotion, sampleCount: 1, peakTotalG: 1.2 });
});
