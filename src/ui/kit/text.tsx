import { type TextProps, type TextStyle } from "react-native";
import { written } from "../../i18n/written";
import { TextInAppFont } from "../theme/fonts";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { type FontSize, fontSize, type Weight } from "../theme/tokens";
import { useAdaptedChildren } from "./adapt-text";
import { type Tone, toneColor } from "./tone";

interface KitTextProps extends TextProps {
  tone?: Tone;
  size?: FontSize;
  weight?: Weight;
  /** Whether screen readers take the text for a heading. Its look only follows the size and the weight. */
  heading?: boolean;
}

/** Text whose numbers are made readable: ASCII digits that keep their order in a right-to-left sentence. */
export function AdaptedText({ children, ...props }: KitTextProps) {
  return <TextAsWritten {...props}>{useAdaptedChildren(children)}</TextAsWritten>;
}

/** A name, an address or a note out of a record: each line in the direction of its own words. */
export function RecordText({ children, ...props }: KitTextProps & { children: string }) {
  return <TextAsWritten {...props}>{written(children)}</TextAsWritten>;
}

/** Text that shows every character as it is given. */
export function TextAsWritten({
  tone = "plain",
  size = "md",
  weight = "400",
  heading = false,
  style,
  ...props
}: KitTextProps) {
  const palette = useTheme();
  const { isRTL } = useI18n();
  const base: TextStyle = {
    color: toneColor(palette, tone),
    fontSize: fontSize[size],
    fontWeight: weight,
    writingDirection: isRTL ? "rtl" : "ltr",
  };
  return <TextInAppFont {...(heading && { role: "heading" })} {...props} style={[base, style]} />;
}
