import { complaints } from "../testing/complaints.ts";
import { TripEventSchema } from "./events.ts";
import { id } from "./testing/trip.ts";
import { TRIP_EVENT_TYPES } from "./vocabulary.ts";

const step = { clientId: id(1), tripId: id(2), occurredAt: "2026-03-01T09:30:05+03:00" };
const here = { lat: 24.7, lng: 46.7, accuracyM: 12 };
const ofStop = { ...step, stopId: id(3) };
const arrived = { ...ofStop, type: "stop.arrived" };
const delivered = {
  ...ofStop,
  type: "stop.delivered",
  receiverName: "  سالم ",
  noSignatureReason: "other",
  noPhotoReason: "other",
};

const samples: Record<(typeof TRIP_EVENT_TYPES)[number], object> = {
  "trip.load_issue": { ...step, kind: "missing", item: "Cement, 3 bags" },
  "stop.loaded": ofStop,
  "stop.load_waived": { ...ofStop, reason: "loaded_by_others" },
  "trip.started": step,
  "stop.en_route": ofStop,
  "stop.arrived": arrived,
  "stop.delivered": delivered,
  "stop.failed": { ...ofStop, reason: "no_access" },
  "trip.completed": step,
};

test.each(TRIP_EVENT_TYPES)("%s is a step, and needs its trip", (type) => {
  const event = { ...samples[type], type };
  expect(complaints(TripEventSchema, event)).toEqual([]);
  expect(complaints(TripEventSchema, { ...event, tripId: undefined })).toHaveLength(1);
  expect(complaints(TripEventSchema, { ...event, type: "stop.not_loaded" })).toHaveLength(1);
});

test("a queued delivery carries every default and trimmed texts", () => {
  expect(TripEventSchema.parse({ ...delivered, notes: "   " })).toEqual({
    ...delivered,
    lat: null,
    lng: null,
    accuracyM: null,
    receiverName: "سالم",
    receiverRole: null,
    receiverContactId: null,
    signature: null,
    photoClientIds: [],
    partial: false,
    notes: "",
    saveReceiver: false,
  });
});

const signature = [[[0, 0]]];
const noSignature = "noSignatureReason: Provide a signature or a reason for none";
const noPhoto = "noPhotoReason: Provide at least one photo or a reason for none";
const correction = "accuracyM: A correction requires a device reading accurate to 30 metres";
const pin = { siteId: id(4), savedLat: 24.7, savedLng: 46.7 };
const correct = { ...arrived, siteCheck: { ...pin, action: "correct" } };
const confirm = { ...arrived, siteCheck: { ...pin, action: "confirm" } };

test.each([
  ["a latitude alone", { ...arrived, lat: 24.7 }, ["lng: Give both coordinates or neither"]],
  ["neither signature nor reason", { ...delivered, noSignatureReason: null }, [noSignature]],
  ["a signature and a reason for none", { ...delivered, signature }, [noSignature]],
  ["neither photo nor reason", { ...delivered, noPhotoReason: null }, [noPhoto]],
  ["photos and a reason for none", { ...delivered, photoClientIds: [id(5), id(6)] }, [noPhoto]],
  [
    "both proofs missing",
    { ...delivered, noSignatureReason: null, noPhotoReason: null },
    [noSignature, noPhoto],
  ],
  ["a correction from 30 m", { ...correct, ...here, accuracyM: 30 }, []],
  ["a correction from 30.5 m", { ...correct, ...here, accuracyM: 30.5 }, [correction]],
  ["a correction without a position", { ...correct, accuracyM: 5 }, [correction]],
  [
    "a first pin",
    { ...correct, ...here, siteCheck: { ...correct.siteCheck, savedLat: null, savedLng: null } },
    [],
  ],
  ["a confirmed pin", confirm, []],
  [
    "a confirmed pin that was never saved",
    { ...confirm, siteCheck: { ...confirm.siteCheck, savedLat: null } },
    ["siteCheck: A saved pin is required for confirmation"],
  ],
])("%s", (_what, event, expected) => {
  expect(complaints(TripEventSchema, event)).toEqual(expected);
});

test.each([
  [{ receiverName: "  " }, "receiverName"],
  [{ lateReason: " " }, "lateReason"],
  [{ lateReason: null }, "lateReason"],
  [{ occurredAt: "2026-03-01T09:30:05" }, "occurredAt"],
  [{ accuracyM: 100_001 }, "accuracyM"],
  [{ photoClientIds: [1, 2, 3, 4, 5, 6, 7].map(id) }, "photoClientIds"],
])("a delivery with %j is refused for that field alone", (change, field) => {
  const found = complaints(TripEventSchema, { ...delivered, noSignatureReason: null, ...change });
  expect(found).toEqual([expect.stringMatching(new RegExp(`^${field}: `))]);
});
