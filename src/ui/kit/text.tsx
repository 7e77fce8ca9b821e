import { type ReactNode } from "react";
import { type StyleProp, type TextStyle } from "react-native";
import { AppText } from "../theme/fonts";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { type FontSize, fontSize, type Weight } from "../theme/tokens";
import { useDisplayChildren } from "./display-text";
import { type Tone, toneColor } from "./tone";

interface TProps {
  children?: ReactNode;
  tone?: Tone;
  size?: FontSize;
  weight?: Weight;
  style?: StyleProp<TextStyle>;
  numberOfLines?: number;
  selectable?: boolean;
  heading?: boolean;
  accessibilityLanguage?: string;
}

export function T({
  children,
  tone = "plain",
  size = "md",
  weight = "400",
  style,
  heading = false,
  ...props
}: TProps) {
  const palette = useTheme();
  const { isRTL } = useI18n();
  const base: TextStyle = {
    color: toneColor(palette, tone),
    fontSize: fontSize[size],
    fontWeight: weight,
    writingDirection: isRTL ? "rtl" : "ltr",
  };
  return (
    <AppText {...props} {...(heading && { role: "heading" })} style={[base, style]}>
      {useDisplayChildren(children)}
    </AppText>
  );
}
