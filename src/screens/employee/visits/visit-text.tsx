import { type TextProps } from "react-native";
import { DetailText } from "../../../ui/kit/sheets";
import { useTheme } from "../../../ui/theme/theme";
import { fontSize, type Palette } from "../../../ui/theme/tokens";

interface VisitTextProps extends TextProps {
  heading?: boolean;
  color?: keyof Palette;
}

/** Text of the visits tab: names, notes and numbers stand as they were written. */
export function VisitText({ heading = false, color = "text", style, ...props }: VisitTextProps) {
  const palette = useTheme();
  const look = heading && ({ fontSize: fontSize.lg, fontWeight: "700" } as const);
  return (
    <DetailText
      {...(heading && { role: "heading" })}
      {...props}
      style={[{ color: palette[color] }, look, style]}
    />
  );
}
