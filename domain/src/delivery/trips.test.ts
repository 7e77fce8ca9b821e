import { complaints } from "../testing/complaints.ts";
import { id, stop, trip } from "./testing/trip.ts";
import { DriverAvailabilitySchema, DriverTripsSchema } from "./trips.ts";

const day = (trips: unknown[]) => ({ date: "2026-03-01", trips, dispatchPhone: null });
const many = (count: number) => Array.from({ length: count }, (_, index) => index + 1);
const manifestVersion = "0123456789abcdef".repeat(4);

test("a day's trips pass with all that may be left out left out, and lose what is not declared", () => {
  expect(DriverTripsSchema.parse({ ...day([{ ...trip(), mood: "fine" }]), extra: 1 })).toEqual(day([trip()]));
});

test("an availability with an undeclared key is refused", () => {
  const said = { date: "2026-03-01", available: true };
  expect(complaints(DriverAvailabilitySchema, said)).toEqual([]);
  expect(complaints(DriverAvailabilitySchema, { ...said, until: "noon" })).toHaveLength(1);
});

const { signature: _signature, ...fiveItems } = stop(1).evidence.items;
const { deliveryNote: _deliveryNote, ...noteless } = stop(1);

test.each([
  ["eleven trips", many(11).map(() => trip()), "trips"],
  ["61 stops", [trip({ stops: many(61).map((number) => stop(number)) })], "trips.0.stops"],
  ["61 stops to load", [trip({ loadOrder: many(61).map(id) })], "trips.0.loadOrder"],
  ["a missing note", [{ ...trip(), stops: [noteless] }], "trips.0.stops.0.deliveryNote"],
  [
    "five proof items",
    [{ ...trip(), stops: [{ ...stop(1), evidence: { items: fiveItems, completeness: 0 } }] }],
    "trips.0.stops.0.evidence.items.signature",
  ],
  [
    "a seventh proof item",
    [
      {
        ...trip(),
        stops: [
          {
            ...stop(1),
            evidence: { items: { ...stop(1).evidence.items, invoice: "done" }, completeness: 0 },
          },
        ],
      },
    ],
    "trips.0.stops.0.evidence.items",
  ],
  [
    "a manifest in capitals",
    [trip({ loadingCheck: { manifestVersion: manifestVersion.toUpperCase(), revision: 0 } })],
    "trips.0.loadingCheck.manifestVersion",
  ],
  [
    "loading times with an offset",
    [trip({ loadingTiming: { startedAt: "2026-03-01T06:00:00+03:00", finishedAt: null } })],
    "trips.0.loadingTiming.startedAt",
  ],
])("a day with %s is refused as a whole", (_what, trips, path) => {
  expect(complaints(DriverTripsSchema, day(trips))).toEqual([
    expect.stringMatching(new RegExp(`^${path}: `)),
  ]);
});
