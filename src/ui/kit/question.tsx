import { type ComponentRef, type ReactNode, useEffect, useRef } from "react";
import { View } from "react-native";
import { accessibility } from "../../device/accessibility";

/** The words of a question, to which the screen reader moves when they appear. */
export function Question({ children }: { children: ReactNode }) {
  const question = useRef<ComponentRef<typeof View>>(null);
  useEffect(() => accessibility.focusOn(question.current), []);
  return (
    <View ref={question} accessible>
      {children}
    </View>
  );
}
