import { type DispatchContact } from "@tarvo/domain/delivery/desk";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { createSimulatedPhone } from "../device/simulated/phone";
import { DriverApiError, NO_ANSWER } from "../services/platform/outcomes";
import { createSecure } from "../services/sign-in/secure";
import { createDispatchContacts } from "./dispatch-contacts";

const DRIVER = "dev:driver";
const MINUTE = 60_000;
const offline = new DriverApiError(NO_ANSWER, null, "No answer from the server");

/** A signed-in driver, and a dispatch desk that answers with `desk.answer`, perhaps late. */
async function field() {
  const phone = createSimulatedPhone();
  const device = phone.restart();
  const secure = createSecure(device.secureStore);
  await secure.writeTokens({ accessToken: DRIVER, idToken: null, refreshToken: null });
  const desk = {
    answer: {} as Partial<DispatchContact> | Error,
    late: null as Promise<unknown> | null,
    underWay: true,
  };
  const contacts = createDispatchContacts({
    ...device,
    secure,
    scopedApi: () => ({
      dispatchContact: async () => {
        const { answer, late } = desk;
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
  return { ...phone, secureStore: secure, desk, screen };
}

test("one answer serves every screen of the trip, for as long as the server grants", async () => {
  const { clock, screen } = await field();
  const [card, prompt, other] = [screen(), screen(), screen("other trip")];
  other.stop();
  await clock.settle();
  expect([card.phone(), prompt.phone(), other.phone()]).toEqual(["0500000001", "0500000001", undefined]);
  await clock.advance(10 * MINUTE - 1);
  expect(card.phone()).toBe("0500000001");
  await clock.advance(1);
  expect(card.phone()).toBeUndefined();
});

test("without a network the last answer for this trip serves, and no other", async () => {
  const { clock, desk, screen, secure } = await field();
  const first = screen();
  await clock.settle();
  first.stop();

  desk.answer = offline;
  await clock.advance(9 * MINUTE);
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
