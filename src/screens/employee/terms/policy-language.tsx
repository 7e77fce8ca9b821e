import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { createContext, useContext } from "react";
import { type TextProps } from "react-native";
import { TextAsWritten } from "../../../ui/kit";

/** The language in which the terms are being read, whatever the app's own. */
export const PolicyLanguage = createContext<Locale>("ar");

/** The kit's text, read and written in that language. */
export function TextInPolicyLanguage({ style, ...props }: TextProps) {
  const language = useContext(PolicyLanguage);
  const direction = { writingDirection: language === "ar" ? "rtl" : "ltr" } as const;
  return <TextAsWritten accessibilityLanguage={language} {...props} style={[direction, style]} />;
}
