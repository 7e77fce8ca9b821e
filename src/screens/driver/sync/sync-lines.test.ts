import { createSnapshotStore } from "../../../driver/snapshot";
import { type DriverOp, type DriverSnapshot } from "../../../driver/types";
import { translate, type Translate } from "../../../i18n/translate";
import { canReportSent, nothingWaitingText } from "./queue-text";
import { syncLines } from "./sync-lines";

const t: Translate = (key, params) => translate("en", key, params);
const step = { kind: "event" } as DriverOp;
const photo = { kind: "photo" } as DriverOp;
const calm = createSnapshotStore(0).get();
const AT = Date.UTC(2026, 2, 2, 6, 5);

const page = { signInEnded: false, savedAt: null, showWaiting: true, canOpen: true };

const lines = (changes: Partial<DriverSnapshot>, shown: Partial<Parameters<typeof syncLines>[1]> = {}) =>
  syncLines({ ...calm, ...changes }, { ...page, ...shown }, t).map(({ key, label, title, action }) => [
    key,
    label,
    title !== undefined,
    action,
  ]);

test("nothing is said while all is well", () => {
  expect(lines({})).toEqual([]);
});

test("without storage nothing can be promised about the work done offline", () => {
  expect(lines({ storageOk: false, online: false }, { savedAt: AT })).toEqual([
    ["storage", t("driver.storageError"), true, undefined],
    ["offline", t("driver.offline.short"), false, undefined],
  ]);
});

test("a phone with signal can try again, one without can't even sign in", () => {
  const [saved] = lines({ loadError: "offline" }, { savedAt: AT });
  expect(saved).toEqual(["offline", expect.stringContaining("09:05"), true, "retry"]);
  expect(lines({ online: false }, { signInEnded: true })).toEqual([
    ["auth", t("driver.signedOut"), true, undefined],
    ["offline", t("driver.offline"), true, undefined],
  ]);
});

test("in an ended session the sign-in is offered, and no other try", () => {
  const failed = { pending: [step], loadError: "error", syncFailed: true } as const;
  expect(lines(failed, { signInEnded: true })).toEqual([
    ["auth", t("driver.signedOut"), true, "signIn"],
    ["waiting", t("driver.sync.waiting", { steps: 1, photos: 0 }), false, "open"],
  ]);
});

test("what waits and what was refused leads to the list, which doesn't lead to itself", () => {
  const queued = { pending: [step, step, photo], rejected: [step], syncFailed: true } as const;
  expect(lines({ ...queued, loadError: "error" })).toEqual([
    ["rejected", t("driver.sync.rejectedCount", { count: 1 }), false, "open"],
    ["error", t("driver.noCache.title"), false, "retry"],
    ["waiting", t("driver.sync.waiting", { steps: 2, photos: 1 }), false, "open"],
    ["retrying", t("driver.sync.retrying"), true, undefined],
  ]);
  const onList = lines(queued, { canOpen: false, showWaiting: false });
  expect(onList.map(([key]) => key)).toEqual(["retrying"]);
});

test("all is called sent only when everything is known to be", () => {
  const sent = (changes: Partial<DriverSnapshot>, safety: number | null | "hidden") =>
    nothingWaitingText(t, canReportSent({ ...calm, ...changes }), safety) !== t("driver.sync.noneWaiting");
  expect(sent({}, 0)).toBe(true);
  expect([sent({}, 2), sent({}, null), sent({}, "hidden")]).toEqual([false, false, false]);
  expect([sent({ storageOk: false }, 0), sent({ rejected: [step] }, 0), sent({ unreadable: 1 }, 0)]).toEqual([
    false,
    false,
    false,
  ]);
});
