import { useEffect, useState } from "react";
import { View, type ViewProps } from "react-native";
import { phone } from "../device/phone";
import { DOUBLE_TAP_MS } from "../driver/double-tap";

/** Takes no touch at first: the second of two quick taps was meant for what stood here before. */
export function TapShield({ style, ...props }: ViewProps) {
  const [shielded, setShielded] = useState(true);
  useEffect(() => phone.clock.after(DOUBLE_TAP_MS, () => setShielded(false)), []);
  return <View {...props} style={[style, shielded && { pointerEvents: "none" }]} />;
}
