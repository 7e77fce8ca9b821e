import { View, type ViewProps } from "react-native";

interface SpokenProps extends ViewProps {
  /** Whether new content interrupts what the screen reader is reading. */
  urgent?: boolean;
}

/** Has the screen reader read out whatever appears or changes inside. */
export function Spoken({ urgent = false, ...props }: SpokenProps) {
  return (
    <View
      {...props}
      // Without this, Android would take the content out of the view, and nothing inside the view would ever change.
      collapsable={false}
      role={urgent ? "alert" : undefined}
      aria-live={urgent ? "assertive" : "polite"}
    />
  );
}
