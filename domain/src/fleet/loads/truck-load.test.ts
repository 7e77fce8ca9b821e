/*
 * Pins down how lines of goods become the load of a stop, and stops the load of a trip, with the
 * limits at which sizes and warnings change. The helpers build a plain pending stop and a line of
 * medium confidence, so each test names only what matters to it.
 */
import { type LoadLine, type LoadStop, stopLoad, tripLoad, vehicleSpec } from "./truck-load.ts";
import { loadUnit, measurePriority, VEHICLE_SPECS } from "./vocabulary.ts";

const stop = (sequence: number, change: Partial<LoadStop> = {}): LoadStop => ({
  id: `stop-${sequence}`,
  sequence,
  size: 1,
  status: "pending",
  lines: [],
  ...change,
});

/**
 * A null size stays null and stands for goods of unknown size; an object only overrides the
 * defaults.
 */
const line = (itemCode: string, size: Partial<NonNullable<LoadLine["size"]>> | null, qty = 1): LoadLine => ({
  itemCode,
  nameAr: itemCode,
  nameEn: null,
  qty,
  size: size && {
    weightKg: 10,
    volumeM3: 0.1,
    longestCm: 50,
    shape: "box",
    fragile: false,
    stackable: true,
    confidence: "medium",
    ...size,
  },
});

test("one load is a third of a large truck", () => {
  expect(loadUnit()).toEqual({ kg: 2333.3333333333335, m3: 6.72 });
});

test("what moves most and is known least is measured first", () => {
  expect((["low", "medium", "high"] as const).map((known) => measurePriority(200, known))).toEqual([
    200, 100, 30,
  ]);
});

test("a stop's goods go on the truck in layers, the heaviest of each first", () => {
  const load = stopLoad(
    stop(1, {
      lines: [
        line("fragile", { fragile: true }),
        line("unknown", null),
        line("plain", {}, 2),
        line("dense fragile", { weightKg: 60, fragile: true }),
        line("light", { stackable: false }),
        line("long fragile", { shape: "long", fragile: true, longestCm: 600 }),
        line("rough", { confidence: "low", weightKg: 25.004 }, 3),
        line("returned", {}, -1),
      ],
    }),
  );
  // Weight beats fragility for the dense line, which goes to the floor, while what can't be
  // stacked goes on top.
  expect(load.lines.map(({ itemCode, layer }) => `${layer}: ${itemCode}`)).toEqual([
    "floor_long: long fragile",
    "floor: dense fragile",
    "middle: rough",
    "middle: plain",
    "middle: unknown",
    "top: fragile",
    "top: light",
  ]);
  // 10 + 20 + 60 + 10 + 10 + 75.012 kg make 185.01; the returned line, with its quantity of -1,
  // counts nowhere.
  expect(load).toMatchObject({
    weightKg: 185.01,
    volumeM3: 0.9,
    longestCm: 600,
    roughWeightKg: 75.01,
    unknownLines: 1,
    assumed: false,
    suggestedSize: 0.5,
  });
});

// Two loads are 4666.67 kg when rounded but 4666.666… exactly, so 4666.67 already needs three.
// 21.5 m³ exceeds three loads of 6.72, and no size fits.
test.each([
  [{ weightKg: 4666.66 }, 2],
  [{ weightKg: 4666.67 }, 3],
  [{ volumeM3: 13.44 }, 2],
  [{ volumeM3: 21.5 }, null],
  [null, 0.5],
])("goods of %j need a stop of the size %s", (size, suggestedSize) => {
  expect(stopLoad(stop(1, { lines: [line("1", size)] }))).toMatchObject({ suggestedSize, assumed: false });
});

test("stops of which only the size is known fill the truck by it", () => {
  const trip = tripLoad([stop(1), stop(2), stop(3), stop(4, { status: "skipped" })], VEHICLE_SPECS.truck_6m);
  // Each stop is rounded to 2333.33 kg before adding, hence 6999.99, yet the share still rounds to
  // 1. The skipped stop adds nothing.
  expect(trip).toMatchObject({
    weightKg: 6999.99,
    volumeM3: 20.16,
    payloadKg: 7000,
    capacityM3: 20.16,
    weightShare: 1,
    volumeShare: 1,
    share: 1,
    roughShare: 1,
    warnings: ["rough_estimates", "assumed_from_size", "nearly_full"],
  });
  expect(trip.stops.map(({ sequence, zone }) => [sequence, zone])).toEqual([
    [3, { fromCm: 0, toCm: 200 }],
    [2, { fromCm: 200, toCm: 400 }],
    [1, { fromCm: 400, toCm: 600 }],
  ]);
});

test.each([
  [{ weightKg: 7003 }, ["nearly_full"]],
  [{ weightKg: 7004 }, ["over_weight"]],
  [{ volumeM3: 21 }, ["over_volume"]],
  [{ longestCm: 650 }, []],
  [{ longestCm: 650.1 }, ["too_long"]],
  [null, ["unknown_items"]],
])("goods of %j on a large truck give the warnings %j", (size, warnings) => {
  // The same item twice, so that tooLong must name it once.
  const lines = [line("1", size), line("1", size, 1e-6)];
  expect(tripLoad([stop(1, { lines })], VEHICLE_SPECS.truck_6m)).toMatchObject({
    warnings,
    tooLong: warnings.includes("too_long") ? ["1"] : [],
  });
});

test("without a vehicle there is nothing to fill", () => {
  const empty = { payloadKg: null, capacityM3: null, weightShare: null, volumeShare: null, share: null };
  const trip = tripLoad([stop(1, { lines: [line("1", {})] })], null);
  expect(trip).toMatchObject({ ...empty, tooLong: [], warnings: ["no_vehicle"], stops: [{ zone: null }] });
  expect(tripLoad([stop(1, { status: "skipped" })], null)).toMatchObject({
    ...empty,
    weightKg: 0,
    warnings: [],
  });
});

// A payload of 0 counts as not given and yields to the class, but an overhang of 0 is kept.
// Without a class, own measures alone give no spec.
test("a vehicle's own measures come before those of its class", () => {
  const own = { payloadKg: 0, bedLengthCm: 500, bedWidthCm: null, bedHeightCm: null };
  const spec = { payloadKg: 7000, bedLengthCm: 500, bedWidthCm: 240, bedHeightCm: 200, overhangCm: 50 };
  expect(vehicleSpec(VEHICLE_SPECS.truck_6m, own)).toEqual(spec);
  expect(vehicleSpec(VEHICLE_SPECS.truck_6m, { ...own, overhangCm: 0 })).toEqual({ ...spec, overhangCm: 0 });
  expect(vehicleSpec(null, own)).toBeNull();
});
