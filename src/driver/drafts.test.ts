/*
 * Checks the drafts of half-filled closing forms against a real key-value table in a simulated
 * phone's database. The store tests write drafts of chosen ages, read or prune them with the time
 * passed in as a number, and then compare the keys that are left and the photos that were handed
 * over. Two of them wrap the database's `run` to slip a write in at the worst moment of a
 * deletion. The last group needs no store: it sends a form through the closing step's event and
 * back to a draft.
 */
import { TripEventSchema } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { createSimulatedPhone } from "../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "../services/sql/key-value";
import { type SyncOp } from "../services/sql/outbox";
import {
  deleteStopDrafts,
  draftFromHeld,
  draftKey,
  draftPhotoIds,
  draftScopeOf,
  draftTimes,
  parseDraft,
  pruneDrafts,
  readDraft,
  type StopDraft,
  writeDraft,
} from "./drafts";
import { type FailForm, failureBody } from "./failure";
import { deliveryBody, type DeliverForm, emptyDeliverForm } from "./handover";
import { type QueuedPhoto } from "./photos";
import { makeEvent } from "./steps";
import { tidyDrafts } from "./tidy-up";

const NOW = Date.parse("2026-03-01T08:00:00Z");
const ago = (ms: number) => new Date(NOW - ms).toISOString();
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/**
 * The age counts back from `NOW`, so a negative one dates the draft in the future. The photo's id
 * carries the stop's number, by which the tests tell whose photos were handed over. The cast is
 * needed because `changes` may replace one side of the union's kind and form.
 */
const draft = (stopNumber: number, age: number, changes: Partial<StopDraft> = {}) =>
  ({
    kind: "fail",
    tripId: id(900),
    stopId: id(stopNumber),
    updatedAt: ago(age),
    form: { reason: "", note: "" },
    shots: [{ clientId: `photo-${stopNumber}`, uri: "a.jpg", bytes: 9, capturedAt: null }],
    strokes: null,
    ...changes,
  }) as StopDraft;

async function createStore() {
  const db = await createSimulatedPhone().restart().openDatabase("drafts.db");
  await db.script(KV_TABLE_SQL);
  const kv = createSqliteKv(db);
  // Sorted by rowid, the keys come in the order in which they were first written, and the expected
  // lists rely on that.
  const keys = async () =>
    (await db.all<{ key: string }>("SELECT key FROM kv ORDER BY rowid")).map(({ key }) => key);
  return { db, kv, keys };
}

test("a draft is read for a day after its last change and goes with its stop", async () => {
  const { db, kv, keys } = await createStore();
  // Drafts live for 24 hours, so 23 falls inside the limit and 25 outside.
  await writeDraft(kv, "me", draft(1, 23 * HOUR));
  await writeDraft(kv, "me", draft(2, 25 * HOUR));
  expect(await readDraft(kv, "me", id(1), "fail", NOW)).toEqual(draft(1, 23 * HOUR));
  expect(await readDraft(kv, "me", id(2), "fail", NOW)).toBeNull();
  expect(await readDraft(kv, "other", id(1), "fail", NOW)).toBeNull();
  // Stands in the other kind's place without being a draft, since deletion goes by the two keys of
  // a stop and doesn't read what they hold.
  await kv.set(draftKey("me", id(1), "deliver"), "");
  await deleteStopDrafts(db, "me", id(1));
  // The expired draft of stop 2 is still stored: reading hides an old draft but doesn't delete it.
  expect(await keys()).toEqual([draftKey("me", id(2), "fail")]);
});

test.each([
  { name: "no reason of the list", changes: { form: { reason: "tired", note: "" } } },
  { name: "a broken photo", changes: { shots: [{ clientId: "a", uri: "a.jpg" }] } },
  { name: "a signature off the grid", changes: { strokes: [[[1, 2000]]] } },
  { name: "another kind of form", changes: { kind: "deliver" } },
])("a stored form with $name is no draft", ({ changes }) => {
  // The unchanged draft has to parse, or the null below could come from a field that the case
  // doesn't touch.
  expect(parseDraft(JSON.stringify(draft(1, 0)))).not.toBeNull();
  expect(parseDraft(JSON.stringify({ ...draft(1, 0), ...changes }))).toBeNull();
});

/** As apps in use have stored them: a field that is added later doesn't belong here. */
const STORED_FORMS = [
  `{"kind":"deliver","tripId":"a","stopId":"b","updatedAt":"2026-03-01T08:00:00.000Z","form":{"who":"other-person",
    "otherName":"Ali","otherRole":"guard","saveOther":true,"noPhoto":"","noSignature":"","partial":false,"notes":""},
    "shots":[{"clientId":"c","uri":"c.jpg","bytes":9,"capturedAt":null}],"strokes":null}`,
  `{"kind":"fail","tripId":"a","stopId":"b","updatedAt":"2026-03-01T08:00:00.000Z",
    "form":{"reason":"","note":"Wet"},"shots":[],"strokes":null}`,
];

test("forms that were half filled before an update are still there", () => {
  const stored = STORED_FORMS.map((text) => JSON.parse(text));
  // Extra fields in the parsed form are allowed, so the schema may add defaults. A field that it
  // drops or a form that it refuses fails the test.
  expect(STORED_FORMS.map(parseDraft)).toMatchObject(stored);
});

test("pruning keeps what a driver may open again and hands over the photos of the rest", async () => {
  const { db, kv, keys } = await createStore();
  const closed = { status: "delivered" } as const;
  // Only stop 1 of the first trip is open. Stop 7 counts as open although its trip is cancelled,
  // because the scope looks at the stops' own state and not at the trip's.
  const scope = draftScopeOf([
    trip({ stops: [stop(1), stop(2, closed), stop(3, closed)] }),
    trip({ id: id(902), status: "cancelled", stops: [stop(7)] }),
  ]);
  await writeDraft(kv, "me", draft(1, HOUR));
  // Stops 2 and 3 are both closed and differ by one millisecond: an age of 60,000 is no longer
  // below the fresh limit, so this draft goes, while 59,999 still is and stays.
  await writeDraft(kv, "me", draft(2, MINUTE));
  await writeDraft(kv, "me", draft(3, MINUTE - 1));
  // Trip 901 isn't in the scope, so nothing is known of its stop and age alone decides.
  await writeDraft(kv, "me", draft(4, HOUR, { tripId: id(901) }));
  await writeDraft(kv, "me", draft(7, HOUR, { tripId: id(902) }));
  // Stop 2 is closed in this driver's scope, but the scope isn't applied to another driver's
  // drafts. This one stays for its age of an hour, and the next goes at 25.
  await writeDraft(kv, "other", draft(2, HOUR));
  await writeDraft(kv, "other", draft(5, 25 * HOUR));
  // Too damaged for a draft, yet the first photo can be salvaged: its missing size becomes 0 and
  // its missing time null. The second has a number for an id and is left out, as is the null.
  const broken = { shots: [{ clientId: "saved", uri: "b.jpg" }, { clientId: 5 }, null] };
  await kv.set(draftKey("me", id(6), "fail"), JSON.stringify(broken));
  // Shares the driver's prefix but is no draft, so pruning must pass it by.
  await kv.set("driver:me:sync.lastSyncAt", "now");

  const shots = await pruneDrafts(db, "me", scope, draftTimes(NOW, NOW));
  expect(shots.map(({ clientId }) => clientId)).toEqual(["photo-2", "photo-5", "saved"]);
  expect(shots[2]).toEqual({ clientId: "saved", uri: "b.jpg", bytes: 0, capturedAt: null });
  expect(await keys()).toEqual([
    ...[1, 3, 4, 7].map((number) => draftKey("me", id(number), "fail")),
    draftKey("other", id(2), "fail"),
    "driver:me:sync.lastSyncAt",
  ]);
  // `photo-2` is here although pruning has just handed it over, since the other driver's draft
  // names the same id. A photo that was handed over may therefore still be in use.
  expect(await draftPhotoIds(db)).toEqual(new Set(["photo-1", "photo-3", "photo-4", "photo-7", "photo-2"]));
});

test("a draft dated by a clock that was ahead goes a day after the clock has been set right", async () => {
  const { db, kv, keys } = await createStore();
  await writeDraft(kv, "me", draft(1, -30 * 24 * HOUR));
  // With no trips in the scope, only the age can remove the draft.
  const pruneAt = (now: number) => pruneDrafts(db, "me", draftScopeOf([]), draftTimes(now, now));
  // The draft's date lies 30 days ahead, so this run keeps it and dates it `NOW`. From there it is
  // 23 hours old at the next run and 25 at the last. With its old date it would have stayed for 31
  // days.
  await pruneAt(NOW);
  await pruneAt(NOW + 23 * HOUR);
  expect(await keys()).toHaveLength(1);
  await pruneAt(NOW + 25 * HOUR);
  expect(await keys()).toEqual([]);
});

test("a draft of a driver who has signed out outlives a start with the clock days behind", async () => {
  const { db, kv, keys } = await createStore();
  await writeDraft(kv, "me", draft(1, HOUR));
  // The draft isn't the pruning subject's own, so its date is left alone even when it lies 71
  // hours ahead. Had the first run dated it anew, it would be 72 hours old in the second and be
  // deleted.
  for (const now of [NOW - 72 * HOUR, NOW]) await pruneDrafts(db, "", draftScopeOf([]), draftTimes(now, now));
  expect(await keys()).toHaveLength(1);
});

test("a draft that the driver goes on with while it is pruned keeps its photos", async () => {
  const { db, kv } = await createStore();
  await writeDraft(kv, "me", draft(1, 25 * HOUR));
  const slow = {
    ...db,
    // Writes the newer draft after pruning has read the old one and just before its DELETE runs.
    // The DELETE asks for the value as it was read, so it changes no row and no photos are handed
    // over.
    run: async (...statement: Parameters<typeof db.run>) => {
      await writeDraft(kv, "me", draft(1, 0));
      return db.run(...statement);
    },
  };
  expect(await pruneDrafts(slow, "me", draftScopeOf([]), draftTimes(NOW, NOW))).toEqual([]);
  expect(await readDraft(kv, "me", id(1), "fail", NOW)).not.toBeNull();
});

test("a closing taken back while drafts are tidied up keeps its photos", async () => {
  const { db, kv } = await createStore();
  await writeDraft(kv, "me", draft(1, 25 * HOUR));
  const queued = [{ kind: "driver.photo", payload: { photo: { clientId: "photo-1" } } } as SyncOp];
  const undoing = {
    ...db,
    // Lets the DELETE succeed first, so pruning does hand over `photo-1`. The draft is then
    // written again before the queue is emptied, so that from here on at least one of the two
    // names the photo.
    run: async (...statement: Parameters<typeof db.run>) => {
      const result = await db.run(...statement);
      await writeDraft(kv, "me", draft(1, 0));
      queued.length = 0;
      return result;
    },
  };
  const removed: string[] = [];
  const files = { remove: async (uri: string) => void removed.push(uri), sweepPhotoFiles: async () => 0 };
  // Gives out a copy, so emptying `queued` doesn't alter a list that was read earlier.
  const storage = { sql: undoing, store: { listKept: async () => [...queued] } };
  await tidyDrafts({ days: {}, pending: [] }, "me", { storage, files, phoneNow: NOW, serverNow: NOW });
  expect(removed).toEqual([]);
});

describe("undo brings back the form that the driver had filled in", () => {
  const contact = { id: id(40), name: "Saad", role: "guard", mobile: null, canSign: true } as const;
  const place = stop(1, { contacts: [contact], site: { id: id(50) } as never });
  const photo = (number: number): QueuedPhoto => ({
    clientId: id(number),
    tripId: id(900),
    stopId: id(1),
    stage: "delivery",
    uri: `${number}.jpg`,
    bytes: 9,
    capturedAt: ago(0),
    lat: null,
    lng: null,
    accuracyM: null,
  });
  const shot = (number: number) => ({
    clientId: id(number),
    uri: `${number}.jpg`,
    bytes: 9,
    capturedAt: ago(0),
  });
  // Takes the whole way of an undo: the closing becomes an event, passes the event schema, is
  // turned back into a form and is stored and read as JSON. Both photos are always offered, so the
  // result shows which ones the event claims.
  const reopen = (closing: Parameters<typeof makeEvent>[0] | null) => {
    const event = TripEventSchema.parse(makeEvent(closing!, null, NOW, () => id(1)));
    const held = draftFromHeld(event, [photo(70), photo(71)])!;
    const reopened: StopDraft = { ...held, tripId: id(900), stopId: id(1), updatedAt: ago(0) };
    return parseDraft(JSON.stringify(reopened));
  };

  const strokes = [[1, 2, 3].map((step): [number, number] => [step, step])];
  const typed = { who: "other-person", otherName: "Ali", otherRole: "other", saveOther: false } as const;
  // A delivery names its photos, so `photo(71)` must not come back in the first case, nor either
  // photo in the second. The role in the first case equals the contact's, because the reopened
  // form takes it from the event even when a contact was chosen.
  test.each<[string, Partial<DeliverForm>, Pick<StopDraft, "shots" | "strokes">]>([
    [
      "to a contact",
      { otherRole: "guard", partial: true, notes: "Gate 2", lateReason: "Rain" },
      { shots: [shot(70)], strokes },
    ],
    [
      "to a typed person, without evidence",
      { ...typed, noPhoto: "photo_not_allowed", noSignature: "other" },
      { shots: [], strokes: null },
    ],
  ])("of a delivery %s", (_name, changes, evidence) => {
    const form = { ...emptyDeliverForm(place), ...changes };
    const photoClientIds = evidence.shots.map(({ clientId }) => clientId);
    const { strokes: signed } = evidence;
    const closing = deliveryBody({ trip: trip(), stop: place, form, photoClientIds, strokes: signed });
    expect(reopen(closing)).toMatchObject({ kind: "deliver", form, ...evidence });
  });

  test("of a failure", () => {
    const form: FailForm = { reason: "damaged", note: "Wet", lateReason: "Rain" };
    const reopened = reopen(failureBody({ trip: trip(), stop: place, form }));
    // A failure's body names no photos, so all that are queued for the stop return.
    expect(reopened).toMatchObject({ kind: "fail", form, shots: [shot(70), shot(71)] });
  });
});
