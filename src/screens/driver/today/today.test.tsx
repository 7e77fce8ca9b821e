import { act, fireEvent, screen } from "@testing-library/react-native";
import { faults } from "../../../../standin/misbehaviour";
import { imran, salem, trial } from "../../../../standin/testing/open-platform";
import { type Phone } from "../../../device/phone";
import { makeEvent } from "../../../driver/steps";
import { toTrips } from "../../../driver/testing/open-day";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { TodayScreen } from "./today";

/**
 * The promise never settles, which holds the sign-out halfway, so that the test can read the page
 * meanwhile.
 */
const slowToForget = (phone: Phone): Phone => ({
  ...phone,
  secureStore: { ...phone.secureStore, delete: () => new Promise(() => undefined) },
});

test("a driver reads that his sign-out takes its time, and is asked nothing about a day that is gone", async () => {
  const { open, pass } = createAppOnScreen(imran);
  // The first start signs the driver in, since signing in also clears the key store.
  await open(TodayScreen);
  await open(TodayScreen, { changed: slowToForget });
  await pass(2_000);
  screen.getByText("Today's deliveries");
  // "Sign out" stands here twice: the first press asks for confirmation, and the second one
  // confirms it. The button of the dialog has the same name, and `at(-1)` takes the last match.
  for (const name of ["Profile", "Sign out", "Sign out"]) {
    await act(async () => fireEvent.press(screen.getAllByRole("button", { name }).at(-1)!));
    await pass(500);
  }
  screen.getByText("Loading…");
  // `signingOut` replaces the whole page, so neither the text for a day without a copy nor the
  // question of availability may show.
  expect(screen.queryByText(/No saved copy|Available for deliveries/)).toBeNull();
});

test("a driver's own answer is marked, and nobody is available for deliveries between two shifts", async () => {
  const { open, pass, phone } = createAppOnScreen(trial);
  await open(TodayScreen);
  await pass(2_000);
  const answer = (name: string) => screen.getByRole("radio", { name });
  fireEvent.press(answer("Unavailable"));
  await pass(2_000);
  expect(answer("Unavailable")).toBeChecked();
  expect(answer("Available")).toBeEnabled();
  // The line below the page asks to read the notice, too.
  const button = (name: string) => screen.getAllByRole("button", { name })[0]!;
  for (const name of [
    "Tracking notice",
    "I have read the notice",
    "Start shift",
    "Use buttons instead",
    "End shift",
  ]) {
    fireEvent.press(button(name));
    await pass(2_000);
  }
  // Sends the app to the background and back. That the shift has ended reaches the answers through
  // `dutyEnded` of the loaded day, so the page needs a newer day before the check.
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(2_000);
  }
  expect(answer("Available")).toBeDisabled();
  // This time the app isn't sent to the background: a running shift outweighs `dutyEnded` of an
  // older day, by `isOnDuty` in `today.tsx`.
  fireEvent.press(button("Start shift"));
  await pass(2_000);
  expect(answer("Available")).toBeEnabled();
});

test("a driver closes the message that his stops have another order, until they change again", async () => {
  const { open, pass, phone, platform } = createAppOnScreen(imran);
  const trip = platform.data.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  // The flag stays true to the end of the test. So the message can't go by the flag alone: it must
  // stay closed for the order that the driver has seen, even after a restart.
  trip.loadOrderChanged = true;
  await open(TodayScreen);
  await pass(2_000);
  const message = "Stop order changed · check the truck";
  screen.getByText(message);
  fireEvent.press(screen.getByRole("button", { name: "Close" }));
  expect(screen.queryByText(message)).toBeNull();
  await pass(500);
  // The system ends the app while he follows the map, and he opens it again.
  await open(TodayScreen);
  await pass(2_000);
  expect(screen.queryByText(message)).toBeNull();
  // Another order of the same stops, which the earlier "Close" doesn't cover, so the message must
  // come back.
  trip.stops.reverse();
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(2_000);
  }
  screen.getByText(message);
});

test("a driver whose session ends on the road is tracked again with one tap, once he has signed in", async () => {
  const { open, pass, phone, platform, signIn, clock } = createAppOnScreen(salem);
  for (const trip of platform.data.tripsOf(salem.employeeCode!)) trip.loading = null;
  const { core } = await open(TodayScreen);
  await pass(2_000);
  const press = async (name: string) => {
    fireEvent.press(screen.getAllByRole("button", { name }).at(-1)!);
    await pass(2_000);
  };
  await press("Tracking notice");
  await press("I have read the notice");
  const runtime = core.driver.driverRuntime(salem.sub);
  const { today, days } = runtime.getSnapshot();
  const tripId = days[today]!.data.trips.find(({ status }) => status === "planned")!.id;
  // The departure goes straight into the runtime's queue instead of through the page's buttons,
  // with no time until which it is held. The notice has been read before, so the departure is
  // enough to start the tracking.
  const departure = makeEvent({ type: "trip.started", tripId }, null, clock.now(), runtime.newId);
  void runtime.enqueue({ events: [{ body: departure, holdUntil: null }] });
  await pass(12_000);
  expect(phone.location.updates()).not.toBeNull();

  // The session has to end on both sides. While the platform refuses the driver, his refresh token
  // is revoked as well, so that a renewal can't mend the session.
  const endTrouble = platform.misbehave(faults.signedOut);
  const { refreshToken } = (await core.services.secure.readTokens())!;
  await core.services.renewal.revoke(refreshToken!);
  void runtime.refresh(true);
  await pass(12_000);
  expect(core.session.getState().signInEnded).toBe(true);
  expect(phone.location.updates()).toBeNull();
  // Only the shift's card offers it, where a tap would do nothing before the next sign-in.
  expect(screen.getAllByRole("button", { name: "Start shift" })).toHaveLength(1);

  endTrouble();
  await act(() => signIn(core, salem));
  await pass(12_000);
  // Before the sign-in there was one such button, on the shift's card, since `untracked` is null
  // in an ended session. The second one is in the line that tells why he isn't tracked.
  expect(screen.getAllByRole("button", { name: "Start shift" })).toHaveLength(2);
  await press("Start shift");
  expect(phone.location.updates()).not.toBeNull();
});

test("a driver in the yard reads that his session has ended as soon as it has, though nothing is being sent", async () => {
  // The waits add up to 87 s before the first check and 92 s before the second, on either side of
  // the token's 90 s. The sign-in ends after 2 s, but the page says so only when the token has run
  // out.
  const { open, pass, identity } = createAppOnScreen(trial, { tokenLifetimeMs: 90_000 });
  await open(TodayScreen);
  await pass(2_000);
  identity.endSignIns();
  await pass(85_000);
  expect(screen.queryByText(/^Session ended/)).toBeNull();
  await pass(5_000);
  screen.getByText(/^Session ended/);
});

test("a driver whose account the office puts right can start his shift without leaving the page", async () => {
  const { open, pass, platform, phone } = createAppOnScreen(trial);
  // Only the requests that `toTrips` picks are refused; the others are answered as usual.
  const putRight = platform.misbehave(faults.forbidden, { when: toTrips });
  await open(TodayScreen);
  await pass(2_000);
  screen.getByText("For driver accounts only");
  putRight();
  // Nothing is pressed between `putRight` and the check, so the page must ask again by itself
  // within these 30 s.
  await pass(30_000);
  expect(screen.queryByText("For driver accounts only")).toBeNull();
  for (const name of ["Tracking notice", "I have read the notice", "Start shift"]) {
    fireEvent.press(screen.getAllByRole("button", { name })[0]!);
    await pass(2_000);
  }
  expect(phone.location.updates()).not.toBeNull();
});

test("a driver is asked to sign in again once the identity service has ended his session, not when the platform refuses it", async () => {
  const { open, pass, platform, identity } = createAppOnScreen(imran);
  await open(TodayScreen);
  await pass(2_000);
  // Only the platform refuses him here, while the identity service still knows his session. That
  // counts as a failed refresh and must not ask him to sign in.
  platform.misbehave(faults.signedOut);
  await open(TodayScreen);
  await pass(40_000);
  screen.getByText(/^Not refreshed/);
  expect(screen.queryByText(/^Session ended/)).toBeNull();
  identity.endSignIns();
  await pass(60_000);
  screen.getByText(/^Session ended/);
  expect(screen.queryByText(/^Not refreshed/)).toBeNull();
  // After a restart the message must be there within 2 s, not only after another long wait.
  await open(TodayScreen);
  await pass(2_000);
  screen.getByText(/^Session ended/);
});

test.each([
  ["finds his trip again when Android has ended the app", "planned", "Yesterday"],
  ["finds the next trip if he has left for that, too", "in_progress", "Today"],
] as const)("a driver on the road over midnight %s", async (_what, status, shown) => {
  const { open, pass, platform, clock } = createAppOnScreen(imran);
  const startedAt = new Date(clock.now() - 10 * 3_600_000).toISOString();
  // Both dates are written out, so they fit the tabs "Yesterday" and "Today" only while the second
  // one is today by the test's clock.
  const [yesterdays] = platform.data.tripsOn(imran.employeeCode!, "2026-03-01");
  const [todays] = platform.data.tripsOn(imran.employeeCode!, "2026-03-02");
  Object.assign(yesterdays!, { status: "in_progress", startedAt, completedAt: null });
  todays!.status = status;
  await open(TodayScreen);
  await pass(2_000);
  // Matched by its beginning, since the tab of yesterday also carries the note that a trip is in
  // progress.
  expect(screen.getByRole("tab", { name: new RegExp(`^${shown}`) })).toBeSelected();
});
