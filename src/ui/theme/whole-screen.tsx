import { useSafeAreaInsets } from "react-native-safe-area-context";
import { DirectedView, type DirectedViewProps } from "./directed-view";

interface WholeScreenProps extends DirectedViewProps {
  /** Where it keeps clear of the phone's bars. */
  edges?: readonly ("top" | "bottom")[];
}

const BOTH = ["top", "bottom"] as const;

/**
 * Fills the screen between the phone's bars, from its first frame on: `SafeAreaView` learns their heights late, and
 * what it holds would begin below them and jump.
 */
export function WholeScreen({ edges = BOTH, style, ...props }: WholeScreenProps) {
  const { top, bottom } = useSafeAreaInsets();
  const margins = {
    paddingTop: edges.includes("top") ? top : 0,
    paddingBottom: edges.includes("bottom") ? bottom : 0,
  };
  return <DirectedView {...props} style={[{ flex: 1 }, style, margins]} />;
}
