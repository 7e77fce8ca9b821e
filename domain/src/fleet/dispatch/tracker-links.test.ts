/*
 * Checks how a plate is read from a tracker's free-form name, how trackers are paired with
 * vehicles, and what the feed's schemas accept.
 */
import { complaints } from "../../testing/complaints.ts";
import { matchTrackers, trackerDisplayId, trackerPlate } from "./tracker-links.ts";
import { TrackerFixSchema, WallTrackerFeedSchema } from "./trackers.ts";

// In «ا ب ح 12 34» both numbers have the same length, so they join to 1234; in «7 123 ا ب ح» they
// differ, and only the number beside the letters counts.
test.each([
  ["ابح-١٢٣٤", "ابح1234"],
  ["تريلا 12 ا ب ح 1234", "ابح1234"],
  ["شاحنة ٣ - 1234 ا ب ح", "ابح1234"],
  ["ج 12 شاحنة 34 ا ب", "اب34"],
  ["شاحنة 7 ابح 1234", null],
  ["7 123 ا ب ح", "ابح123"],
  ["\u202A7 123 ا ب ح\u202C", "ابح123"],
  ["ا ب ح 123 / 7", "ابح123"],
  ["1 2 3 4 ا ب ح", "ابح1234"],
  ["ا ب ح 12 34", "ابح1234"],
  ["شاحنة 7", null],
  ["", null],
])("the tracker «%s» is on %s", (name, plate) => {
  expect(trackerPlate(name)).toBe(plate);
});

test("a tracker finds its vehicle by its number, else by the plate in its name", () => {
  const linked = { code: "T1", trackerUnitId: 1, plate: "ا1" };
  const linkedElsewhere = { code: "T2", trackerUnitId: 99, plate: "ب2" };
  const plated = { code: "T3", trackerUnitId: null, plate: "ح3" };
  const asTyped = { code: "T4", trackerUnitId: null, plate: "ا ب ح 1234" };
  // Two vehicles carry the plate ح3, and the later one replaces "old".
  const vehicles = [linked, linkedElsewhere, { ...plated, code: "old" }, plated, asTyped];
  // Tracker 1 follows its link although its name holds another plate. Tracker 2 finds nothing,
  // since T2 names tracker 99. Tracker 4 comes too late: tracker 3 has already used up ح3.
  const trackers = ["ح 3", "ب 2", "ح 3", "3 ح", "spare", "ابح-1234"].map((name, index) => ({
    unitId: index + 1,
    name,
  }));
  expect([...matchTrackers(trackers, vehicles)]).toEqual([
    [1, { vehicle: linked, linkedBy: "link" }],
    [3, { vehicle: plated, linkedBy: "plate" }],
    [6, { vehicle: asTyped, linkedBy: "plate" }],
  ]);
});

// The largest safe integer has 14 hex digits, of which the last twelve are kept.
test("a tracker's number gives it a fixed identity", () => {
  expect(trackerDisplayId(255)).toBe("00000000-0000-4000-8000-0000000000ff");
  expect(trackerDisplayId(Number.MAX_SAFE_INTEGER)).toBe("00000000-0000-4000-8000-ffffffffffff");
});

test("the feed's records refuse what no tracker reports", () => {
  const fix = { lat: 24.7, lng: 46.7, recordedAt: "2026-03-07T09:05:00+03:00", speedKmh: 0, course: 360 };
  expect(complaints(TrackerFixSchema, { ...fix, satellites: 4 })).toEqual([]);
  expect(complaints(TrackerFixSchema, { ...fix, satellites: 4, speedKmh: -1, course: 361 })).toHaveLength(2);
  expect(complaints(WallTrackerFeedSchema, { status: "ok", checkedAt: null })).toEqual([]);
  expect(complaints(WallTrackerFeedSchema, { status: "not_configured", checkedAt: null })).toHaveLength(1);
});
