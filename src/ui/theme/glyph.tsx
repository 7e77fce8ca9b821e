import { type ReactNode } from "react";
import { View } from "react-native";
import Svg from "react-native-svg";

interface GlyphProps {
  /** Width and height on the screen. */
  size: number;
  color: string;
  strokeWidth?: number;
  /** Shapes in a square of 24 units, outlined in the colour. */
  children: ReactNode;
}

/** A small drawing beside a text that says the same, so screen readers pass over it. */
export function Glyph({ size, color, strokeWidth = 2, children }: GlyphProps) {
  return (
    <View aria-hidden>
      <Svg
        width={size}
        height={size}
        viewBox="0 0 24 24"
        fill="none"
        stroke={color}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      >
        {children}
      </Svg>
    </View>
  );
}
