/*
 * Runs planDispatchDay and plannerLoadFits on small made-up fleets and orders. The builders fill
 * in defaults, which a test replaces through a change argument or by spreading the result, and
 * planned flattens a day to short strings. Trips come first, in the order in which they set out,
 * then the waiting orders in the order in which they were refused, so an expected list checks the
 * sequence as well as the choices.
 */
import { type VehicleClass } from "../../delivery/vocabulary.ts";
import { VEHICLE_SPECS } from "../loads/vocabulary.ts";
import {
  planDispatchDay,
  type PlannerLoad,
  plannerLoadFits,
  type PlannerOrder,
  type PlannerVehicle,
} from "./day-planner.ts";
import { type PlannerDriver } from "./drivers.ts";

/**
 * With capacityLoads null, only the limits of the class's spec and the number of stops count,
 * unless a test sets a limit of its own.
 */
const vehicle = (code: string, vehicleClass: VehicleClass, change = {}): PlannerVehicle => ({
  id: code,
  code,
  vehicleClass,
  capacityLoads: null,
  loadSpec: VEHICLE_SPECS[vehicleClass],
  ...change,
});

const driver = (code: string, recentTrips = 0, change: Partial<PlannerDriver> = {}): PlannerDriver => ({
  code,
  role: "driver",
  classes: null,
  recentTrips,
  ...change,
});

const goods = (id: string, weightKg: number, change: Partial<PlannerLoad> = {}): PlannerLoad => {
  // Volume and length are kept small, so that weight, truck loads or the number of stops decides
  // whether goods fit.
  const item = { volumeM3: 0.1, longestCm: 50, shape: "box", fragile: false, stackable: true } as const;
  const size = { ...item, weightKg, confidence: "medium" } as const;
  const lines = [{ itemCode: id, nameAr: id, nameEn: null, qty: 1, size }];
  return { id, sequence: 1, size: 0.5, status: "pending", lines, ...change };
};

const order = (key: string, weightKg: number, area: string | null = null): PlannerOrder => ({
  key,
  number: `N-${key}`,
  area,
  load: goods(key, weightKg),
});

/** The day in short: "vehicle driver: orders", and "order: reason" for those that wait. */
function planned(...day: Parameters<typeof planDispatchDay>) {
  const { trips, waiting } = planDispatchDay(...day);
  return [
    ...trips.map((trip) => `${trip.vehicle.code} ${trip.driver.code}: ${trip.stops.map(({ key }) => key)}`),
    ...waiting.map(({ key, reason }) => `${key}: ${reason}`),
  ];
}

test("an order joins the trip to its area; others set out on the smallest vehicle, with the least busy driver", () => {
  const vehicles = [vehicle("T10", "truck_6m"), vehicle("B1", "truck_small"), vehicle("a2", "truck_small")];
  const drivers = [driver("B7", 3), driver("A9", 3), driver("Z", 1)];
  const orders = [
    order("1", 100, "حي النرجس"),
    order("2", 100),
    order("3", 100, "النرجس"),
    order("4", 100, ""),
  ];
  // a2 and B1 have the same payload, so their codes decide, whatever their case. Z has the fewest
  // recent trips and goes first; A9 and B7 tie at 3, so the code decides again. Orders 1 and 3
  // share a district key although only one has the word for district in front. Orders 2 and 4 have
  // no area and each open an empty vehicle.
  expect(planned(orders, vehicles, drivers)).toEqual(["a2 Z: 1,3", "B1 A9: 2", "T10 B7: 4"]);
  // No empty vehicle is left for order 5, so it joins the smallest one under way that still takes
  // it.
  expect(planned([...orders, order("5", 100, "south")], vehicles, drivers)[0]).toBe("a2 Z: 1,3,5");
});

test("a driver leaves the sedan to a salesman when a truck is needed", () => {
  const vehicles = [vehicle("T1", "truck_6m"), vehicle("S1", "sedan")];
  const drivers = [driver("D"), driver("Salesman", 1, { role: "salesman" })];
  expect(planned([order("1", 100)], vehicles, drivers)).toEqual(["S1 D: 1"]);
  // D is matched first and holds S1. The salesman can take only S1, so D moves on to T1 when the
  // second vehicle sets out.
  expect(planned([order("1", 100), order("2", 1000)], vehicles, drivers)).toEqual([
    "S1 Salesman: 1",
    "T1 D: 2",
  ]);
});

test("an order waits for what it lacks: a vehicle that takes it or someone to drive", () => {
  const vehicles = [vehicle("T1", "truck_6m"), vehicle("T2", "truck_6m")];
  const drivers = [
    driver("D"),
    driver("Salesman", 0, { role: "salesman" }),
    driver("Pickup only", 0, { classes: ["pickup"] }),
  ];
  const unsized = { ...order("unsized", 1), load: goods("unsized", 1) };
  // A line without a size counts as an unknown item, and no vehicle takes those, however light the
  // rest is.
  unsized.load.lines = [{ ...unsized.load.lines[0]!, size: null }];
  const orders = [order("1", 5000), order("2", 5000), order("3", 7000.01), unsized];
  const withoutSite = { ...order("4", 1), problem: "site" as const };
  // Order 4 waits with the problem it came with and is never tried on a vehicle. Order 2 would
  // bring T1 to 10,000 kg, and T2 is empty but D is the only one who can drive it, so the driver
  // is what's missing. Order 3 is 0.01 kg over the payload of both trucks.
  expect(planned([withoutSite, ...orders], vehicles, drivers)).toEqual([
    "T1 D: 1",
    "4: site",
    "2: driver",
    "3: vehicle",
    "unsized: vehicle",
  ]);
});

/**
 * Without lines, only the size says how much such a load takes up.
 */
const assumed = (count: number, size: number): PlannerLoad[] =>
  Array.from({ length: count }, (_, index) => goods(`${size}-${index}`, 0, { size, lines: [] }));

test.each<[string, PlannerVehicle, PlannerLoad[], boolean]>([
  ["three half loads are a load and a half", vehicle("1", "truck_small"), assumed(3, 0.5), true],
  ["six half loads fill a large truck", vehicle("1", "truck_6m"), assumed(6, 0.5), true],
  ["seven don't fit it", vehicle("1", "truck_6m"), assumed(7, 0.5), false],
  ["weighed goods fit to the gram", vehicle("1", "truck_6m"), [goods("1", 3500), goods("2", 3500)], true],
  ["and not above", vehicle("1", "truck_6m"), [goods("1", 3500), goods("2", 3500.01)], false],
  [
    "dispatch's own limit counts too",
    vehicle("1", "truck_6m", { capacityLoads: 1 }),
    [goods("1", 1), goods("2", 1), goods("3", 1)],
    false,
  ],
  [
    "but not for a stop that another one replaces",
    vehicle("1", "truck_6m", { capacityLoads: 1 }),
    [goods("1", 1), goods("2", 1, { replannedFrom: { stopId: "1" } }), goods("3", 1)],
    true,
  ],
  ["nothing is known of the vehicle", vehicle("1", "truck_6m", { loadSpec: null }), [goods("1", 1)], false],
  ["a trip has 60 stops", vehicle("1", "truck_6m"), Array(60).fill(goods("1", 1)), true],
  [
    "and no more, skipped ones included",
    vehicle("1", "truck_6m"),
    [...Array(60).fill(goods("1", 1, { status: "skipped" })), goods("2", 1)],
    false,
  ],
])("%s", (_, truck, loads, fits) => {
  // The last load is the one that wants to join; those before it are on board already.
  expect(plannerLoadFits(truck, loads.slice(0, -1), loads.at(-1)!)).toBe(fits);
});
