import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { createContext, useContext } from "react";
import { type TextProps } from "react-native";
import { DetailText } from "../../../ui/kit/sheets";

/** The language in which the terms are being read, whatever the app's own. */
export const PolicyLanguage = createContext<Locale>("ar");

export function Words({ style, ...props }: TextProps) {
  const language = useContext(PolicyLanguage);
  const direction = { writingDirection: language === "ar" ? "rtl" : "ltr" } as const;
  return <DetailText accessibilityLanguage={language} {...props} style={[direction, style]} />;
}
