/*
 * Tests `useLoadSteps` without the loading page, through a small component with two buttons and a
 * banner. Each test supplies its own `enqueue`, which is where a step leaves the hook, and either
 * makes it fail or looks at what it was given. The router is real because the hook asks whether
 * its page has the focus.
 */
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import { phone } from "../../../device/phone";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { type DriverRuntime } from "../../../driver/runtime";
import { LargeButton } from "../../../ui/kit";
import { AppOfDriver } from "../../../ui/testing/render";
import { photoFiles } from "../camera/photos";
import { ErrorBanner } from "../driver-notices";
import { useLoadSteps } from "./use-load-steps";

const RETRY = /^Connect and sync/;
const FREE_SPACE = /free up space/;

const [first, second] = [stop(1), stop(2)];
/**
 * The loading order is the reverse of the stops' order, so the photo below is of the stop that is
 * loaded last.
 */
const loading = trip({ stops: [first, second], loadOrder: [second.id, first.id] });

function Load({ runtime }: { runtime: DriverRuntime }) {
  const { go, photograph, message } = useLoadSteps(runtime, loading);
  return (
    <>
      {message && <ErrorBanner message={message} />}
      <LargeButton title="Photograph" onPress={() => void photograph(first)} />
      <LargeButton title="Go" onPress={() => void go("")} />
    </>
  );
}

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

async function open(enqueue: DriverRuntime["enqueue"]) {
  // Holds just what these tests need from a runtime. `newId` gives the same id each time, which
  // lets the last test name the photo's id in advance.
  const runtime = { subject: "driver", newId: () => id(60), enqueue } as unknown as DriverRuntime;
  const page = renderRouter({
    index: () => (
      <AppOfDriver>
        <Load runtime={runtime} />
      </AppOfDriver>
    ),
  });
  await pass(50);
  return page;
}

test.each([
  ["database or disk is full", [RETRY, FREE_SPACE]],
  ["The phone database is not open", [RETRY]],
])("a departure that can't be stored (%s) says what helps", async (error, lines) => {
  await open(() => Promise.reject(new Error(error)));
  fireEvent.press(screen.getByRole("button", { name: "Go" }));
  await pass(10_000);
  // The filter keeps the lines that are on screen, so a line too many fails as well: a database
  // that isn't open must not lead to advice about free space.
  expect([RETRY, FREE_SPACE].filter((line) => screen.queryByText(line))).toEqual(lines);
});

test("a photo that was taken while Android ended the app is recorded when the driver comes back", async () => {
  const simulated = createSimulatedPhone();
  // The app reads the shared `phone`, so the simulated camera's members are copied into the one it
  // has.
  Object.assign(phone.camera, simulated.restart().camera);
  jest.spyOn(photoFiles, "storePhoto").mockResolvedValue({ uri: "file:///stored.jpg", bytes: 900 });
  const enqueue = jest.fn(async () => undefined);
  simulated.camera.endsApp = true;
  const { unmount } = await open(enqueue);
  fireEvent.press(screen.getByRole("button", { name: "Photograph" }));
  await pass(10_000);
  // The picture was taken, but its step ended with the app, so nothing may be stored yet.
  expect(enqueue).not.toHaveBeenCalled();

  // Mounting the page afresh stands for the driver's return, and it's the mount that looks for a
  // left photo.
  unmount();
  await open(enqueue);
  await pass(10_000);
  const place = { tripId: loading.id, stopId: first.id };
  expect(enqueue.mock.calls).toMatchObject([
    [
      {
        photos: [{ photo: { ...place, uri: "file:///stored.jpg", stage: "loading" } }],
        events: [{ body: { ...place, type: "stop.loaded", photoClientIds: [id(60)] } }],
      },
    ],
  ]);
});
