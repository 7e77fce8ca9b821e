import { useEffect, useState } from "react";
import { View, type ViewProps } from "react-native";
import { phone } from "../device/phone";
import { DOUBLE_TAP_MS } from "../driver/double-tap";

interface TapShieldProps extends ViewProps {
  /** Names what stands here: with another name it takes no touch at first once more. */
  topic?: string;
}

/** Takes no touch at first: the second of two quick taps was meant for what stood here before. */
export function TapShield({ topic = "", style, ...props }: TapShieldProps) {
  const [opened, setOpened] = useState<string | null>(null);
  useEffect(() => phone.clock.after(DOUBLE_TAP_MS, () => setOpened(topic)), [topic]);
  return <View {...props} style={[style, opened !== topic && { pointerEvents: "none" }]} />;
}
