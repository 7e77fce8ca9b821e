/*
 * Drives a fail-form draft through restoring, typing, clearing and photo removal, on a virtual
 * clock and against an in-memory phone. `openForm` opens the draft at once, so the search for an
 * earlier draft is already under way when a test makes its first change. Reading is asynchronous,
 * so a test has to let the clock settle before it looks at restored state. What the screen shows,
 * what the phone stores and how many writes were tried are checked separately.
 */
import { createVirtualClock } from "../../../device/simulated/virtual-clock";
import { type StopDraft } from "../../../driver/drafts";
import { createStopDraft } from "./stop-draft";

const shot = { clientId: "photo", uri: "photo.jpg", bytes: 1, capturedAt: null };

/** The fail form of a stop, over a phone that keeps drafts in memory. */
function openForm(stored: StopDraft | null = null) {
  const clock = createVirtualClock();
  const phone = { stored, writes: 0, full: false, removed: [] as string[] };
  const draft = createStopDraft({
    tripId: "trip",
    stopId: "stop",
    kind: "fail",
    emptyForm: { reason: "", note: "" },
    clock,
    removePhoto: async (uri) => void phone.removed.push(uri),
    drafts: {
      read: async () => phone.stored,
      write: async (next) => {
        // Counted before the failure, so a refused write counts too and leaves the earlier draft
        // stored.
        phone.writes += 1;
        if (phone.full) throw new Error("No space left on device");
        phone.stored = next;
      },
      clear: async () => void (phone.stored = null),
    },
  });
  return { clock, phone, draft, close: draft.open() };
}

const earlier: StopDraft = {
  kind: "fail",
  tripId: "trip",
  stopId: "stop",
  updatedAt: "2026-03-02T04:00:00.000Z",
  form: { reason: "site_closed", note: "gate" },
  shots: [shot],
  strokes: null,
};

test("an earlier draft comes back, also under the fingers of a driver who has begun to type", async () => {
  const { clock, draft } = openForm(earlier);
  await clock.settle();
  expect(draft.getState()).toMatchObject({ form: earlier.form, shots: [shot], restored: true, ready: true });

  const quick = openForm(earlier);
  quick.draft.setForm({ note: "new gate" }, true);
  await quick.clock.settle();
  // The write waits for the restore, which lays the typed note over the stored form; written
  // sooner, it would have replaced "site_closed" with the empty reason.
  const both = { form: { reason: "site_closed", note: "new gate" }, shots: [shot] };
  expect(quick.draft.getState()).toMatchObject({ ...both, restored: true, ready: true });
  expect(quick.phone.stored).toMatchObject(both);
});

test("typing is written after a pause, a choice at once, and neither loses the other", async () => {
  const { clock, phone, draft } = openForm();
  for (const note of ["g", "ga", "gat", "gate"]) {
    draft.setForm({ note });
    await clock.advance(100);
  }
  // Each key restarts the delay: the last one came at 300 ms, and the clock stands at 400.
  expect(phone.writes).toBe(0);
  await clock.advance(300);
  expect(phone.writes).toBe(1);
  draft.setForm({ note: "gates" });
  // Cancels the timer of "gates" but writes the whole form, so one write carries both fields.
  draft.setForm({ reason: "other" }, true);
  await clock.advance(1000);
  expect(phone.writes).toBe(2);
  expect(phone.stored).toMatchObject({ form: { reason: "other", note: "gates" } });
});

test("text that waits is written when the form goes, and never once the stop is closed", async () => {
  const { clock, phone, draft, close } = openForm();
  draft.setForm({ note: "gate" });
  close();
  await clock.settle();
  expect(phone.stored).toMatchObject({ form: { note: "gate" } });

  draft.setForm({ note: "gates" });
  await draft.clear();
  draft.flush();
  void draft.addShot(shot);
  expect([phone.stored, phone.writes]).toEqual([null, 1]);
});

test("a photo's file goes only when no stored draft names it any more", async () => {
  const { clock, phone, draft } = openForm(earlier);
  await clock.settle();
  phone.full = true;
  await draft.removeShot("photo");
  expect(phone.removed).toEqual([]);
  expect(draft.getState()).toMatchObject({ shots: [], storageOk: false });
  void draft.addShot(shot);
  // The one write is the refused attempt of `removeShot`.
  expect(phone.writes).toBe(1);

  const healthy = openForm(earlier);
  await healthy.clock.settle();
  await healthy.draft.removeShot("photo");
  expect(healthy.phone.removed).toEqual(["photo.jpg"]);
});
