/*
 * Presses a small form in a real router stack to see when `useFailureSubmission` queues a delivery
 * and when it drops it. The position lookup stays pending until a test calls `foundPosition`,
 * which leaves room to navigate in the middle of a save.
 */
import { router, Stack } from "expo-router";
import { act, fireEvent, renderRouter, screen } from "expo-router/testing-library";
import { Pressable, Text } from "react-native";
import { useFailureSubmission } from "./use-failure-submission";

/** Where the phone looks for its position, until the test says that it has found it. */
let foundPosition = () => {};
const queued: string[] = [];

function Form() {
  const { phase, busy, submit } = useFailureSubmission("driver", "trip", "stop");
  const save = () =>
    submit({
      // Replaced at each lookup, so `foundPosition` ends the latest save; a null position doesn't
      // keep the delivery from being queued.
      locate: () => new Promise<null>((resolve) => (foundPosition = () => resolve(null))),
      enqueue: async () => void queued.push("delivery"),
      clearDraft: async () => undefined,
      home: () => router.dismissAll(),
      onError: () => undefined,
    });
  return (
    <Pressable role="button" onPress={() => void save()}>
      <Text>{`${phase}${busy ? ", busy" : ""}`}</Text>
    </Pressable>
  );
}

const open = () => {
  // Shared by the tests, so it starts empty each time.
  queued.length = 0;
  const { getPathname } = renderRouter(
    { _layout: () => <Stack />, index: () => <Text>Home</Text>, form: Form, other: () => <Text>Other</Text> },
    { initialUrl: "/" },
  );
  // Pushed over the home screen, so that `back` and `dismissAll` have somewhere to return to.
  act(() => router.push("/form"));
  return getPathname;
};
const settle = () => act(async () => undefined);

test("a saved stop leads home", async () => {
  const path = open();
  fireEvent.press(screen.getByText("idle"));
  screen.getByText("saving, busy");
  foundPosition();
  await settle();
  expect(queued).toEqual(["delivery"]);
  expect(path()).toBe("/");
});

test("another screen over the form calls the save off, and the form can save again", async () => {
  const path = open();
  fireEvent.press(screen.getByText("idle"));
  act(() => router.push("/other"));
  foundPosition();
  await settle();
  expect(queued).toEqual([]);
  expect(path()).toBe("/other");
  act(() => router.back());
  fireEvent.press(screen.getByText("idle"));
  screen.getByText("saving, busy");
  // This time the form itself is removed while it saves, not just covered.
  act(() => router.back());
  foundPosition();
  await settle();
  expect(queued).toEqual([]);
});
