import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { memo, useEffect, useReducer, useRef, useState } from "react";
import { type GestureResponderEvent, StyleSheet, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { useTheme } from "../../../ui/theme/theme";
import { radius } from "../../../ui/theme/tokens";
import { createSignatureDrawing } from "./signature-drawing";
import { PAD_ASPECT, type PadPoint, type PadSize, type PadStroke, strokePath } from "./strokes";

interface SignaturePadProps {
  label: string;
  hint: string;
  /** Whether there is a signature, in words. */
  status: string;
  value: SignatureStrokes | null;
  /** Called when a finger is lifted. */
  onChange(signature: SignatureStrokes | null): void;
  /** Called when a stroke begins and when it ends, since the screen must not scroll in between. */
  onDrawing?(drawing: boolean): void;
  disabled?: boolean;
}

/** The finger that draws, and where on the pad it came down. */
interface Finger {
  identifier: string;
  pageX: number;
  pageY: number;
  start: PadPoint;
}

export const SignaturePad = memo(function SignaturePad(props: SignaturePadProps) {
  const { label, hint, status, value, onChange, onDrawing, disabled = false } = props;
  const palette = useTheme();
  const [drawing] = useState(createSignatureDrawing);
  const [size, setSize] = useState<PadSize>({ width: 0, height: 0 });
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const finger = useRef<Finger | null>(null);

  useEffect(() => {
    drawing.resize(size);
    drawing.show(value);
    redraw();
  }, [drawing, size, value]);

  const begin = ({ nativeEvent }: GestureResponderEvent) => {
    const { identifier, pageX, pageY, locationX, locationY } = nativeEvent;
    finger.current = { identifier, pageX, pageY, start: { x: locationX, y: locationY } };
    onDrawing?.(true);
    drawing.begin(finger.current.start);
    redraw();
    // "true" keeps the scroll view around the pad from taking the stroke over.
    return true;
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    const drawn = finger.current;
    // The event itself tells only the last finger's place, which may be that of a palm at rest.
    const place = nativeEvent.changedTouches.find(({ identifier }) => identifier === drawn?.identifier);
    if (!drawn || !place) return;
    // Measured from where the finger came down, since outside of the pad `locationX` counts from whatever lies there.
    const x = drawn.start.x + place.pageX - drawn.pageX;
    const y = drawn.start.y + place.pageY - drawn.pageY;
    if (drawing.extend({ x, y })) redraw();
  };
  const end = () => {
    if (!finger.current) return;
    finger.current = null;
    onDrawing?.(false);
    const signature = drawing.end();
    redraw();
    if (signature !== undefined) onChange(signature);
  };

  return (
    <View
      accessible
      role="img"
      aria-label={label}
      accessibilityHint={hint}
      aria-valuetext={status}
      aria-disabled={disabled}
      onLayout={({ nativeEvent }) => {
        const { width, height } = nativeEvent.layout;
        setSize({ width, height });
      }}
      onStartShouldSetResponder={() => !disabled}
      onMoveShouldSetResponder={() => !disabled}
      onResponderTerminationRequest={() => false}
      onResponderGrant={begin}
      onResponderMove={move}
      onResponderRelease={end}
      onResponderTerminate={end}
      style={[
        styles.pad,
        { borderColor: palette.textMuted, backgroundColor: palette.surface },
        disabled && styles.disabled,
      ]}
    >
      <View style={styles.ink}>
        <Svg width="100%" height="100%">
          {drawing.strokes().map((stroke, index) => (
            <Stroke key={index} stroke={stroke} points={stroke.length} color={palette.text} />
          ))}
        </Svg>
      </View>
    </View>
  );
});

interface StrokeProps {
  stroke: PadStroke;
  /** The number of points. The stroke grows in place, so only this number tells that it must be drawn again. */
  points: number;
  color: string;
}

const Stroke = memo(function Stroke({ stroke, color }: StrokeProps) {
  return (
    <Path
      d={strokePath(stroke)}
      fill="none"
      stroke={color}
      strokeWidth={2.5}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  );
});

const BORDER = 2;

const styles = StyleSheet.create({
  pad: {
    width: "100%",
    aspectRatio: PAD_ASPECT,
    borderWidth: BORDER,
    borderStyle: "dashed",
    borderRadius: radius.md,
    overflow: "hidden",
    // Without this line, a finger that signs in a browser would scroll the page.
    touchAction: "none",
  } as object,
  /** Covers the border, too, because the points of a touch are counted from the border's outer edge. */
  ink: {
    position: "absolute",
    top: -BORDER,
    bottom: -BORDER,
    left: -BORDER,
    right: -BORDER,
    pointerEvents: "none",
  },
  disabled: { opacity: 0.45 },
});
