import { type TripEvent, TripEventSchema } from "@tarvo/domain/delivery/events";
import { viewTrips, pendingEvents } from "../src/driver/days";
import { makeEvent } from "../src/driver/steps";
import { createField, imran } from "../src/driver/testing/field";
import { type DriverSnapshot } from "../src/driver/types";
import { config } from "../standin/testing/connected-phone";
import { type Measure } from "./measure";

const QUEUED = 1000;
/** Beside the request and the deleted row, a step checks the sign-in and caches the settled day. */
const MOST_MS_MORE_A_STEP = 1;
const STOPS = 60;
const HELD = 200;
const HOLD_MS = 100_000;

/** Imran at work, with a trip of so many stops. */
async function openDay(stops: number) {
  const field = createField();
  const { clock, platform } = field;
  const [trip] = platform.data.tripsOn(imran.employeeCode!, "2026-03-02");
  const [first] = trip!.stops;
  const more = Array.from({ length: stops - trip!.stops.length }, (_, index) => ({
    ...structuredClone(first!),
    id: crypto.randomUUID(),
    sequence: trip!.stops.length + index + 1,
  }));
  trip!.stops.push(...more);
  const app = field.startApp();
  await app.signIn(imran);
  const runtime = app.driverRuntime(imran.sub);
  app.retainDriverRuntime();
  await clock.advance(100);
  const arriveAt = (index: number): TripEvent => {
    const stopId = trip!.stops[index % trip!.stops.length]!.id;
    const body = { type: "stop.arrived" as const, tripId: trip!.id, stopId };
    return TripEventSchema.parse(makeEvent(body, null, clock.now(), () => crypto.randomUUID()));
  };
  return { ...field, app, runtime, arriveAt };
}

/** A whole send pass, against a bare loop of the same requests and row updates. */
async function sendPass(): Promise<Measure> {
  const { app, phone, runtime, arriveAt, platform } = await openDay(4);
  const events = Array.from({ length: 2 * QUEUED }, (_, index) => arriveAt(index));
  const db = await app.getDb();
  const token = (await app.secure.readTokens())!.accessToken;

  phone.setOnline(false);
  await runtime.enqueue({ events: events.slice(0, QUEUED).map((body) => ({ body, holdUntil: null })) });
  await runtime.sync();
  await db.run("CREATE TABLE bare AS SELECT * FROM driver_outbox");
  await db.run("CREATE UNIQUE INDEX bare_id ON bare (id)");
  const rows = await db.all<{ id: string }>("SELECT id FROM bare");

  // The runtime starts by itself once there is a network, and loads the days afterwards.
  const start = performance.now();
  phone.setOnline(true);
  await runtime.sync();
  const ms = performance.now() - start;

  const bareStart = performance.now();
  for (const [index, { id }] of rows.entries()) {
    const answer = await app.device.fetch(`${config.apiBaseUrl}/v1/me/trip-events`, {
      method: "POST",
      headers: { Authorization: `Bearer ${token}`, "Content-Type": "application/json" },
      body: JSON.stringify(events[QUEUED + index]),
    });
    await answer.json();
    await db.run("DELETE FROM bare WHERE id = ?", [id]);
  }
  const baselineMs = performance.now() - bareStart;
  const isSent = runtime.getSnapshot().pending.length === 0 && platform.data.events.size === 2 * QUEUED;
  return {
    name: `send pass of ${QUEUED} steps`,
    ms,
    baseline: "bare requests and deletes",
    baselineMs,
    limitMs: baselineMs + MOST_MS_MORE_A_STEP * QUEUED,
    holds: isSent,
  };
}

/** The countdown of held steps on a full day, against laying the steps over the trips each time. */
async function countdown(): Promise<Measure> {
  const { clock, runtime, arriveAt } = await openDay(STOPS);
  const holdUntil = clock.now() + HOLD_MS;
  await runtime.enqueue({
    events: Array.from({ length: HELD }, (_, index) => ({ body: arriveAt(index), holdUntil })),
  });
  await clock.advance(1000);

  const layOut = ({ days, pending }: DriverSnapshot) =>
    Object.values(days).map((day) => viewTrips(day, pendingEvents(pending)));
  let ms = 0;
  let baselineMs = 0;
  let published = 0;
  let laidOut = 0;
  let last = runtime.getSnapshot();
  runtime.subscribe(() => {
    const start = performance.now();
    const next = runtime.getSnapshot();
    if (next.days !== last.days || next.pending !== last.pending) {
      layOut(next);
      laidOut += 1;
    }
    last = next;
    published += 1;
    const middle = performance.now();
    layOut(next);
    ms += middle - start;
    baselineMs += performance.now() - middle;
  });
  await clock.advance(HOLD_MS / 2);
  return {
    name: `${published} snapshots of a countdown, ${STOPS} stops, ${HELD} queued steps`,
    ms,
    baseline: "laying the steps out each time",
    baselineMs,
    limitMs: baselineMs,
    holds: published >= 90 && laidOut === 0,
  };
}

export const benchOutbox = async (): Promise<Measure[]> => [await sendPass(), await countdown()];
