/*
 * Plays through the ways a save can go: asked for twice, left early, left late, or failed.
 * `handover` supplies guards that share one set of saves in flight, and steps that note their name
 * and then hang until the test finishes or fails them. The list `seen` therefore shows how far a
 * save has come, and each test settles the steps in the order locate, enqueue, clearDraft.
 */
import { createSavesInFlight } from "../../../driver/saves-in-flight";
import { createSaveGuard, type SaveSteps } from "./save-guard";

/**
 * Promise callbacks that are due run before `setImmediate` fires, so after one turn the guard has
 * reached its next step.
 */
const turn = () => new Promise((resolve) => setImmediate(resolve));

/** A screen for a stop, and a save whose steps end when the test says so. */
function handover() {
  const inFlight = createSavesInFlight();
  let focused = true;
  const screen = () => createSaveGuard("stop", inFlight, () => focused);
  const seen: string[] = [];
  // Filled when a step begins, so a step can't be settled before the guard calls it. A second run
  // of the same step replaces the first.
  const waiting: Record<string, { resolve: () => void; reject: (error: Error) => void }> = {};
  const step = (name: string) => () => {
    seen.push(name);
    return new Promise<void>((resolve, reject) => (waiting[name] = { resolve, reject }));
  };
  const steps: SaveSteps<string> = {
    locate: () => step("locate")().then(() => "here"),
    enqueue: step("enqueue"),
    clearDraft: step("clearDraft"),
    home: () => void seen.push("home"),
    onError: () => void seen.push("error"),
  };
  const finish = async (name: string) => {
    waiting[name]!.resolve();
    await turn();
  };
  const fail = async (name: string) => {
    waiting[name]!.reject(new Error("full"));
    await turn();
  };
  return { screen, seen, steps, finish, fail, setFocused: (value: boolean) => void (focused = value) };
}

test("a stop is saved once, on whatever screen, and the driver goes home", async () => {
  const { screen, seen, steps, finish, fail } = handover();
  const [form, other] = [screen(), screen()];
  void form.submit(steps);
  void form.submit(steps);
  void other.submit(steps);
  // The other screen's own phase is still idle; it is held back only by the key that both share.
  expect([other.isBusy(), other.phase()]).toEqual([true, "idle"]);
  await finish("locate");
  await finish("enqueue");
  await fail("clearDraft");
  expect(seen).toEqual(["locate", "enqueue", "clearDraft", "home"]);
  expect([form.phase(), other.isBusy()]).toEqual(["saved", false]);
  // The key is free again by now, so it is the phase "saved" that turns this call away.
  await form.submit(steps);
  expect(seen).toHaveLength(4);
});

test("whoever leaves while the position is read has stored nothing, and may start again", async () => {
  const { screen, seen, steps, finish } = handover();
  const form = screen();
  void form.submit(steps);
  form.leave();
  await finish("locate");
  expect(seen).toEqual(["locate"]);
  expect([form.phase(), form.isBusy()]).toEqual(["idle", false]);
  // A new save counts departures from its own start, so the earlier one no longer matters.
  void form.submit(steps);
  expect(seen).toEqual(["locate", "locate"]);
});

test("whoever leaves later finds the stop closed and is not sent home", async () => {
  const { screen, seen, steps, finish } = handover();
  const form = screen();
  void form.submit(steps);
  await finish("locate");
  form.leave();
  await finish("enqueue");
  await finish("clearDraft");
  expect(seen).toEqual(["locate", "enqueue", "clearDraft"]);
  expect(form.phase()).toBe("saved");
});

test("a failure is told only to a driver who is still there", async () => {
  const { screen, seen, steps, finish, fail, setFocused } = handover();
  const form = screen();
  void form.submit(steps);
  await finish("locate");
  await fail("enqueue");
  expect(seen.at(-1)).toBe("error");
  expect(form.phase()).toBe("idle");

  void form.submit(steps);
  await finish("locate");
  // Losing focus is enough to count as gone, even without `leave`, so no "error" follows.
  setFocused(false);
  await fail("enqueue");
  expect(seen.slice(-2)).toEqual(["locate", "enqueue"]);
});
