import { useEffect, useState } from "react";
import { View, type ViewProps } from "react-native";
import { phone } from "../../device/phone";
import { DOUBLE_TAP_MS } from "../double-tap";
import { useClosedModals } from "./closed-modals";

interface TapShieldProps extends ViewProps {
  /** Names what stands here: with another name it takes no touch at first once more. */
  topic?: string;
}

/** Takes no touch while the second of two quick taps may be meant for what stood here before. */
export function TapShield({ topic, style, ...props }: TapShieldProps) {
  return <View {...props} style={[style, useTapShield(topic) && { pointerEvents: "none" }]} />;
}

/** True at first, and again with another topic or once something above the page has closed. */
export function useTapShield(topic = ""): boolean {
  const current = `${useClosedModals()} ${topic}`;
  const [opened, setOpened] = useState<string | null>(null);
  useEffect(() => phone.clock.after(DOUBLE_TAP_MS, () => setOpened(current)), [current]);
  return opened !== current;
}
