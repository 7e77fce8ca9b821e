import { createWorkDay, MINUTE, trial, type WorkApp } from "../../../tracking/testing/work-day";
import { createCrashPrompt, currentCrash } from "./crash-prompt";

const SECOND = 1000;

/** A driver on a watched trip who can have a crash at any time. */
async function startTrip() {
  const day = createWorkDay(trial);
  const { clock, phone, subject, until } = day;

  const openPrompt = ({ services, tracking }: WorkApp) => {
    const prompt = createCrashPrompt({ ...services.phone, subject, tracking });
    prompt.start();
    return { ...prompt, crash: () => currentCrash(prompt.getState()) };
  };
  const crash = async () => {
    const { lat, lng } = phone.truck.state();
    phone.truck.drive([{ to: { lat: lat + 0.1, lng }, kmh: 60, accelerationMps2: 2, accuracyM: 5 }]);
    await clock.advance(15 * SECOND);
    phone.crash();
    await clock.advance(2 * SECOND);
  };

  const app = await day.openApp();
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  day.depart();
  await app.loadTrips();
  return { ...day, app, openPrompt, crash };
}

test("the question stays until it is answered or its time is up, and a new crash brings it back", async () => {
  const { app, clock, openPrompt, crash } = await startTrip();
  const prompt = openPrompt(app);
  await clock.settle();
  expect(prompt.crash()).toBeNull();

  await crash();
  const first = prompt.crash();
  expect(first).toMatchObject({ answer: null });
  prompt.close();
  expect(prompt.getState().closedId).toBeNull();

  await clock.advance(35 * SECOND);
  expect(prompt.crash()).toMatchObject({ id: first?.id, answer: "no_answer", pending: 0 });
  prompt.close();
  expect(prompt.getState().closedId).toBe(first?.id);

  await clock.advance(2 * MINUTE);
  await crash();
  expect(prompt.getState().closedId).toBeNull();
  expect(prompt.crash()).toMatchObject({ answer: null });
  expect(prompt.crash()?.id).not.toBe(first?.id);
});

test("an answer counts at once, can be changed, and is followed until it has arrived", async () => {
  const { app, clock, phone, openPrompt, crash, until } = await startTrip();
  const prompt = openPrompt(app);
  await crash();
  phone.setOnline(false);
  await until(prompt.respond("ok"));
  expect(prompt.crash()).toMatchObject({ latest: "ok", pending: 1 });
  await until(prompt.respond("help"));
  expect(prompt.crash()).toMatchObject({ latest: "help", pending: 1 });
  phone.setOnline(true);
  await clock.advance(5 * MINUTE);
  expect(prompt.crash()).toMatchObject({ latest: "help", pending: 0 });
});

test("a call for help leaves at once, also when the phone is put away with the press", async () => {
  const { app, clock, phone, platform, openPrompt, crash } = await startTrip();
  const prompt = openPrompt(app);
  await crash();
  const { id } = prompt.crash()!;
  void prompt.respond("help");
  phone.setActive(false);
  await clock.advance(SECOND);
  expect(platform.data.crashes.get(id)?.answer).toBe("help");
});

test.each([
  ["that all is well and has arrived", "ok", true, true],
  ["that all is well and still waits", "ok", false, false],
  ["a call for help", "help", true, false],
] as const)(
  "at the next start the question is closed after an answer: %s",
  async (_case, answer, online, closed) => {
    const { app, clock, phone, openApp, openPrompt, crash, until } = await startTrip();
    const prompt = openPrompt(app);
    await crash();
    phone.setOnline(online);
    await until(prompt.respond(answer));
    await clock.advance(MINUTE);
    expect(prompt.getState().closedId).toBeNull();
    phone.kill();
    const next = openPrompt(await openApp());
    await clock.settle();
    expect(next.crash()).toMatchObject({ latest: answer });
    expect(next.getState().closedId).toBe(closed ? next.crash()!.id : null);
  },
);

test("an answer that could not be stored is asked for again", async () => {
  const { app, phone, openPrompt, crash, until } = await startTrip();
  const prompt = openPrompt(app);
  await crash();
  phone.setDiskFull(true);
  await until(prompt.respond("help"));
  expect(prompt.getState()).toMatchObject({ saveFailed: true, busy: false, crashes: [{ answer: null }] });
  phone.setDiskFull(false);
  await until(prompt.respond("help"));
  expect(prompt.getState()).toMatchObject({ saveFailed: false, crashes: [{ answer: "help" }] });
});

test("a tapped notice shows its own crash, also when the tap has started the app", async () => {
  const { app, clock, phone, openApp, openPrompt, crash } = await startTrip();
  const prompt = openPrompt(app);
  await crash();
  const older = prompt.crash()!.id;
  await clock.advance(3 * MINUTE);
  await crash();
  const newer = prompt.crash()!.id;
  await clock.advance(MINUTE);

  phone.notices.tap(older);
  await clock.settle();
  expect(prompt.crash()?.id).toBe(older);

  phone.kill();
  phone.notices.tap(newer);
  const restarted = openPrompt(await openApp());
  await clock.settle();
  expect(restarted.getState().focusedId).toBe(newer);
});
