import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { closingRequest, isLate } from "./closing";
import { type ClosingBody } from "./steps";

const ids = { tripId: id(900), stopId: id(1) };
test.each<[string, ClosingBody]>([
  ["failure", { type: "stop.failed", ...ids, reason: "site_closed" }],
  ["delivery", { type: "stop.delivered", ...ids, receiverName: "Saad", noSignatureReason: "other" }],
])("everything that closes a stop has one time, one place and one hold: a %s", (stage, body) => {
  let made = 70;
  const request = closingRequest(
    {
      trip: trip(),
      stop: stop(1, { status: "en_route" }),
      body,
      shots: [{ clientId: id(60), uri: "file:///photo.jpg", bytes: 900, capturedAt: null }],
    },
    {
      fix: { lat: 24.7, lng: 46.7, accuracyM: 8 },
      now: Date.UTC(2026, 2, 1, 8),
      holdMs: 20_000,
      newId: () => id((made += 1)),
    },
  );
  const place = { lat: 24.7, lng: 46.7, accuracyM: 8 };
  const holdUntil = Date.UTC(2026, 2, 1, 8, 0, 20);
  const occurredAt = "2026-03-01T08:00:00.000Z";
  expect(request).toMatchObject({
    photos: [{ photo: { clientId: id(60), tripId: id(900), stage, ...place }, holdUntil }],
    events: [
      { body: { type: "stop.arrived", clientId: id(71), occurredAt, ...place }, holdUntil },
      { body: { type: body.type, clientId: id(72), occurredAt, ...place }, holdUntil },
    ],
  });
});

test.each([
  ["2026-03-01", true],
  ["2026-03-02", false],
  [null, false],
])("goods promised for %s are late on 2 March in Riyadh: %s", (promisedDate, late) => {
  expect(isLate({ promisedDate }, Date.UTC(2026, 2, 1, 21))).toBe(late);
});
