/*
 * Draws the icon of a driver's shortcut. A table holds the shapes for each action, and the
 * component puts the chosen ones into a glyph of fixed size and stroke, so the caller picks only
 * the action and the colour.
 */
import { type ReactNode } from "react";
import { Circle, Path } from "react-native-svg";
import { Glyph } from "../../../ui/theme/glyph";

export type DriverAction = "map" | "call" | "whatsapp" | "details" | "collapse";

const HANDSET =
  "M6 3.5h3l1.5 4.5-2 1.5a11 11 0 0 0 6 6l1.5-2 4.5 1.5v3a2 2 0 0 1-2.2 2A16.3 16.3 0 0 1 4 5.7a2 2 0 0 1 2-2.2z";

/**
 * These elements are made once, when the module loads, and shared by the icons, so they can't
 * depend on a prop such as the colour, which goes to the glyph around them.
 */
const SHAPES: Record<DriverAction, ReactNode> = {
  map: (
    <>
      <Path d="M12 21.5s7-6.3 7-11.5a7 7 0 1 0-14 0c0 5.2 7 11.5 7 11.5z" />
      <Circle cx={12} cy={10} r={2.6} />
    </>
  ),
  call: <Path d={HANDSET} />,
  whatsapp: (
    <>
      <Path d="M3 21l1.4-4.6A9 9 0 1 1 8 19.8z" />
      <Path d="M9.2 7.8h1.3l.8 2.1-1 .9a5 5 0 0 0 2.8 2.8l.9-1 2.1.8v1.3a1 1 0 0 1-1.1 1A7.4 7.4 0 0 1 8.2 8.9a1 1 0 0 1 1-1.1z" />
    </>
  ),
  details: (
    <>
      <Circle cx={12} cy={12} r={9} />
      <Path d="M12 11v5.5M12 7.5v.01" />
    </>
  ),
  collapse: (
    <>
      <Circle cx={12} cy={12} r={9} />
      <Path d="M8 12h8" />
    </>
  ),
};

/** The drawing on a shortcut, which itself says what it does. */
export function DriverActionIcon({ name, color }: { name: DriverAction; color: string }) {
  return (
    <Glyph size={26} color={color} strokeWidth={1.8}>
      {SHAPES[name]}
    </Glyph>
  );
}
