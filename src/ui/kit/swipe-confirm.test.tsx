/*
 * Drives `SwipeConfirm` by made-up touch events and checks when it calls `onConfirm`, and how it
 * behaves until the returned promise ends. `showTrack` renders the control and returns a function
 * that plays one whole swipe: grant, the given moves, release. Promises that the tests settle by
 * hand keep the control busy for as long as a test needs.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { doubleTapTime, renderForDriver } from "../testing/render";
import { SwipeConfirm } from "./swipe-confirm";

const touch = (pageX: number, { pageY = 0, fingers = 1 } = {}) => ({
  nativeEvent: { pageX, pageY, identifier: "1", touches: Array(fingers).fill({}) },
});

async function showTrack(onConfirm: () => unknown, locale: "en" | "ar" = "en") {
  await renderForDriver(<SwipeConfirm title="End shift" swipeLabel="Swipe" onConfirm={onConfirm} />, {
    locale,
  });
  const knob = () => screen.getByTestId("swipe-knob", { includeHiddenElements: true });
  // Nothing is laid out in a test, so the track has to be told its width.
  fireEvent(screen.getByTestId("swipe-track"), "layout", { nativeEvent: { layout: { width: 300 } } });
  return (...moves: ReturnType<typeof touch>[]) =>
    act(async () => {
      fireEvent(knob(), "responderGrant", touch(0));
      for (const move of moves) fireEvent(knob(), "responderMove", move);
      // The finger lifts where the last move left it, and no touches remain.
      fireEvent(knob(), "responderRelease", { nativeEvent: { ...moves.at(-1)?.nativeEvent, touches: [] } });
    });
}

test("confirms once the knob is drawn across, in the direction of reading", async () => {
  const onConfirm = jest.fn();
  const swipe = await showTrack(onConfirm, "ar");
  // Arabic reads from right to left, so a move to the right leads away from the end.
  await swipe(touch(220));
  expect(onConfirm).not.toHaveBeenCalled();
  await swipe(touch(-100), touch(-220));
  expect(onConfirm).toHaveBeenCalledTimes(1);
});

test.each([
  ["a second finger", touch(100, { fingers: 2 })],
  ["a finger that strays", touch(100, { pageY: 57 })],
])("%s ends the swipe for good", async (_what, mistake) => {
  const onConfirm = jest.fn();
  const swipe = await showTrack(onConfirm);
  // The second move would be far enough on its own, as the other tests show, but it belongs to the
  // same touch as the mistake.
  await swipe(mistake, touch(220));
  expect(onConfirm).not.toHaveBeenCalled();
});

test("the page around the track doesn't take over the thumb when it strays up or down", async () => {
  await showTrack(jest.fn());
  const knob = screen.getByTestId("swipe-knob", { includeHiddenElements: true });
  // `fireEvent` returns what the handler returned. On Android, true keeps native parents such as a
  // scroll view from taking over the touch.
  expect(fireEvent(knob, "responderGrant", touch(0))).toBe(true);
});

test("the knob waits where it was let go until what was confirmed is over", async () => {
  let end = (_value?: unknown) => {};
  const swipe = await showTrack(() => new Promise((resolve) => (end = resolve)));
  const knob = () => screen.getByTestId("swipe-knob", { includeHiddenElements: true });
  await swipe(touch(220));
  // The knob rests at 6, and the finger has moved it by 220.
  expect(knob()).toHaveStyle({ start: 226 });
  expect(screen.getByRole("button", { name: "End shift" })).toBeBusy();
  await act(async () => end());
  expect(knob()).toHaveStyle({ start: 6 });
});

test("a button after the swipe does not confirm twice, and a failure frees the control", async () => {
  let fail = (_error: Error) => {};
  const onConfirm = jest.fn(() => new Promise((_resolve, reject) => (fail = reject)));
  const swipe = await showTrack(onConfirm);
  const confirmByButton = async () => {
    fireEvent.press(screen.getByText("Use buttons instead"));
    await doubleTapTime();
    await act(async () => fireEvent.press(screen.getByRole("button", { name: "End shift" })));
  };
  await swipe(touch(220));
  await confirmByButton();
  // The first promise is still open, so the button's press must not count.
  expect(onConfirm).toHaveBeenCalledTimes(1);
  await act(async () => fail(new Error("no signal")));
  await act(async () => fireEvent.press(screen.getByRole("button", { name: "End shift" })));
  expect(onConfirm).toHaveBeenCalledTimes(2);
});

test("the buttons leave their room behind while the control is busy, so that the knob stays in place", async () => {
  await renderForDriver(<SwipeConfirm busy title="End shift" swipeLabel="Swipe" onConfirm={jest.fn()} />);
  expect(screen.queryByText("Use buttons instead", { includeHiddenElements: false })).toBeNull();
  // `getByText` throws if the text isn't there, so this line is a check by itself.
  screen.getByText("Use buttons instead", { includeHiddenElements: true });
});
