import { complaints } from "../testing/complaints.ts";
import { DriverDutyAckSchema, DriverDutyBatchSchema } from "./duty.ts";
import { FleetPositionSchema } from "./live-fleet.ts";
import { dutyPosition, noMotion } from "./testing/duty.ts";
import { id } from "./testing/trip.ts";

const position = dutyPosition({
  clientId: id(1),
  recordedAt: "2026-03-01T06:30:05.120Z",
  headingDeg: 360,
  batteryPct: 100,
});
const transition = { clientId: id(2), recordedAt: "2026-03-01T06:30Z", kind: "start", tripId: null };
const batch = (transitions: object[], positions: object[]) => ({
  dutyId: id(9),
  startedAt: "2026-03-01T06:30Z",
  transitions,
  positions,
});

const { clientId, ...rest } = position;
const conflict = [": Conflicting duty record ids"];

test.each([
  ["nothing", batch([], []), []],
  [
    "a position repeated with its keys in another order",
    batch([transition], [position, { ...rest, clientId }]),
    [],
  ],
  [
    "a position repeated with another motion",
    batch([], [position, { ...position, motion: { ...noMotion, sampleCount: 1 } }]),
    conflict,
  ],
  ["a transition and a position of one id", batch([{ ...transition, clientId }], [position]), conflict],
])("a batch with %s", (_what, value, expected) => {
  expect(complaints(DriverDutyBatchSchema, value)).toEqual(expected);
});

test("a batch takes 100 positions, each with its motion", () => {
  const positions = Array.from({ length: 101 }, (_, index) => ({ ...position, clientId: id(index) }));
  expect(complaints(DriverDutyBatchSchema, batch([], positions.slice(1)))).toEqual([]);
  expect(complaints(DriverDutyBatchSchema, batch([], positions))).toHaveLength(1);
  expect(complaints(DriverDutyBatchSchema, batch([], [{ ...position, motion: undefined }]))).toHaveLength(1);
});

test("the fleet map gets a position without its id, and nothing undeclared", () => {
  const { clientId: _clientId, altitudeM: _altitudeM, motion: _motion, ...shown } = position;
  expect(complaints(FleetPositionSchema, shown)).toEqual([]);
  expect(complaints(FleetPositionSchema, position)).toHaveLength(1);
});

const [a, b, c, d] = [1, 2, 3, 4].map(id);
const partition = ": Invalid duty receipt partition";
const diagnostics = ": Invalid duty receipt diagnostics";
const split = { accepted: [b, a], recorded: [a], retired: [b], held: [c] };
const full = {
  ...split,
  stored: { transitions: 0, positions: 1 },
  discarded: [{ clientId: b, reason: "cadence" }],
  deferred: [{ clientId: c, reason: "duty_pending" }],
  dropped: { cadence: 1, future: 0 },
  serverTripId: null,
};

test.each([
  ["accepted ids alone", { accepted: [a] }, []],
  ["all ids in their place", split, []],
  ["recorded ids but no word on the others", { accepted: [a], recorded: [a] }, [partition]],
  ["an id both settled and held", { ...split, held: [a] }, [partition]],
  ["an id accepted twice", { ...split, accepted: [a, a, b] }, [partition]],
  ["an id accepted but neither recorded nor retired", { ...split, accepted: [a, b, d] }, [partition]],
  ["an id accepted in place of another", { ...split, accepted: [a, d] }, [partition]],
  ["every detail", full, []],
  ["fewer records stored than recorded", { ...full, stored: { transitions: 0, positions: 0 } }, []],
  ["more records stored than recorded", { ...full, stored: { transitions: 1, positions: 1 } }, [diagnostics]],
  ["a reason that is not counted", { ...full, dropped: {} }, [diagnostics]],
  ["a reason for the wrong id", { ...full, discarded: [{ clientId: a, reason: "cadence" }] }, [diagnostics]],
  ["a trip and no other detail", { accepted: [a], serverTripId: null }, [diagnostics]],
  ["details and no lists", { accepted: [a], recorded: [a], dropped: {} }, [partition, diagnostics]],
])("a receipt with %s", (_what, receipt, expected) => {
  expect(complaints(DriverDutyAckSchema, receipt)).toEqual(expected);
});

test("a receipt counts no unknown reason", () => {
  expect(complaints(DriverDutyAckSchema, { ...full, dropped: { cadence: 1, mood: 0 } })).toHaveLength(1);
});
