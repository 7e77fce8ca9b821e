/*
 * Drives the pad with made-up touches and checks what it reports and draws. `show` renders it with
 * mock callbacks and gives it a size of 200 by 100; `update` then plays the form that hands a
 * value back. Touches carry both page and pad positions, because the pad starts from one and
 * measures movement by the other.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { Path } from "react-native-svg";
import { renderForDriver } from "../../../ui/testing/render";
import { SignaturePad } from "./signature-pad";

/** A finger on the pad, whose corner lies at 100, 300 on the screen. */
const finger = (x: number, y: number, identifier = "0") => ({
  identifier,
  pageX: 100 + x,
  pageY: 300 + y,
  locationX: x,
  locationY: y,
});
/** What the phone tells of several fingers: the place of the last one, and a list of all. */
const touch = (...fingers: ReturnType<typeof finger>[]) => ({
  nativeEvent: { ...fingers.at(-1), changedTouches: fingers },
});

const pad = () => screen.getByLabelText("Signature");
const paths = () => screen.UNSAFE_queryAllByType(Path);

async function show() {
  const onChange = jest.fn();
  const onDrawing = jest.fn();
  const element = (more = {}) => (
    <SignaturePad
      {...{ label: "Signature", hint: "Sign here", status: "To do", value: null, onChange, onDrawing }}
      {...more}
    />
  );
  const { update } = await renderForDriver(element());
  // Nothing lays out the view in a test, so its size is told by hand; without a width the pad
  // would show no stored value.
  fireEvent(pad(), "layout", { nativeEvent: { layout: { x: 0, y: 0, width: 200, height: 100 } } });
  return { onChange, onDrawing, update: (more: object) => update(element(more)) };
}

test("a signature is reported when the finger is lifted, and cleared by the form", async () => {
  const { onChange, onDrawing, update } = await show();
  const palm = finger(90, 90, "1");
  fireEvent(pad(), "responderGrant", touch(finger(10, 10)));
  fireEvent(pad(), "responderMove", touch(finger(50, 10)));
  // The palm has another identifier than the drawing finger, so this move adds no point. In the
  // next one the event's own place is the palm's, and the finger is found in the list.
  fireEvent(pad(), "responderMove", touch(palm));
  fireEvent(pad(), "responderMove", touch(finger(90, 10), palm));
  // Past the edge of the pad, where the phone counts `locationX` from another view.
  fireEvent(pad(), "responderMove", touch({ ...finger(260, 10), locationX: 3 }));
  expect(onChange).not.toHaveBeenCalled();
  fireEvent(pad(), "responderRelease", touch(finger(260, 10)));

  // Both axes count in thousandths of the pad's width, so 50 of 200 becomes 250. The finger at 260
  // is held to the edge at 200, which gives 1000.
  const signature = [
    [
      [50, 50],
      [250, 50],
      [450, 50],
      [1000, 50],
    ],
  ];
  expect(onChange.mock.calls).toEqual([[signature]]);
  expect(onDrawing.mock.calls).toEqual([[true], [false]]);
  expect(paths()).toHaveLength(1);

  // The form returns the very array that was reported, so the strokes stay as drawn, in the pad's
  // units.
  update({ value: onChange.mock.calls[0][0] });
  expect(paths()[0]!.props.d).toBe("M10 10L50 10L90 10L200 10");
  update({ value: null });
  expect(paths()).toHaveLength(0);
});

test("a pad that is switched off shows its signature and takes no finger", async () => {
  const { update } = await show();
  const stored = [
    [
      [0, 0],
      [500, 250],
      [1000, 500],
    ],
  ];
  update({ disabled: true, value: stored });
  expect(paths()[0]!.props.d).toBe("M0 0L100 50L200 100");
  expect(pad().props.onStartShouldSetResponder()).toBe(false);
});
