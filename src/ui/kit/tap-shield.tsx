import { useEffect, useRef, useState } from "react";
import { type GestureResponderEvent, StyleSheet, View, type ViewProps } from "react-native";
import { phone } from "../../device/phone";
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
  return <View {...props} {...shield} style={[style, shield && styles.shut]} />;
}

type Shield = Pick<ViewProps, "onTouchStart" | "onTouchMove">;

/**
 * What a view does with touches at first, and again with another topic or once something above the page has closed;
 * null once it is open. Each tap starts its time anew, since an impatient finger taps on until something happens.
 */
export function useTapShield(topic = "", urgent = false): Shield | null {
  const current = `${useClosedModals()} ${topic}`;
  const [opened, setOpened] = useState<string | null>(null);
  const [taps, setTaps] = useState(0);
  const start = useRef(0);
  useEffect(() => phone.clock.after(DOUBLE_TAP_MS, () => setOpened(current)), [current, taps]);
  if (opened === current) return null;
  if (urgent) return {};
  return {
    onTouchStart: (event) => {
      start.current = heightOf(event);
      setTaps((count) => count + 1);
    },
    // Who scrolls has seen what is new.
    onTouchMove: (event) => {
      if (Math.abs(heightOf(event) - start.current) > minTouchTarget / 2) setOpened(current);
    },
  };
}

const heightOf = ({ nativeEvent }: GestureResponderEvent) => nativeEvent.touches[0]?.pageY ?? 0;

const styles = StyleSheet.create({ shut: { pointerEvents: "box-only" } });
