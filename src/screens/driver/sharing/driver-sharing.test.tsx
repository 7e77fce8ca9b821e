/*
 * Plays the sharing cards through on a simulated phone and platform, from the driver's taps to the
 * positions and shifts that arrive. Two helpers prepare the common starting points: a shift that
 * is under way, and two trip cards side by side. Time moves by `pass`, so a test has to let enough
 * of it go by before it looks at the result. The checks read both the screen and the phone's
 * location updates, since a card could claim something that the phone doesn't do.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { createRef, useEffect, useReducer, useState } from "react";
import { imran, trial } from "../../../../standin/testing/open-platform";
import { createWholeApp } from "../../../core/testing/whole-app";
import { type DutyStatus } from "../../../tracking/base/operations";
import { Button } from "../../../ui/kit";
import { renderForDriver } from "../../../ui/testing/render";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { DriverSharing } from "./driver-sharing";
import { type Help } from "./duty-card";
import { type DutyTracking, dutyTracking } from "./duty-tracking";
import { SharingRecovery } from "./sharing-recovery";

/** The page of a driver who has just begun a shift, on a trip that is under way. */
async function beginShift() {
  const app = createAppOnScreen(trial);
  const { pass, phone, platform, serverNow } = app;
  const trip = platform.data.tripsOf(trial.employeeCode!).find(({ status }) => status === "planned")!;
  // Changes the platform's own trip object, which is also the one handed to the page, so that both
  // agree that the trip has begun.
  Object.assign(trip, { status: "in_progress", startedAt: new Date(serverNow()).toISOString() });
  const help = createRef<Help>();
  await app.open(() => <DriverSharing subject={trial.sub} trip={trip} help={help} />);
  await pass(1_000);

  // Gives each press two seconds of simulated time, so that its asynchronous work is done before
  // the next button is looked for.
  const press = async (name: string) => {
    fireEvent.press(screen.getByRole("button", { name }));
    await pass(2_000);
  };
  await press("Tracking notice");
  // The truck is already moving when the shift starts. At 60 km/h it covers about 333 m in the 20
  // seconds below, which gives the report positions to count.
  phone.truck.drive([{ to: { lat: 24.9, lng: 46.7 }, kmh: 60 }]);
  await press("I have read the notice");
  await press("Start shift");
  await pass(20_000);
  return { ...app, press, help };
}

test("a shift's card tells that it is tracked, and its report what has become of the positions", async () => {
  const { press } = await beginShift();
  screen.getByText("On duty · tracking on");
  screen.getByText(/Trip · GPS every second/);

  await press("Sensor report (test)");
  // The pattern asks for a first digit from 1 to 9, so a report of 0 sent positions fails.
  screen.getByText(/^Positions sent today: [1-9]/);
  screen.getByText(/^Mode: .*Fast · moving/);
  screen.getByText(/Off duty.* to .*On duty.* · .*You started/);
});

test("whatever interrupts a shift, its help leads to the setting at fault, and else resumes tracking at once", async () => {
  const { pass, phone, help } = await beginShift();
  const getHelp = async (why: Parameters<Help>[0]) => {
    act(() => void help.current!(why));
    await pass(1_000);
  };
  // Six seconds let the card notice by itself that location is off, before any help is asked for.
  phone.location.enabled = false;
  await pass(6_000);
  screen.getByText("On duty · tracking off");
  await getHelp("permission_lost");
  await getHelp("location_disabled");
  // The list holds what was opened, in order: the app's settings for the lost permission, then the
  // location settings. An extra screen would fail the test too.
  expect(phone.module.opened).toEqual(["openApp", "openLocation"]);

  phone.location.enabled = true;
  // With location on again and no known cause, help opens nothing and one second is enough to be
  // tracked again.
  await getHelp("unknown");
  screen.getByText("On duty · tracking on");
});

test("an unread notice keeps a driver untracked until he puts it off, also while he comes back to the app", async () => {
  const { open, pass, phone } = createAppOnScreen(trial);
  // Collects a value when a page mounts and when its tracking state changes, so the final list
  // also proves that nothing else happened in between.
  const told: DutyTracking[] = [];
  const help = createRef<Help>();
  const Page = () => {
    const [tracking, learn] = useReducer(
      (before: DutyTracking, status: DutyStatus) => dutyTracking(before, status, true),
      null,
    );
    useEffect(() => void told.push(tracking), [tracking]);
    return <DriverSharing pilot subject={trial.sub} onStatus={learn} help={help} />;
  };
  await open(Page);
  // Sends the app to the background and back while the notice is unread; neither step may add an
  // entry to `told`.
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(1_000);
  }
  act(() => void help.current!("notice"));
  await pass(1_000);
  fireEvent.press(screen.getByRole("button", { name: "Not now" }));
  await pass(1_000);
  await open(Page);
  // The first null is the mount, "notice" the unread notice, and the next null the answer "Not
  // now". The last null comes from the page opened anew, which doesn't report the notice again.
  expect(told).toEqual([null, "notice", null, null]);
});

test("a screen that is kept on may turn off again once the driver has left the page", async () => {
  const { pass, phone, press } = await beginShift();
  // Switches the phone to power saving during the shift; the button to keep the screen on is
  // looked for five seconds later.
  phone.module.settings = { ...phone.module.settings, powerSaveMode: true, locationPowerSaveMode: 2 };
  await pass(5_000);
  await press("Keep the screen on while charging");
  expect(phone.module.keepsScreenOn).toBe(true);
  // Leaving the page has to release the screen without another tap.
  act(() => router.back());
  await pass(1_000);
  expect(phone.module.keepsScreenOn).toBe(false);
});

test("a shift that begins a moment after its trip shows within seconds", async () => {
  const { open, pass, platform } = createAppOnScreen(trial);
  const [trip] = platform.data.tripsOf(trial.employeeCode!);
  // The status lives in the page, so "Go" can begin the trip on the card before any shift exists.
  const Page = () => {
    const [status, setStatus] = useState<"planned" | "in_progress">("planned");
    return (
      <>
        <Button title="Go" onPress={() => setStatus("in_progress")} />
        <DriverSharing subject={trial.sub} pilot trip={{ ...trip!, status }} />
      </>
    );
  };
  const { core } = await open(Page);
  for (const name of ["Tracking notice", "I have read the notice", "Go"]) {
    fireEvent.press(screen.getByRole("button", { name }));
    await pass(1_000);
  }
  screen.getByText("Off duty");
  // Starts the shift through the core and not through the card, which therefore has to find out by
  // itself within 1.5 seconds.
  void core.tracking.startDriverDuty(trial.sub);
  await pass(1_500);
  screen.getByText("On duty · tracking on");
});

/** The cards of two trips of a driver who shares trip by trip. Presses what the second card shows, or its sheet. */
async function openTripCards() {
  const app = createAppOnScreen(imran);
  const planned = app.platform.data.tripsOf(imran.employeeCode!).filter(({ status }) => status === "planned");
  // Two trips are needed to show that sharing one of them leaves the other card as it was.
  const trips = planned.slice(0, 2);
  const startedAt = new Date(app.serverNow()).toISOString();
  for (const trip of trips) Object.assign(trip, { status: "in_progress", startedAt });
  const { core } = await app.open(() => (
    <>
      {trips.map((trip) => (
        <DriverSharing key={trip.id} subject={imran.sub} pilot={false} legacyCard trip={trip} />
      ))}
    </>
  ));
  const press = async (name: string) => {
    // Both cards have buttons of the same name, so the last match is taken.
    fireEvent.press(screen.getAllByRole("button", { name }).at(-1)!);
    await app.pass(2_000);
  };
  return { ...app, core, trip: trips[1]!, press };
}

test("a trip is shared only once its driver has agreed, on the office TV only if he said so, and until he stops", async () => {
  const { press, pass, phone, platform } = await openTripCards();
  for (const [choice, officeWall] of [
    ["Share with Dispatch only", false],
    ["Share with Dispatch + office TV", true],
  ] as const) {
    // The first press shows the terms and must not start location updates. The second press, on a
    // button of the same name, is the agreement.
    await press(choice);
    expect(phone.location.updates()).toBeNull();
    await press(choice);
    await pass(20_000);
    expect([...platform.data.tripPositions.values()].at(-1)).toMatchObject({ officeWall });
    // Stopping also resets the card, so that the second choice starts from a trip that isn't
    // shared.
    await press("Stop sharing");
    expect(phone.location.updates()).toBeNull();
  }
});

test("agreeing to share a trip that is shared by now doesn't stop it, and no other trip counts as shared", async () => {
  const { press, pass, phone, core, trip } = await openTripCards();
  // Opens the terms while the trip isn't shared yet. The core then starts sharing behind the open
  // sheet, so that the later press agrees to something already running.
  await press("Share with Dispatch only");
  const notice = { notificationTitle: "Sharing", notificationBody: "Open the trip to stop" };
  void core.tracking.startTripTracking({ subject: imran.sub, trip, ...notice });
  // Cards learn within half a minute what was done elsewhere.
  await pass(31_000);
  await press("Share with Dispatch only");
  // A press that merely toggled sharing would have stopped the updates here.
  expect(phone.location.updates()).not.toBeNull();
  await pass(31_000);
  // `getByRole` throws unless exactly one button matches, so one card must offer to stop and the
  // other still offer to share.
  screen.getByRole("button", { name: "Stop sharing" });
  screen.getByRole("button", { name: "Share with Dispatch only" });
});

test("a driver who can't see what he shares can stop it, and learns if that failed", async () => {
  const { press, open, phone, platform } = await beginShift();
  // Replaces the shift's page with the recovery card while the shift goes on.
  await open(() => <SharingRecovery subject={trial.sub} onRetry={() => {}} />);
  // With the phone refusing to stop, the card must not claim success; the same button then serves
  // as the second try.
  phone.faults.set("stopUpdates", "fail");
  await press("Stop sharing and end shift");
  screen.getByText("Stop not confirmed · try again");
  phone.faults.clear("stopUpdates");
  await press("Stop sharing and end shift");
  screen.getByText("Sharing stopped");
  expect(phone.location.updates()).toBeNull();
  // The end must also have reached the platform, not just the phone.
  expect([...platform.data.duties.values()][0]!.transitions.at(-1)?.kind).toBe("end");
});

test.each(["stopDriverDuty", "stopTripTracking"] as const)(
  "sharing counts as stopped only if both a shift and a trip are known to be over: %s fails",
  async (stop) => {
    const { clock, startApp } = createWholeApp();
    const core = startApp();
    const fail = () => Promise.reject(new Error("Not stopped"));
    // Replaces one of the two stop calls with a failure and leaves the other as it is, so each
    // case is half a success.
    const tracking = { ...core.tracking, [stop]: fail };
    const card = <SharingRecovery subject={imran.sub} onRetry={() => {}} />;
    await renderForDriver(card, { core: { ...core, tracking } });
    fireEvent.press(screen.getByRole("button", { name: "Stop sharing and end shift" }));
    // A minute of simulated time lets both calls settle before the message is read.
    await act(() => clock.advance(60_000));
    screen.getByText("Stop not confirmed · try again");
  },
);

test("a shift that its driver ends on its card is over", async () => {
  const { press, phone } = await beginShift();
  // Makes sure that updates were running, as the null at the end would otherwise prove nothing.
  expect(phone.location.updates()).not.toBeNull();
  await press("Use buttons instead");
  await press("End shift");
  screen.getByText("Off duty");
  expect(phone.location.updates()).toBeNull();
});
