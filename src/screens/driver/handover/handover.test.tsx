/*
 * Runs both forms inside the app and checks what reaches the platform, not which functions were
 * called. One helper puts a trip on the road, opens the screen and returns the tools for pressing,
 * waiting and reading the recorded events; another fills either form until it can be sent. Tests
 * for both modes take their rows from one table. Faults such as a hanging position or a full disk
 * are set on the phone before the press that meets them. Events arrive only after time has been
 * moved on, hence the long waits.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { imran } from "../../../../standin/testing/open-platform";
import { pause } from "../../../async/clock";
import { type Phone } from "../../../device/phone";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { HandoverScreen } from "./handover";

/** Opens the form of a stop where the driver has just arrived. */
async function openForm(mode: "deliver" | "fail", changed?: (phone: Phone) => Phone) {
  const app = createAppOnScreen(imran);
  const { data } = app.platform;
  // These are the platform's own objects, so changing them below, or later in a test, changes what
  // the app is told. The test data must hold a planned trip with a stop, or this throws.
  const trip = data.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  const stop = trip.stops[0]!;
  // Taken from the app's server time, since the clock of the machine that runs the tests may
  // differ.
  const at = new Date(app.serverNow()).toISOString();
  Object.assign(trip, { status: "in_progress", startedAt: at });
  Object.assign(stop, { status: "arrived", arrivedAt: at });
  const params = { trip: trip.id, stop: stop.id, mode };
  // Opening again uses the same app, so drafts from the earlier visit are still there.
  const open = () => app.open(HandoverScreen, { params, changed });
  const { getPathname } = await open();
  const press = async (name: string | RegExp, role: "button" | "radio" = "button") => {
    fireEvent.press(screen.getByRole(role, { name }));
    // Lets the press take effect, and sets it far enough from the next one that both count.
    await app.pass(700);
  };
  // Reads the platform anew at each call, so a result that was kept doesn't grow.
  const recorded = () => [...data.events.values()].map(({ event }) => event);
  return { ...app, stop, params, getPathname, openAgain: open, press, recorded };
}

/** Storing a photo takes two seconds. */
const storingSlowly = (phone: Phone): Phone => ({
  ...phone,
  camera: {
    ...phone.camera,
    // The pause follows the phone's clock, so it ends when a test moves time on. A press uses up
    // 700 of the 2,000 ms, which leaves 1,300 in which the photo is still being stored.
    load: async (...picture) => {
      await pause(phone.clock, 2_000);
      return phone.camera.load(...picture);
    },
  },
});

type Form = Awaited<ReturnType<typeof openForm>>;

/** Fills a form in so far that it can be sent without a photo. */
const fillIn = {
  // Typing a receiver comes before the signature is waived. The spaces around the name show that
  // it is trimmed, and the last press swaps the swipe for a button.
  async deliver({ press }: Pick<Form, "press">) {
    await press("Can't take a photo");
    await press("Camera not working", "radio");
    await press("Someone else", "radio");
    fireEvent.changeText(screen.getByLabelText(/^Receiver's name/), " Abu Saad ");
    await press("Can't sign");
    await press("Unable to sign", "radio");
    await press("Use buttons instead");
  },
  fail: ({ press }: Pick<Form, "press">) => press("Refused", "radio"),
};

const button = (name: string | RegExp) => screen.getByRole("button", { name });

/**
 * The limits are written out instead of imported, so a changed limit makes a test fail.
 */
const forms = [
  { mode: "deliver", submit: "Confirm delivery", maxPhotos: 6 },
  { mode: "fail", submit: "Record not delivered", maxPhotos: 2 },
] as const;

test.each(forms)(
  "a stop is closed ($mode) with every photo that was taken for it, and none comes or goes meanwhile",
  async ({ mode, submit }) => {
    const form = await openForm(mode, storingSlowly);
    const { press, pass, phone, getPathname, recorded, platform } = form;
    await fillIn[mode](form);
    await press(/^Take photo/);
    // The form is otherwise complete, so only the photo that is still being stored holds the
    // button back.
    expect(button(submit)).toBeDisabled();
    await pass(2_000);
    // A hanging position keeps the closing busy long enough to look at the buttons. Nothing may be
    // recorded before the reading has ended.
    phone.faults.set("current", "hang");
    await press(submit);
    for (const name of [/^Take photo/, /^Remove/]) expect(button(name)).toBeDisabled();
    expect(recorded()).toEqual([]);

    await pass(20_000);
    expect(getPathname()).toBe("/");
    const photos = [...platform.data.photos.keys()];
    expect(photos).toHaveLength(1);
    expect(recorded()).toMatchObject([
      mode === "deliver"
        ? { type: "stop.delivered", receiverName: "Abu Saad", photoClientIds: photos }
        : { type: "stop.failed", reason: "refused" },
    ]);
  },
);

test.each(forms)("a form ($mode) takes $maxPhotos photos at most", async ({ mode, maxPhotos }) => {
  const form = await openForm(mode);
  await fillIn[mode](form);
  for (let taken = 0; taken < maxPhotos; taken += 1) await form.press(/^Take photo/);
  expect(screen.getAllByRole("button", { name: /^Remove/ })).toHaveLength(maxPhotos);
  expect(screen.queryByRole("button", { name: /^Take photo/ })).toBeNull();
});

test.each(forms)(
  "a stop that dispatch takes off the trip can't be closed any more ($mode)",
  async ({ mode, submit }) => {
    const form = await openForm(mode);
    await fillIn[mode](form);
    // Changes the stop on the platform while the form is open. The phone then goes inactive and
    // active again, after which the app shows the new status.
    form.stop.status = "skipped";
    for (const active of [false, true]) {
      act(() => form.phone.setActive(active));
      await form.pass(2_000);
    }
    screen.getByText("Skipped");
    expect(screen.queryByRole("button", { name: submit })).toBeNull();
  },
);

test("a receiver who was typed in can't be kept for a stop without a site", async () => {
  const { stop, openAgain, press, pass, recorded } = await openForm("deliver");
  // The form has to be opened again to start from the stop without a site.
  stop.site = null;
  await openAgain();
  await pass(2_000);
  await fillIn.deliver({ press });
  expect(screen.queryByText("Save for this site")).toBeNull();
  await press("Confirm delivery");
  await pass(20_000);
  expect(recorded()).toMatchObject([{ type: "stop.delivered", saveReceiver: false }]);
});

test("a delivery is recorded as its form shows it at the end", async () => {
  const { stop, openAgain, press, pass, recorded, platform } = await openForm("deliver");
  // This day has passed, so the form asks what delayed the delivery.
  stop.promisedDate = "2026-03-01";
  const { core } = await openAgain();
  await pass(2_000);
  await press(/^Take photo/);
  await press(/^Take photo/);
  const { drafts } = core.driver.driverRuntime(imran.sub);
  // Skips the first shot and keeps the second, because the first is removed next. Removing takes
  // two presses, and the button changes its name in between.
  const [, kept] = (await drafts.read(stop.id, "deliver"))!.shots;
  await press("Remove: 1 of 2");
  await press("Tap again to remove: 1 of 2");
  await press("Someone else", "radio");
  fireEvent.changeText(screen.getByLabelText(/^Receiver's name/), "Abu Saad");
  await press("Storekeeper", "radio");
  await press("Can't sign");
  await press("Unable to sign", "radio");
  // Picked after another reason to show that the last choice is the one recorded.
  await press("Refused to sign", "radio");
  fireEvent.changeText(screen.getByLabelText("What delayed this delivery?"), "Road closed");
  await press("Use buttons instead");
  await press("Confirm delivery");
  await pass(20_000);
  expect(recorded()).toMatchObject([
    {
      type: "stop.delivered",
      photoClientIds: [kept!.clientId],
      receiverName: "Abu Saad",
      receiverRole: "storekeeper",
      receiverContactId: null,
      signature: null,
      noSignatureReason: "receiver_refused_to_sign",
      lateReason: "Road closed",
    },
  ]);
  // The removed photo must not have been sent either.
  expect([...platform.data.photos.keys()]).toEqual([kept!.clientId]);
});

test("a failure asks for what its reason needs, and stays on show until it is saved", async () => {
  const { press, pass, phone, getPathname, recorded } = await openForm("fail");
  screen.getByText("Choose what happened");
  await press("Site closed", "radio");
  screen.getByText("Photo needed");
  expect(screen.getByRole("button", { name: "Record not delivered" })).toBeDisabled();

  await press("Refused", "radio");
  phone.setDiskFull(true);
  await press("Record not delivered");
  screen.getByText("Not saved · free up space and retry");
  expect(getPathname()).toBe("/page");

  // The same form is sent again without new entries. The list at the end must match in length too,
  // so the failed attempt may not leave an event of its own.
  phone.setDiskFull(false);
  await press("Record not delivered");
  expect(getPathname()).toBe("/");
  await pass(20_000);
  expect(recorded()).toMatchObject([{ type: "stop.failed", reason: "refused" }]);
});

// Each row gives a way to leave and the way back that fits it. After another page was opened, the
// form still lies beneath; after going back it has to be pushed anew; after the app ended it is
// opened again.
test.each<[string, (form: Form) => unknown, (form: Form) => unknown]>([
  ["opens another page", () => act(() => router.push("/")), () => act(() => router.back())],
  [
    "goes back",
    () => act(() => router.back()),
    ({ params }) => act(() => router.push({ pathname: "/page", params })),
  ],
  ["ends the app", ({ phone }) => phone.kill(), ({ openAgain }) => openAgain()],
])(
  "whoever %s while the position is read has closed nothing, and can do so later",
  async (_, leave, comeBack) => {
    const form = await openForm("fail");
    const { press, pass, phone, recorded } = form;
    await press("Refused", "radio");
    phone.faults.set("current", "hang");
    await press("Record not delivered");
    leave(form);
    // In the test above, the same 20 seconds with a hanging position end in a closed stop. Here
    // they must not, because the driver has left.
    await pass(20_000);
    expect(recorded()).toEqual([]);

    await comeBack(form);
    await pass(700);
    phone.faults.clear("current");
    // The reason isn't picked again: it has to come back from the draft, or the button would stay
    // disabled.
    await press("Record not delivered");
    await pass(30_000);
    expect(recorded()).toMatchObject([{ type: "stop.failed", reason: "refused" }]);
  },
);

test("a photo that was taken while Android ended the app comes back before the next one can be taken", async () => {
  const { press, openAgain, phone } = await openForm("deliver");
  // The app ends while the camera is open, so the picture exists but no form has received it.
  // Opening the form again has to bring it in.
  phone.camera.endsApp = true;
  await press(/^Take photo/);
  expect(screen.queryByRole("button", { name: /^Remove/ })).toBeNull();

  phone.camera.endsApp = false;
  await openAgain();
  screen.getByRole("button", { name: "Remove: 1 of 1" });
});

test.each(["deliver", "fail"] as const)(
  "a photo for a form (%s) is there when the driver comes back to it",
  async (mode) => {
    const { press, pass, params, openAgain } = await openForm(mode, storingSlowly);
    const photos = () => screen.queryAllByRole("button", { name: /^Remove: / }).length;
    // The failure form shows its photos only once a reason is picked, and this one requires a
    // photo.
    if (mode === "fail") await press("Site closed", "radio");
    await press(/^Take photo/);
    // The driver leaves 700 ms into the 2,000 that storing takes and returns after 300 more, so
    // the photo is finished only after the return.
    act(() => router.back());
    await pass(300);
    act(() => router.push({ pathname: "/page", params }));
    await pass(3_000);
    expect(photos()).toBe(1);

    // The second photo is cut off in the same way, this time by opening the app again.
    await press(/^Take photo/);
    await openAgain();
    await pass(3_000);
    expect(photos()).toBe(2);
  },
);

test("a driver hears that the phone has no room for the photo that was left", async () => {
  const { press, pass, phone, openAgain } = await openForm("deliver", storingSlowly);
  await press(/^Take photo/);
  // The disk fills up while the photo is still being stored, so keeping it fails after the form is
  // opened again.
  phone.setDiskFull(true);
  await openAgain();
  await pass(3_000);
  screen.getByText("Not saved · free up space and retry");
});
