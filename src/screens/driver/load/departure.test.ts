/*
 * Checks the rules for leaving, as a table of trips with the departure expected for each, and then
 * the body that records the departure. The table varies the stops, the loading gate and the
 * network, since `departureOf` derives its whole answer from these.
 */
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { departureBody, departureOf } from "./departure";

const loaded = stop(1, { loadedAt: "2026-03-01T04:00Z" });
const unloaded = stop(2);
/**
 * Has no loading time either, yet doesn't count as unloaded: beside one loaded and one unloaded
 * stop, the count is 1.
 */
const skipped = stop(3, { status: "skipped" });

test.each<{ name: string; changes: Partial<TripDetail>; online?: boolean; expected: object }>([
  {
    name: "without a gate it leaves at any time",
    changes: { stops: [loaded, skipped] },
    online: false,
    expected: { canGo: true, asksFirst: false, waitsFor: null },
  },
  {
    name: "without a gate it asks before goods stay behind",
    changes: { stops: [loaded, unloaded, skipped] },
    expected: { canGo: true, asksFirst: true, unloaded: 1 },
  },
  {
    name: "behind a gate it waits for the loader, however much is loaded",
    changes: { stops: [loaded], loadingGate: "awaiting_loader" },
    expected: { canGo: false, awaitsOffice: true, offBecause: "driver.load.waitLoader" },
  },
  {
    name: "while goods are still to be loaded, the loader's word is not due",
    changes: { stops: [loaded, unloaded], loadingGate: "awaiting_loader" },
    expected: { canGo: false, awaitsOffice: false, waitsFor: "driver.load.waitLoader" },
  },
  {
    name: "a difference waits for the branch manager",
    changes: { stops: [loaded], loadingGate: "discrepancy" },
    expected: { canGo: false, awaitsOffice: true, offBecause: "driver.load.waitManager" },
  },
  {
    name: "an open stop that the loading order leaves out keeps it back as well",
    changes: { stops: [loaded, unloaded], loadOrder: [loaded.id], loadingGate: "ready" },
    expected: { canGo: false, asksFirst: false, waitsFor: "driver.load.checkStops" },
  },
  {
    name: "ready and loaded, it needs the network",
    changes: { stops: [loaded], loadingGate: "ready" },
    online: false,
    expected: { canGo: false, waitsFor: null, offBecause: "driver.load.retryDeparture" },
  },
  {
    name: "ready, loaded and online, it may go",
    changes: { stops: [loaded], loadingGate: "ready" },
    expected: { canGo: true, asksFirst: false, waitsFor: null },
  },
])("$name", ({ changes, online = true, expected }) => {
  // Compares just the fields a row names, so each row lists what matters to its case. A row that
  // doesn't set `online` runs with the network on.
  expect(departureOf(trip(changes), online)).toMatchObject(expected);
});

test("a departure names the loading sheet that the driver checked, and only if there is one", () => {
  const loadingCheck = { manifestVersion: "a".repeat(64), revision: 2 };
  // Arabic-Indic digits, a space between them and a unit after them still give the number 12345.
  expect(departureBody(trip({ loadingCheck }), "١٢ ٣٤٥ km")).toMatchObject({
    loadingCheck,
    odometer: 12_345,
  });
  // Compares the whole body, so a `loadingCheck` with a value would fail here. An empty reading
  // becomes null, not 0.
  expect(departureBody(trip(), "")).toEqual({ type: "trip.started", tripId: id(900), odometer: null });
});
