import { TripEventSchema } from "./events.ts";
import { permitsPendingLoadStep } from "./loading.ts";
import { id, trip } from "./testing/trip.ts";
import { type LoadingCheck, type LoadingGate } from "./trips.ts";

const event = (type: string, more: object = {}) =>
  TripEventSchema.parse({
    type,
    clientId: id(1),
    tripId: id(900),
    stopId: id(2),
    occurredAt: "2026-03-01T06:30Z",
    ...more,
  });
const loadingCheck: LoadingCheck = { manifestVersion: "a".repeat(64), revision: 3 };
const departure = (check?: LoadingCheck) => event("trip.started", { loadingCheck: check });

test.each<[string, LoadingGate, LoadingCheck | undefined, LoadingCheck | undefined, boolean]>([
  ["that matches, once ready", "ready", loadingCheck, loadingCheck, true],
  ["that matches, before the loader confirmed", "awaiting_loader", loadingCheck, loadingCheck, false],
  ["that matches, with a difference open", "discrepancy", loadingCheck, loadingCheck, false],
  ["without a check", "ready", loadingCheck, undefined, false],
  ["on a trip without a check", "ready", undefined, loadingCheck, false],
  ["with a later revision", "ready", loadingCheck, { ...loadingCheck, revision: 4 }, false],
  [
    "with another manifest",
    "ready",
    loadingCheck,
    { ...loadingCheck, manifestVersion: "b".repeat(64) },
    false,
  ],
])("a departure %s", (_what, loadingGate, asked, given, permitted) => {
  expect(permitsPendingLoadStep(trip({ loadingGate, loadingCheck: asked }), departure(given))).toBe(
    permitted,
  );
});

test("behind a gate the truck is loaded and nothing else happens", () => {
  const gated = trip({ loadingGate: "discrepancy", loadingCheck });
  const loaded = event("stop.loaded");
  const arrived = event("stop.arrived");
  expect([loaded, arrived].map((step) => permitsPendingLoadStep(gated, step))).toEqual([true, false]);
  expect(permitsPendingLoadStep({ ...gated, status: "in_progress" }, arrived)).toBe(true);
  expect(permitsPendingLoadStep(trip(), departure())).toBe(true);
});
