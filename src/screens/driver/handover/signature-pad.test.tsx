import { fireEvent, screen } from "@testing-library/react-native";
import { Path } from "react-native-svg";
import { renderForDriver } from "../../../ui/testing/render";
import { SignaturePad } from "./signature-pad";

/** A finger that came down 10 units from the pad's corner, which lies at 100, 300 on the screen. */
const touch = (x: number, y: number, identifier = "0") => ({
  nativeEvent: { identifier, pageX: 100 + x, pageY: 300 + y, locationX: x, locationY: y },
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
  fireEvent(pad(), "layout", { nativeEvent: { layout: { x: 0, y: 0, width: 200, height: 100 } } });
  return { onChange, onDrawing, update: (more: object) => update(element(more)) };
}

test("a signature is reported when the finger is lifted, and cleared by the form", async () => {
  const { onChange, onDrawing, update } = await show();
  fireEvent(pad(), "responderGrant", touch(10, 10));
  fireEvent(pad(), "responderMove", touch(50, 10));
  fireEvent(pad(), "responderMove", touch(90, 90, "1"));
  // Past the edge of the pad, where the phone counts `locationX` from another view.
  const outside = touch(260, 10);
  outside.nativeEvent.locationX = 3;
  fireEvent(pad(), "responderMove", outside);
  expect(onChange).not.toHaveBeenCalled();
  fireEvent(pad(), "responderRelease", touch(260, 10));

  const signature = [
    [
      [50, 50],
      [250, 50],
      [1000, 50],
    ],
  ];
  expect(onChange.mock.calls).toEqual([[signature]]);
  expect(onDrawing.mock.calls).toEqual([[true], [false]]);
  expect(paths()).toHaveLength(1);

  update({ value: onChange.mock.calls[0][0] });
  expect(paths()[0]!.props.d).toBe("M10 10L50 10L200 10");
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
