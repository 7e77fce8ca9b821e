import { TripEventSchema } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type StopContact, type TripStop } from "@tarvo/domain/delivery/trips";
import { STOP_FAILURE_REASONS } from "@tarvo/domain/delivery/vocabulary";
import { APP_LOCALES } from "../i18n/locales";
import { translate } from "../i18n/translate";
import { failEvidence, type FailForm, failMissing, failureBody } from "./failure";
import { callList, deliveryBody, type DeliverForm, emptyDeliverForm, OTHER_RECEIVER } from "./handover";
import { closeStopEvents, departEvents, finishEvents, makeEvent } from "./steps";
import { UNDO_MS } from "./undo";

const contact = (number: number, changes: Partial<StopContact> = {}): StopContact => ({
  id: id(number),
  name: `Contact ${number}`,
  role: "guard",
  mobile: null,
  canSign: false,
  ...changes,
});
const site = { id: id(50), lat: 24.7, lng: 46.7 } as TripStop["site"];
const strokes: [number, number][][] = [
  [
    [1, 1],
    [2, 2],
    [3, 3],
  ],
];
const now = Date.parse("2026-03-01T08:00:00Z");
const fix = { lat: 24.7, lng: 46.7 };
let made = 0;
const newId = () => id((made += 1));

test("the likely receiver is chosen at first: the named one, else who can sign, else somebody else", () => {
  const contacts = [contact(1), contact(2, { canSign: true })];
  const receiver = contact(1);
  expect(callList(stop(1, { receiver, contacts })).map((one) => one.id)).toEqual([id(1), id(2)]);
  expect(emptyDeliverForm(stop(1, { receiver, contacts })).who).toBe(id(1));
  expect(emptyDeliverForm(stop(1, { contacts })).who).toBe(id(2));
  expect(emptyDeliverForm(stop(1, { contacts: [contact(1)] })).who).toBe(OTHER_RECEIVER);

  const named = stop(1, { receiver: contact(3), contacts });
  const form = emptyDeliverForm(named);
  const delivery = deliveryBody({ trip: trip(), stop: named, form, photoClientIds: [id(70)], strokes });
  expect(delivery).toMatchObject({ receiverContactId: id(3), receiverName: "Contact 3" });
});

describe("a delivery", () => {
  const contacts = [contact(1), contact(2, { name: " ", nameEn: "Ravi" }), contact(3, { name: "" })];
  const place = stop(1, { site, contacts });
  const body = (form: Partial<DeliverForm>, evidence = { photoClientIds: [id(70)], strokes }) => {
    const filled = { ...emptyDeliverForm(place), ...form };
    return deliveryBody({ trip: trip(), stop: place, form: filled, ...evidence });
  };
  const none = { photoClientIds: [], strokes: [] };

  test.each<{ name: string; form: Partial<DeliverForm>; evidence?: typeof none; event: object | null }>([
    {
      name: "names the chosen contact, and evidence overrules reasons left in the form",
      form: { who: id(1), noPhoto: "other", noSignature: "other", notes: " ", lateReason: " Rain " },
      event: {
        receiverName: "Contact 1",
        receiverRole: "guard",
        receiverContactId: id(1),
        signature: strokes,
        noSignatureReason: null,
        photoClientIds: [id(70)],
        noPhotoReason: null,
        notes: null,
        lateReason: "Rain",
        saveReceiver: false,
      },
    },
    {
      name: "names a contact who has an English name only",
      form: { who: id(2) },
      event: { receiverName: "Ravi" },
    },
    {
      name: "can be saved for a contact whose name nobody knows",
      form: { who: id(3) },
      event: { receiverName: "guard", receiverContactId: id(3) },
    },
    {
      name: "cuts a typed name, and reasons stand in for evidence",
      form: { otherName: ` ${"x".repeat(100)}`, noPhoto: "photo_not_allowed", noSignature: "other" },
      evidence: none,
      event: {
        receiverName: "x".repeat(80),
        receiverRole: "receiver",
        receiverContactId: null,
        signature: null,
        noSignatureReason: "other",
        noPhotoReason: "photo_not_allowed",
        saveReceiver: true,
      },
    },
    { name: "waits for a contact who left the list", form: { who: id(9) }, event: null },
    { name: "waits for a name", form: { otherName: " " }, event: null },
    {
      name: "waits for evidence",
      form: { otherName: "Saad", noPhoto: "other" },
      evidence: none,
      event: null,
    },
  ])("$name", ({ form, evidence, event }) => {
    const closing = body(form, evidence);
    if (!event) return expect(closing).toBeNull();
    expect(TripEventSchema.parse(makeEvent(closing!, fix, now, newId))).toMatchObject(event);
  });
});

test.each<[FailForm["reason"], string, number, ReturnType<typeof failMissing>]>([
  ["", "", 0, "reason"],
  ["damaged", "", 0, "photo"],
  ["damaged", "", 1, null],
  ["other", " ", 0, "note"],
  ["other", "Road closed", 0, null],
  ["customer_absent", "", 0, null],
])("a failure with reason '%s', note '%s' and %i photos lacks %s", (reason, note, photos, missing) => {
  expect(failMissing({ reason, note }, photos)).toBe(missing);
});

test.each(APP_LOCALES)("the help names the reasons that need a photo or a note, in %s", (locale) => {
  const help = translate(locale, "driver.sheet.photoRules.body").split("\n");
  const named = help.map((line) =>
    STOP_FAILURE_REASONS.filter((reason) => line.includes(translate(locale, `driver.failure.${reason}`))),
  );
  const needing = (what: "photo" | "note") =>
    STOP_FAILURE_REASONS.filter((reason) => failEvidence(reason)[what] === "required");
  expect(named).toEqual([needing("photo"), needing("note")]);
});

test("closing a stop records the arrival that was never marked, at the same time and place", () => {
  const form = { reason: "refused", note: " Not ordered ", lateReason: " " } as const;
  const close = (place: TripStop, holdMs: number) => {
    const closing = failureBody({ trip: trip(), stop: place, form })!;
    return closeStopEvents({ trip: trip(), stop: place, closing, fix, now, holdMs, newId });
  };
  const steps = close(stop(1, { status: "en_route" }), UNDO_MS);
  const shared = { occurredAt: "2026-03-01T08:00:00.000Z", lat: 24.7, lng: 46.7, accuracyM: null };
  expect(steps).toMatchObject([
    { holdUntil: now + UNDO_MS, body: { type: "stop.arrived", ...shared } },
    { holdUntil: now + UNDO_MS, body: { type: "stop.failed", note: "Not ordered", ...shared } },
  ]);
  expect(steps[0]?.body.clientId).not.toBe(steps[1]?.body.clientId);
  expect(steps[1]?.body).toMatchObject({ lateReason: undefined });
  const arrived = close(stop(1, { status: "en_route", arrivedAt: "2026-03-01T07:00Z" }), 0);
  expect(arrived.map(({ body, holdUntil }) => [body.type, holdUntil])).toEqual([["stop.failed", null]]);
});

test("the first departure starts the trip", () => {
  const leave = (status: "planned" | "in_progress", place: TripStop) =>
    departEvents({ trip: trip({ status }), stop: place, fix: null, now, newId }).map(({ type }) => type);
  expect(leave("planned", stop(1))).toEqual(["trip.started", "stop.en_route"]);
  expect(leave("in_progress", stop(1))).toEqual(["stop.en_route"]);
  expect(leave("planned", stop(1, { status: "arrived" }))).toEqual([]);
});

test("the end of a trip that never left starts it first, or the server would not end it", () => {
  const finish = (status: "planned" | "in_progress") =>
    finishEvents({ trip: trip({ status }), odometer: 4, fix: null, now, newId });
  const end = { type: "trip.completed", odometer: 4 };
  expect(finish("planned")).toMatchObject([{ type: "trip.started", odometer: null }, end]);
  expect(finish("in_progress")).toMatchObject([end]);
});
