/*
 * Checks the kit by what a user or a screen reader meets: text, roles, labels, states and
 * paddings. Each test awaits `renderForDriver` with its own elements before it asks `screen` for
 * anything. A bare `getBy…` call is a check in itself, since it throws unless exactly one element
 * matches.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { useState } from "react";
import { doubleTapTime, isReadOut, paddingsAround, phoneFrame, renderForDriver } from "../testing/render";
import {
  AdaptedText,
  BottomModal,
  Button,
  Field,
  LargeButton,
  LinkButton,
  Notice,
  SteadyScroll,
  Toggle,
  ToneChip,
} from ".";

test("numbers keep their order in an Arabic sentence, also when they come in pieces", async () => {
  await renderForDriver(
    <AdaptedText>
      الحمولة {3}/{12}
    </AdaptedText>,
    { locale: "ar" },
  );
  // JSX hands the sentence over in pieces: the words, 3, a slash and 12. One pair of isolate marks
  // (U+2066 and U+2069) must enclose the joined "3/12"; a pair around each number would let the
  // two change places.
  screen.getByText("الحمولة \u20663/12\u2069");
});

test("an English text gets ASCII digits and nothing else", async () => {
  await renderForDriver(<ToneChip>٣ stops</ToneChip>);
  // The query compares the whole text, so isolate marks around the 3 would fail it.
  screen.getByText("3 stops");
});

test("danger is an alert; other notices wait their turn", async () => {
  await renderForDriver(
    <>
      <Notice tone="danger">Not saved</Notice>
      <Notice>No signal</Notice>
    </>,
  );
  // Comparing the type with "View" keeps to host elements, so that a component passing the same
  // role down is not counted a second time.
  const alerts = screen.root.findAll(({ props, type }) => String(type) === "View" && props.role === "alert");
  expect(alerts).toHaveLength(1);
  expect(alerts[0]).toHaveTextContent("Not saved");
});

test("a message is read out without its link", async () => {
  const loadCheck = { label: "Load check", onPress: jest.fn() };
  await renderForDriver(<Notice action={loadCheck}>Not loaded: 2</Notice>);
  expect(isReadOut(screen.getByText("Not loaded: 2"))).toBe(true);
  expect(isReadOut(screen.getByText("Load check"))).toBe(false);
});

test("what is busy or disabled takes no taps", async () => {
  const onPress = jest.fn();
  await renderForDriver(
    <>
      <LargeButton title="Depart" busy onPress={onPress} />
      <LinkButton title="Skip" disabled onPress={onPress} />
    </>,
  );
  fireEvent.press(screen.getByRole("button", { name: "Depart", disabled: true, busy: true }));
  fireEvent.press(screen.getByRole("button", { name: "Skip", disabled: true }));
  expect(onPress).not.toHaveBeenCalled();
});

test("a button has a name of its own, since Android keeps what it was called while busy", async () => {
  await renderForDriver(
    <>
      <Button title="Refresh" onPress={jest.fn()} />
      <LargeButton title="Depart" onPress={jest.fn()} />
      <LinkButton title="Skip" onPress={jest.fn()} />
    </>,
  );
  screen.getByLabelText("Refresh");
  screen.getByLabelText("Depart");
  screen.getByLabelText("Skip");
});

test("a required field says so to everybody", async () => {
  await renderForDriver(<Field label="Name" value="" onChangeText={jest.fn()} required />);
  screen.getByLabelText("Name (required)");
});

test("a toggle changes with a tap, and a double tap doesn't change it back", async () => {
  function OfficeWall() {
    const [value, setValue] = useState(true);
    return <Toggle label="Office wall" value={value} onChange={setValue} />;
  }
  await renderForDriver(<OfficeWall />);
  await doubleTapTime();
  // A function, so that each use looks the checkbox up again and sees the state after the latest
  // render.
  const toggle = () => screen.getByRole("checkbox", { name: "Office wall" });
  fireEvent.press(toggle());
  // The first tap turns true into false. If this one counted too, the value would be true again
  // and the check below would fail.
  fireEvent.press(toggle());
  expect(toggle()).not.toBeChecked();
});

test("what rises from the bottom stands clear of the phone's bars from its first frame", async () => {
  await renderForDriver(
    <BottomModal visible title="Help" onClose={jest.fn()} dim={0.5}>
      <AdaptedText>Call dispatch</AdaptedText>
    </BottomModal>,
  );
  const { top, bottom } = phoneFrame.insets;
  expect(paddingsAround(screen.getByText("Call dispatch"))).toEqual({ above: top, below: bottom });
});

test("a page takes no notice of touches in a sheet over it, which React Native gives to the page as well", async () => {
  await renderForDriver(
    <SteadyScroll>
      <BottomModal visible title="Help" onClose={jest.fn()} dim={0.5}>
        <AdaptedText>Call dispatch</AdaptedText>
      </BottomModal>
    </SteadyScroll>,
  );
  // `fireEvent` climbs from the text to an element with this handler and gives back the handler's
  // result. False means the touch was not claimed; with no handler at all the result would be
  // undefined, and the test would fail as well.
  const touch = fireEvent(screen.getByText("Call dispatch"), "startShouldSetResponderCapture", {
    target: {},
  });
  // A page that takes notice measures where it was touched, and fails, since nothing has a place in this test.
  expect(touch).toBe(false);
});
