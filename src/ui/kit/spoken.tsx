import { type ComponentRef, type Ref } from "react";
import { View, type ViewProps } from "react-native";

interface SpokenProps extends ViewProps {
  ref?: Ref<ComponentRef<typeof View>>;
  /** Interrupts what is being read. */
  urgent?: boolean;
}

/** What appears or changes in it is read out by itself. */
export function Spoken({ urgent = false, ...props }: SpokenProps) {
  return (
    <View
      {...props}
      // Else Android would put the content beside the view, in which nothing would then ever change.
      collapsable={false}
      role={urgent ? "alert" : undefined}
      aria-live={urgent ? "assertive" : "polite"}
    />
  );
}
