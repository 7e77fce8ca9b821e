import { type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { namedId } from "./named-id";
import { imran, openPlatform, salem } from "./testing/open-platform";

type Step = {
  [Type in TripEventInput["type"]]: Omit<Extract<TripEventInput, { type: Type }>, Given>;
}[TripEventInput["type"]];
type Given = "clientId" | "tripId" | "occurredAt";

const delivered = {
  type: "stop.delivered",
  receiverName: "Sajid",
  noSignatureReason: "other",
  noPhotoReason: "other",
} as const;

async function openDay(person = imran) {
  const { platform, clock, signIn } = openPlatform();
  const api = signIn(person);
  const load = async () => (await api.trips("2026-03-02")).trips[0] as TripDetail;
  const trip = await load();
  let steps = 0;
  const event = (step: Step) =>
    TripEventSchema.parse({
      ...step,
      clientId: namedId("step", (steps += 1)),
      tripId: trip.id,
      occurredAt: new Date(clock.now()).toISOString(),
    });
  const take = async (step: Step) => {
    const { applied, reason, tripStatus, stopStatus } = await api.postEvent(event(step));
    return [applied ? "applied" : reason, tripStatus, stopStatus];
  };
  return { platform, clock, api, load, trip, event, take, stops: trip.stops.map(({ id }) => id) };
}

test("a trip takes its steps in any sensible order and says why it leaves one out", async () => {
  const { take, load, stops } = await openDay();
  const [first = "", second = "", third = ""] = stops;
  const steps: [Step, string, string, string | null][] = [
    [{ type: "trip.completed" }, "trip_not_started", "planned", null],
    [{ type: "stop.loaded", stopId: first }, "applied", "planned", "pending"],
    [{ type: "stop.load_waived", stopId: first, reason: "other" }, "already_loaded", "planned", "pending"],
    [{ type: "stop.en_route", stopId: first }, "applied", "in_progress", "en_route"],
    [{ type: "trip.started" }, "already_started", "in_progress", null],
    [{ type: "stop.arrived", stopId: first }, "applied", "in_progress", "arrived"],
    [{ type: "stop.en_route", stopId: first }, "already_arrived", "in_progress", "arrived"],
    [{ ...delivered, stopId: first }, "applied", "in_progress", "delivered"],
    [{ type: "stop.failed", stopId: first, reason: "refused" }, "stop_closed", "in_progress", "delivered"],
    [{ ...delivered, stopId: second }, "applied", "in_progress", "delivered"],
    [{ type: "trip.completed" }, "applied", "completed", null],
    [{ ...delivered, stopId: third }, "trip_closed", "completed", "pending"],
  ];
  for (const [step, ...expected] of steps)
    expect([step.type, ...(await take(step))]).toEqual([step.type, ...expected]);
  expect((await load()).counts).toMatchObject({ stops: 4, delivered: 2, pending: 2, loaded: 1 });
});

test("a step sent twice is one deed, also after the trip went to another driver", async () => {
  const { api, event, stops, trip, platform } = await openDay();
  const delivery = event({ ...delivered, stopId: stops[0]! });
  await api.postEvent(delivery);
  platform.data.trips.find(({ id }) => id === trip.id)!.driver = null;
  const again = await api.postEvent(delivery);
  expect(again).toMatchObject({ applied: false, reason: "duplicate", stopStatus: "delivered" });
  expect(platform.data.applied(stops[0]!)).toEqual([delivery]);
  await expect(api.postEvent({ ...delivery, lat: 24, lng: 46 })).rejects.toMatchObject({
    code: "conflict",
  });
  await expect(api.postEvent(event({ type: "trip.started" }))).rejects.toMatchObject({ code: "not_found" });
});

test("a gated trip leaves only with all goods checked and the loading as it stands", async () => {
  const { take, load, clock, stops } = await openDay(salem);
  const depart = async () => take({ type: "trip.started", loadingCheck: (await load()).loadingCheck });
  const before = await load();
  expect(before.loadingGate).toBe("ready");
  expect(await depart()).toEqual(["load_check_required", "planned", null]);
  for (const stopId of stops) await take({ type: "stop.loaded", stopId });

  await take({ type: "trip.load_issue", kind: "missing", item: "2 bags of cement" });
  expect((await load()).loadingGate).toBe("discrepancy");
  expect(await depart()).toEqual(["load_check_required", "planned", null]);
  await clock.advance(120_000);
  expect(await take({ type: "trip.started", loadingCheck: before.loadingCheck })).toEqual([
    "load_check_required",
    "planned",
    null,
  ]);
  expect(await depart()).toEqual(["applied", "in_progress", null]);
});

test("a phone whose clock runs ahead is told so, and its time is not believed", async () => {
  const { api, event, load, clock } = await openDay();
  const ahead = {
    ...event({ type: "trip.started" }),
    occurredAt: new Date(clock.now() + 3_600_000).toISOString(),
  };
  expect(await api.postEvent(ahead)).toMatchObject({ applied: true, clockSkew: true });
  expect((await load()).startedAt).toBe(new Date(clock.now()).toISOString());
});
