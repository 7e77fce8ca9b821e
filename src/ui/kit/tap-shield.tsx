import { useEffect, useRef, useState } from "react";
import { type GestureResponderEvent, StyleSheet, View, type ViewProps } from "react-native";
import { systemClock } from "../../device/clock";
import { DOUBLE_TAP_MS } from "../double-tap";
import { minTouchTarget } from "../theme/tokens";
import { useClosedModals } from "./closed-modals";

interface TapShieldProps extends ViewProps {
  /** Names what stands here: with another name it takes no touch at first once more. */
  topic?: string;
  /** Who calls for help taps fast: it opens after its time, however often it is hit. */
  urgent?: boolean;
}

/** Takes no touch while one of several quick taps may be meant for what stood here before. */
export function TapShield({ topic, urgent, style, ...props }: TapShieldProps) {
  const shield = useTapShield(topic, urgent);
  // Android makes no view for a box that only lays out: without `collapsable` this one would come and go with the
  // shield, and take all that is in it off the screen each time, open sheets and the keyboard too.
  return <View {...props} {...shield} collapsable={false} style={[style, shield && styles.shut]} />;
}

type Shield = Pick<ViewProps, "onTouchStart" | "onTouchMove">;

/**
 * What a view does with touches at first, and again with another topic or once something above the page has closed;
 * null once it is open. An impatient finger taps on where it was when the page changed, and starts the time anew with
 * each tap. One that comes from elsewhere means what it hits.
 */
export function useTapShield(topic = "", urgent = false): Shield | null {
  const current = `${useClosedModals()} ${topic}`;
  const [opened, setOpened] = useState<string | null>(null);
  const [taps, setTaps] = useState(0);
  const cause = useRef<Place | null>(null);
  const start = useRef<Place | null>(null);
  useEffect(() => void (cause.current = lastTouch), [current]);
  useEffect(() => systemClock.after(DOUBLE_TAP_MS, () => setOpened(current)), [current, taps]);
  if (opened === current) return null;
  if (urgent) return {};
  return {
    onTouchStart: (event) => {
      ignoreTouch(event);
      start.current = placeOf(event);
      if (!isElsewhere(start.current, cause.current)) setTaps((count) => count + 1);
    },
    // Who scrolls has seen what is new.
    onTouchMove: (event) => {
      if (isElsewhere(placeOf(event), start.current)) setOpened(current);
    },
  };
}

interface Place {
  x: number;
  y: number;
}

let lastTouch: Place | null = null;
let ignored: object | null = null;

/** For the whole app's touches: shields need to know which of them made a page change. */
export function noteTouch(event: GestureResponderEvent): void {
  if (event.nativeEvent !== ignored) lastTouch = placeOf(event);
}

/** For a touch that makes no page change, before the app notes it. */
export function ignoreTouch({ nativeEvent }: GestureResponderEvent): void {
  ignored = nativeEvent;
}

function placeOf({ nativeEvent }: GestureResponderEvent): Place | null {
  const [touch] = nativeEvent.touches;
  return touch ? { x: touch.pageX, y: touch.pageY } : null;
}

function isElsewhere(place: Place | null, before: Place | null): boolean {
  if (!place || !before) return true;
  return Math.hypot(place.x - before.x, place.y - before.y) > minTouchTarget;
}

const styles = StyleSheet.create({ shut: { pointerEvents: "box-only" } });
