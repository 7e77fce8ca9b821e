import { type ReactNode, useContext, useLayoutEffect } from "react";
import { Modal, StyleSheet, View } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { useTheme } from "../theme/theme";
import { WholeScreen } from "../theme/whole-screen";
import { useCountedModal } from "./closed-modals";
import { useCrashCountdownActive } from "./crash-priority";
import { PageInSight } from "./steady-scroll";
import { TapShield } from "./tap-shield";

interface BottomModalProps {
  visible: boolean;
  /** Read out when the modal opens. */
  title: string;
  /** Called by the system's way back. */
  onClose(): void;
  /** How dark the screen behind becomes. */
  dim: number;
  children: ReactNode;
}

/**
 * Content at the bottom of the screen, over a darkened page. It gives way to the question after a possible accident.
 */
export function BottomModal({ visible, title, onClose, dim, children }: BottomModalProps) {
  const palette = useTheme();
  const countdown = useCrashCountdownActive();
  const open = visible && !countdown;
  useCountedModal(open);
  const page = useContext(PageInSight);
  useLayoutEffect(() => (open ? page?.cover() : undefined), [open, page]);
  if (!open) return null;
  return (
    <Modal
      aria-label={title}
      transparent
      animationType="fade"
      onRequestClose={onClose}
      statusBarTranslucent
      navigationBarTranslucent
    >
      <SafeAreaProvider>
        <View style={[styles.backdrop, { opacity: dim }]} />
        <WholeScreen barColors={{ bottom: palette.surface }}>
          <TapShield style={styles.bottom}>
            <PageInSight value={null}>{children}</PageInSight>
          </TapShield>
        </WholeScreen>
      </SafeAreaProvider>
    </Modal>
  );
}

const styles = StyleSheet.create({
  backdrop: { position: "absolute", top: 0, bottom: 0, left: 0, right: 0, backgroundColor: "#000000" },
  bottom: { flex: 1, justifyContent: "flex-end" },
});
