import { useEffect, useRef, useState } from "react";
import { type GestureResponderEvent, StyleSheet, View, type ViewProps } from "react-native";
import { systemClock } from "../../device/clock";
import { DOUBLE_TAP_MS } from "../double-tap";
import { minTouchTarget } from "../theme/tokens";
import { useClosedModals } from "./closed-modals";

interface TapShieldProps extends ViewProps {
  /** Names the content. With another name the shield ignores touches for a moment once more. */
  topic?: string;
  /** Opens the shield after a fixed time, however often it is tapped, since somebody who calls for help taps fast. */
  urgent?: boolean;
}

/**
 * Ignores touches on new content for a moment, since one of several quick taps may be meant for what was there before.
 */
export function TapShield({ topic, urgent, style, ...props }: TapShieldProps) {
  const shield = useTapShield(topic, urgent);
  // `collapsable` keeps this view in place. Android makes no view for a box that only lays out, so this box would come
  // and go with the shield, and take all its content off the screen each time, open sheets and the keyboard too.
  return <View {...props} {...shield} collapsable={false} style={[style, shield && styles.shut]} />;
}

type Shield = Pick<ViewProps, "onTouchStart" | "onTouchMove">;

/**
 * The touch handlers of a view that ignores touches for a moment; null once it takes them. The moment begins when the
 * view appears, with another topic, and when something above the page has closed. It begins anew with each tap where
 * the finger was when the page changed, since an impatient finger goes on tapping there. A tap elsewhere is meant for
 * the new content, so it prolongs nothing.
 */
export function useTapShield(topic = "", urgent = false): Shield | null {
  const current = `${useClosedModals()} ${topic}`;
  const [opened, setOpened] = useState<string | null>(null);
  const [taps, setTaps] = useState(0);
  const placeAtChange = useRef<Place | null>(null);
  const touchStart = useRef<Place | null>(null);
  useEffect(() => void (placeAtChange.current = lastTouch), [current]);
  useEffect(() => systemClock.after(DOUBLE_TAP_MS, () => setOpened(current)), [current, taps]);
  if (opened === current) return null;
  if (urgent) return {};
  return {
    onTouchStart: (event) => {
      ignoreTouch(event);
      touchStart.current = placeOf(event);
      if (!isElsewhere(touchStart.current, placeAtChange.current)) setTaps((count) => count + 1);
    },
    // Ends the moment when the finger moves, since a driver who scrolls has seen the new content.
    onTouchMove: (event) => {
      if (isElsewhere(placeOf(event), touchStart.current)) setOpened(current);
    },
  };
}

interface Place {
  x: number;
  y: number;
}

let lastTouch: Place | null = null;
let ignored: object | null = null;

/** Called with every touch in the app, since shields need to know which touch changed a page. */
export function noteTouch(event: GestureResponderEvent): void {
  if (event.nativeEvent !== ignored) lastTouch = placeOf(event);
}

/** Keeps a touch that changes no page from `noteTouch`, which is called with it afterwards. */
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
