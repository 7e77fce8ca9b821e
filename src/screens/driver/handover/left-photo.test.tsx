/*
 * Checks that a photo still being stored when the driver leaves a handover form is there when he
 * returns. `openForm` opens the screen for the first stop of a planned trip, on a phone whose
 * camera needs a second per photo, and returns actions that share that one app. The tests leave
 * the form 300 ms into the storing, then let the rest of the second pass.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { imran } from "../../../../standin/testing/open-platform";
import { pause } from "../../../async/clock";
import { type Phone } from "../../../device/phone";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { HandoverScreen } from "./handover";

/** Storing a photo takes a second. */
const slowly = (phone: Phone): Phone => ({
  ...phone,
  camera: {
    ...phone.camera,
    load: async (...picture) => {
      await pause(phone.clock, 1_000);
      return phone.camera.load(...picture);
    },
  },
});

async function openForm(mode: string) {
  const app = createAppOnScreen(imran);
  const trip = app.platform.books.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  const params = { trip: trip.id, stop: trip.stops[0]!.id, mode };
  const restart = () => app.open(HandoverScreen, { params, changed: slowly });
  await restart();
  if (mode === "fail") fireEvent.press(screen.getByRole("radio", { name: "Site closed" }));
  return {
    ...app,
    restart,
    leaveAndReturn: async () => {
      act(() => router.back());
      await app.pass(300);
      act(() => router.push({ pathname: "/page", params } as never));
    },
    takePhoto: () => fireEvent.press(screen.getByRole("button", { name: /^Take photo/ })),
    // Each photo has its own remove button, so these are counted; `queryAll` gives 0 instead of
    // throwing when there are none.
    photos: () => screen.queryAllByRole("button", { name: /^Remove: / }).length,
  };
}

test.each(["deliver", "fail"])(
  "a photo for a form (%s) is there when the driver comes back to it",
  async (mode) => {
    const { pass, restart, leaveAndReturn, takePhoto, photos } = await openForm(mode);
    takePhoto();
    // Only 300 of the 1,000 ms are over, so the photo isn't stored yet when the form goes away.
    await pass(300);
    await leaveAndReturn();
    await pass(2_000);
    expect(photos()).toBe(1);

    takePhoto();
    await pass(300);
    await restart();
    await pass(2_000);
    expect(photos()).toBe(2);
  },
);

test("a driver hears that the phone has no room for the photo that was left", async () => {
  const { pass, phone, restart, takePhoto } = await openForm("deliver");
  takePhoto();
  await pass(300);
  // The disk fills up after the shot but before `load` runs, so the failure belongs to a form that
  // is already gone.
  phone.setDiskFull(true);
  await restart();
  await pass(2_000);
  screen.getByText("Not saved · free up space and retry");
});
