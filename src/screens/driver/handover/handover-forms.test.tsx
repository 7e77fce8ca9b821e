/*
 * Tests both forms inside a router with a hand-made runtime whose enqueue is a mock, so a test
 * decides when and how saving ends. The form is pushed over a home page: a path of "/" afterwards
 * shows that it closed, "/form" that it stayed. Time moves by advancing Jest's timers, which have
 * to be fake ones.
 */
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { router, Stack } from "expo-router";
import { renderRouter } from "expo-router/testing-library";
import { type ReactElement } from "react";
import { Text } from "react-native";
import { driver } from "../../../core";
import { type TakenPicture } from "../../../device/camera";
import { type StopDraft } from "../../../driver/drafts";
import { emptyDeliverForm, OTHER_RECEIVER } from "../../../driver/handover";
import { type DriverRuntime } from "../../../driver/runtime";
import { type DriverSnapshot } from "../../../driver/types";
import { DOUBLE_TAP_MS } from "../../../ui/double-tap";
import { AppOfDriver } from "../../../ui/testing/render";
import { Deliver } from "./deliver";
import { Fail } from "./fail";

/**
 * An arrived stop on a trip in progress can still be closed. The tests share both objects, so none
 * should change them.
 */
const place = stop(1, { status: "arrived" });
const onRoad = trip({ status: "in_progress" });

/**
 * Wrapped in act, so that updates made by timers and promises are rendered before the next check.
 */
const pass = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
/**
 * Throws unless exactly one button matches, so a lookup is a check in itself.
 */
const button = (name: string | RegExp) => screen.getByRole("button", { name });

/** Opens a form over the home screen. The phone's storage answers when the test says so. */
async function open(form: (runtime: DriverRuntime) => ReactElement, draft: Partial<StopDraft> | null = null) {
  const enqueue = jest.fn<Promise<void>, Parameters<DriverRuntime["enqueue"]>>(async () => undefined);
  const drafts = { read: async () => draft, write: async () => undefined, clear: async () => undefined };
  // The cast hides missing members from the type checker: a form that starts to use another part
  // of the runtime fails here only when it runs.
  const runtime = { subject: "driver", newId: () => id(70), enqueue, drafts } as unknown as DriverRuntime;
  const layout = () => (
    <AppOfDriver>
      <Stack />
    </AppOfDriver>
  );
  const { getPathname } = renderRouter(
    { _layout: layout, index: () => <Text>Home</Text>, form: () => form(runtime) },
    { initialUrl: "/" },
  );
  // Home has to be on show before the form is pushed, so that a page lies beneath it.
  await pass(50);
  act(() => router.push("/form"));
  await pass(50);
  return { enqueue, getPathname };
}

test("a delivery takes its photos along, and none can be removed while it is being saved", async () => {
  const shot = { clientId: id(60), uri: "file:///photo.jpg", bytes: 900, capturedAt: null };
  const { enqueue, getPathname } = await open(
    (runtime) => <Deliver runtime={runtime} trip={onRoad} stop={place} />,
    {
      kind: "deliver",
      form: {
        ...emptyDeliverForm(place),
        who: OTHER_RECEIVER,
        otherName: " Abu Saad ",
        noSignature: "receiver_unable_to_sign",
      },
      shots: [shot],
      strokes: null,
    },
  );
  // A promise runs its executor at once, so stored is already the real resolver here. Until it is
  // called, the form stays busy.
  let stored = () => {};
  enqueue.mockReturnValue(new Promise((resolve) => (stored = resolve)));

  // The swipe is exchanged for a button that a test can press. The wait keeps the next press from
  // counting as a double tap.
  fireEvent.press(button("Use buttons instead"));
  await pass(DOUBLE_TAP_MS);
  fireEvent.press(button("Confirm delivery"));
  await pass(50);
  expect(button(/^Remove/)).toBeDisabled();
  expect(enqueue).toHaveBeenCalledTimes(1);
  expect(enqueue.mock.lastCall).toMatchObject([
    {
      photos: [{ photo: { ...shot, stage: "delivery" } }],
      events: [
        { body: { type: "stop.delivered", receiverName: "Abu Saad", photoClientIds: [shot.clientId] } },
      ],
    },
  ]);

  stored();
  await pass(50);
  expect(getPathname()).toBe("/");
});

test("a failure asks for what its reason needs, and stays on show until it is saved", async () => {
  const state = { days: {} } as DriverSnapshot;
  const { enqueue, getPathname } = await open((runtime) => (
    <Fail runtime={runtime} state={state} trip={onRoad} stop={place} />
  ));
  screen.getByText("Choose what happened");
  fireEvent.press(screen.getByRole("radio", { name: "Site closed" }));
  screen.getByText("Photo needed");
  expect(button("Record not delivered")).toBeDisabled();

  // "Refused" needs no photo, so the button works again. The first save is rejected; later ones
  // fall back to the mock's default and succeed.
  fireEvent.press(screen.getByRole("radio", { name: "Refused" }));
  enqueue.mockRejectedValueOnce(new Error("No space left"));
  fireEvent.press(button("Record not delivered"));
  await pass(50);
  screen.getByText("Not saved · free up space and retry");
  expect(getPathname()).toBe("/form");

  fireEvent.press(button("Record not delivered"));
  await pass(50);
  expect(enqueue).toHaveBeenCalledTimes(2);
  expect(getPathname()).toBe("/");
});

test("a photo that was taken while Android ended the app comes back before the next one can be taken", async () => {
  const shot = { clientId: id(60), uri: "file:///photo.jpg", bytes: 900, capturedAt: null };
  // Replaced by the resolver below. Until it is called, the search for a left picture is still
  // running.
  let find = (_left: TakenPicture) => {};
  jest.spyOn(driver.photographer, "leftPicture").mockReturnValue(new Promise((resolve) => (find = resolve)));
  // Calls the form's own keep, so that the shot reaches the draft as a stored one would.
  jest.spyOn(driver.photographer, "keep").mockImplementation(async (_left, { keep }) => {
    await keep(shot);
    return { kind: "shot", shot };
  });
  const takePhoto = jest.spyOn(driver.photographer, "takePhoto").mockReturnValue(new Promise(() => {}));
  await open((runtime) => <Deliver runtime={runtime} trip={onRoad} stop={place} />);
  // Pressed while the search is still running. The camera must not open, as the last line checks.
  fireEvent.press(button(/^(Take|Preparing) photo/));
  find({ id: shot.clientId, uri: "file:///left.jpg", takenAt: 0 });
  await pass(50);
  screen.getByRole("button", { name: "Remove: 1 of 1" });
  expect(takePhoto).not.toHaveBeenCalled();
});
