import { type TripEvent } from "@tarvo/domain/delivery/events";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { type DriverEventOp } from "../../../driver/types";
import { translate } from "../../../i18n/translate";
import { pendingNote, refusalText } from "./row-state";

const t = translate.bind(null, "en");
const clock = Date.UTC(2026, 2, 1, 8);

const op = (type: TripEvent["type"], changes: Partial<DriverEventOp> = {}): DriverEventOp => ({
  id: id(1),
  kind: "event",
  event: { type, tripId: id(900) } as TripEvent,
  createdAt: clock,
  attempts: 0,
  lastError: null,
  status: "pending",
  nextAttemptAt: 0,
  holdUntil: null,
  ...changes,
});

test.each([
  ["not_applied: The trip is closed", "driver.sync.reason.not_applied"],
  ["teapot: A code from a newer server", "driver.sync.reason.unknown"],
  ["HTTP 422", "driver.sync.reason.unknown"],
  [null, "driver.sync.reason.unknown"],
] as const)("a refusal kept as %j is explained", (lastError, key) => {
  expect(refusalText(t, { lastError })).toBe(t(key));
});

test("a row says what it waits for, the most important first", () => {
  const noteOf = (waiting: DriverEventOp, rejected: DriverEventOp[] = []) =>
    pendingNote(t, waiting, { rejected, clock })?.text;
  const refused = op("stop.delivered", { status: "rejected" });
  const held = { holdUntil: clock + 5_000, attempts: 3 };
  expect(noteOf(op("trip.completed", held), [refused])).toBe(t("driver.sync.waitsForRefused"));
  expect(noteOf(op("stop.delivered", held), [refused])).toBe(t("driver.sync.held"));
  expect(noteOf(op("stop.delivered", { attempts: 3 }))).toBe(t("driver.sync.tries", { count: 3 }));
  expect(noteOf(op("stop.delivered"))).toBeUndefined();
});
