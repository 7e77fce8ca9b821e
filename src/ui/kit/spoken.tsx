import { View, type ViewProps } from "react-native";

interface SpokenProps extends ViewProps {
  /** Whether new content interrupts what the screen reader is reading. */
  urgent?: boolean;
}

/** Has the screen reader read out whatever appears or changes inside. */
export function Spoken({ urgent = false, children, ...props }: SpokenProps) {
  return (
    // Android reads a live region out again whenever it moves inside the view around it. So the outer view moves with
    // the page, and the region lies still in it. Without `collapsable`, React Native would draw neither of the two.
    <View {...props} collapsable={false}>
      <View
        collapsable={false}
        role={urgent ? "alert" : undefined}
        aria-live={urgent ? "assertive" : "polite"}
      >
        {children}
      </View>
    </View>
  );
}
