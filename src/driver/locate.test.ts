import { createSimulatedPhone } from "../device/simulated/phone";
import { createVirtualClock } from "../device/simulated/virtual-clock";
import { createLocator, createPositionReader, type Fix } from "./locate";

const fix: Fix = { lat: 24.7, lng: 46.7, accuracyM: 10 };

/** A locator whose reads answer when the test says so. */
function field() {
  const clock = createVirtualClock();
  const reads: ((found: Fix | null) => void)[] = [];
  const locator = createLocator(() => new Promise((resolve) => reads.push(resolve)), clock);
  const locate = (timeoutMs: number) => {
    const seen: (Fix | null)[] = [];
    const { fix: found, skip } = locator.locate(timeoutMs);
    void found.then((result) => seen.push(result));
    return { seen, skip };
  };
  return { clock, reads, locate, locator };
}

test("a read that takes too long gives nothing now and serves the next step", async () => {
  const { clock, reads, locate } = field();
  const first = locate(10_000);
  await clock.advance(9_999);
  expect(first.seen).toEqual([]);
  await clock.advance(1);
  expect(first.seen).toEqual([null]);

  await clock.advance(2_000);
  reads[0]!(fix);
  await clock.advance(59_000);
  const second = locate(1_500);
  await clock.advance(1_000);
  second.skip();
  second.skip();
  await clock.settle();
  expect(second.seen).toEqual([fix]);
});

test("a read without a result ends the wait, and a fix of more than a minute ago is none", async () => {
  const { clock, reads, locate, locator } = field();
  locate(1_000);
  reads[0]!(fix);
  await clock.settle();
  const soon = locate(10_000);
  reads[1]!(null);
  await clock.settle();
  expect(soon.seen).toEqual([fix]);

  await clock.advance(60_001);
  expect(locator.lastFix()).toBeNull();
  const late = locate(10_000);
  reads[2]!(null);
  await clock.settle();
  expect(late.seen).toEqual([null]);
});

test("a fix from before the clock was set back is none", async () => {
  const { clock, reads, locate, locator } = field();
  locate(1_000);
  reads[0]!(fix);
  await clock.settle();
  expect(locator.lastFix()).toEqual(fix);
  clock.setBy(-3_600_000);
  expect(locator.lastFix()).toBeNull();
});

describe("reading the phone's position", () => {
  const at = (accuracy: number | null, latitude = 24.7) => ({
    permissions: { read: async () => ({ granted: true, canAskAgain: true }), request: jest.fn() },
    location: {
      current: async () => ({
        timestamp: 0,
        coords: { latitude, longitude: 46.7, accuracy, altitude: null, speed: null, heading: null },
      }),
    },
  });

  test.each([
    ["a whole metre for a step", at(12.5), "step", 13],
    ["as exact as given at the door", at(30.2), "door", 30.2],
    ["just good enough once rounded", at(100_000.4), "step", 100_000],
    ["too vague at the door", at(100_000.4), "door", undefined],
    ["no accuracy", at(null), "step", undefined],
    ["a negative accuracy", at(-1), "step", undefined],
    ["off the globe", at(5, 91), "step", undefined],
  ] as const)("%s", async (_name, given, mode, accuracyM) => {
    const phone = { ...createSimulatedPhone().restart(), ...given } as never;
    expect((await createPositionReader(phone)(mode))?.accuracyM).toBe(accuracyM);
  });

  test("never asks for the permission, and gives up on a silent service", async () => {
    const phone = createSimulatedPhone();
    phone.permissions.location = "notAsked";
    const read = createPositionReader(phone.restart());
    expect(await read()).toBeNull();
    expect(phone.permissions.asked).toEqual([]);

    phone.permissions.location = "granted";
    phone.faults.set("current", "hang");
    const found = read();
    await phone.clock.advance(15_000);
    expect(await found).toBeNull();
  });
});
