import { type DispatchContact } from "@tarvo/domain/delivery/desk";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { createFaults } from "../device/simulated/faults";
import { createSimulatedPhone } from "../device/simulated/phone";
import { DriverApiError, NO_ANSWER } from "../services/platform/outcomes";
import { createSecure } from "../services/sign-in/secure";
import { createDispatchContacts } from "./dispatch-contacts";

const DRIVER = "dev:driver";
const MINUTE = 60_000;
const offline = new DriverApiError(NO_ANSWER, null, "No answer from the server");

/** A signed-in driver, and a dispatch desk that answers with `desk.answer`, perhaps late. */
async function field(phone = createSimulatedPhone()) {
  const device = phone.restart();
  const keyStore = createFaults(phone.clock);
  const secure = createSecure(keyStore.apply(device.secureStore));
  const signIn = (accessToken: string) =>
    secure.writeTokens({ accessToken, idToken: null, refreshToken: null });
  await signIn(DRIVER);
  const desk = {
    answer: {} as Partial<DispatchContact> | Error,
    late: null as Promise<unknown> | null,
    underWay: true,
    asked: 0,
  };
  const contacts = createDispatchContacts({
    ...device,
    secure,
    scopedApi: () => ({
      dispatchContact: async () => {
        const { answer, late } = desk;
        desk.asked += 1;
        await late;
        if (answer instanceof Error) throw answer;
        const validUntil = new Date(device.clock.now() + 120 * MINUTE).toISOString();
        return {
          dutyId: id(1),
          name: "سالم",
          phone: "0500000001",
          validUntil,
          validForMs: 10 * MINUTE,
          ...answer,
        };
      },
    }),
  });
  const screen = (trip = "trip") => {
    const follower = contacts.follower(DRIVER, trip, () => desk.underWay);
    return { ...follower, stop: follower.start(), phone: () => follower.contact()?.phone };
  };
  return { ...phone, phone, keyStore, secureStore: secure, signIn, desk, screen };
}

test("one answer serves every screen of the trip, for as long as the server grants", async () => {
  const { clock, screen } = await field();
  const [card, prompt, other] = [screen(), screen(), screen("other trip")];
  other.stop();
  await clock.settle();
  expect([card.phone(), prompt.phone(), other.phone()]).toEqual(["0500000001", "0500000001", undefined]);
  const shown: unknown[] = [];
  prompt.subscribe(() => shown.push(prompt.phone() ?? "nobody"));
  await clock.advance(9 * MINUTE);
  expect((await card.resolveForCall())?.phone).toBe("0500000001");
  await clock.advance(10 * MINUTE - 1);
  expect(shown).toEqual(["0500000001"]);
  await clock.advance(1);
  expect(shown).toEqual(["0500000001", "nobody"]);
});

test("of all answers about a trip only the last one waits for its end", async () => {
  const { clock, screen } = await field();
  const card = screen();
  const waitingAfterCall = async () => {
    await card.resolveForCall();
    await clock.advance(10_000);
    return clock.waiting();
  };
  expect(await waitingAfterCall()).toBe(await waitingAfterCall());
});

test("two trips that are under way at once each have their dispatcher", async () => {
  const { clock, screen } = await field();
  const screens = [screen("first"), screen("second")];
  await clock.settle();
  expect(screens.map(({ phone }) => phone())).toEqual(["0500000001", "0500000001"]);
});

test("without a network the last answer for this trip serves, also after a restart, and no other", async () => {
  const { clock, phone, screen: open } = await field();
  open();
  await clock.advance(9 * MINUTE);

  const { desk, screen, secure } = await field(phone);
  desk.answer = offline;
  const again = screen();
  await clock.settle();
  expect(again.phone()).toBe("0500000001");
  again.stop();
  await clock.advance(MINUTE);
  expect(await screen().resolveForCall()).toBeNull();
  expect(secure.has("tarvo.driver.dispatchContact")).toBe(false);
});

test.each<[string, Partial<DispatchContact> | Error]>([
  ["nobody on duty", { dutyId: null }],
  ["no time left", { validForMs: 0 }],
  ["a refusal", new DriverApiError({ kind: "rejected", code: "forbidden", message: "" }, 403, "")],
])("%s clears what was known", async (_name, answer) => {
  const { clock, desk, screen, secure } = await field();
  const card = screen();
  await clock.settle();
  desk.answer = answer;
  expect(await card.resolveForCall()).toBeNull();
  expect(card.phone()).toBeUndefined();
  expect(secure.has("tarvo.driver.dispatchContact")).toBe(false);
});

test.each<[string, Error | null]>([
  ["silence", null],
  ["a server's error", new DriverApiError(NO_ANSWER, 500, "HTTP 500")],
  ["a refused sign-in", new DriverApiError({ kind: "hold" }, 401, "HTTP 401")],
  ["a hotspot's page", new Error("Expected object, received null")],
])("%s leaves what was told last on show, and serves for a call", async (_name, failure) => {
  const { clock, desk, screen } = await field();
  const card = screen();
  await clock.settle();
  if (failure) desk.answer = failure;
  else desk.late = new Promise(() => undefined);
  const called: unknown[] = [];
  void card.resolveForCall().then((contact) => called.push(contact?.phone));
  await clock.settle();
  expect(card.phone()).toBe("0500000001");
  await clock.advance(3_000);
  expect([card.phone(), ...called]).toEqual(["0500000001", "0500000001"]);
  card.stop();
  const reopened = screen();
  expect(reopened.phone()).toBe("0500000001");
  await clock.advance(10 * MINUTE);
  expect(reopened.phone()).toBeUndefined();
});

test("a refusal holds although the key store can't forget the contact", async () => {
  const { clock, desk, keyStore, screen } = await field();
  const card = screen();
  await clock.settle();
  keyStore.set("delete", "fail");
  desk.answer = { dutyId: null };
  await card.resolveForCall();
  desk.answer = offline;
  expect(await card.resolveForCall()).toBeNull();
});

test("a first call waits for a slow platform, but only 6 s for a silent one", async () => {
  const { clock, desk, screen } = await field();
  desk.late = new Promise<void>((resolve) => clock.after(5_000, resolve));
  expect((await clock.until(screen().resolveForCall()))?.phone).toBe("0500000001");
  desk.late = new Promise(() => undefined);
  let called: unknown = "waiting";
  void screen("next trip")
    .resolveForCall()
    .then((contact) => (called = contact));
  await clock.advance(6_000);
  expect(called).toBeNull();
});

test("a number that is told while a call waits is dialled as soon as one known before", async () => {
  const { clock, desk, screen } = await field();
  desk.late = new Promise<void>((resolve) => clock.after(2_000, resolve));
  const card = screen();
  await clock.settle();
  desk.late = new Promise(() => undefined);
  let called: unknown = "waiting";
  void card.resolveForCall().then((contact) => (called = contact?.phone));
  await clock.advance(3_000);
  expect(called).toBe("0500000001");
});

type Field = Awaited<ReturnType<typeof field>>;
test.each<[string, number, (field: Field, card: ReturnType<Field["screen"]>) => unknown]>([
  ["the driver comes back to the app", 1, () => {}],
  ["the screen has closed", 0, (_field, card) => card.stop()],
  ["the trip isn't under way", 0, ({ desk }) => (desk.underWay = false)],
  ["another driver is signed in", 0, ({ signIn }) => signIn("dev:other")],
])("when %s, the platform is asked %i times more", async (_when, times, happen) => {
  const world = await field();
  const { clock, desk, screen, setActive } = world;
  const card = screen();
  await clock.settle();
  await happen(world, card);
  setActive(false);
  setActive(true);
  await clock.settle();
  expect(desk.asked).toBe(1 + times);
});

test("a late answer of an older question, or from before a sign-out, is not used", async () => {
  const { clock, desk, screen, secure, secureStore } = await field();
  let answerLate = () => {};
  desk.late = new Promise<void>((resolve) => (answerLate = resolve));
  desk.answer = { phone: "0500000099" };
  const card = screen();
  await clock.settle();
  desk.late = null;
  desk.answer = {};
  expect((await card.resolveForCall())?.phone).toBe("0500000001");
  answerLate();
  await clock.settle();
  expect(card.phone()).toBe("0500000001");

  desk.late = new Promise<void>((resolve) => (answerLate = resolve));
  const asked = card.resolveForCall();
  await clock.settle();
  await secureStore.clearDispatchContact();
  answerLate();
  expect(await asked).toBeNull();
  expect(secure.has("tarvo.driver.dispatchContact")).toBe(false);
});

test("a trip that ends meanwhile has no dispatcher", async () => {
  const { clock, desk, screen } = await field();
  const card = screen();
  await clock.settle();
  desk.underWay = false;
  expect(card.phone()).toBeUndefined();
});
