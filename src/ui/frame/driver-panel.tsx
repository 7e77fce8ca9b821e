import { type ReactNode } from "react";
import { ScrollView, StyleSheet, type ViewProps } from "react-native";
import { AdaptedText, BottomModal, LinkButton } from "../kit";
import { useT } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { radius, spacing } from "../theme/tokens";

interface DriverPanelProps extends Pick<ViewProps, "accessibilityViewIsModal"> {
  title: string;
  close(): void;
  children: ReactNode;
}

/** A panel at the bottom of a driver screen, over the screen's content. */
export function DriverPanel({ title, close, children, ...accessibility }: DriverPanelProps) {
  const palette = useTheme();
  const t = useT();
  return (
    <BottomModal visible title={title} onClose={close} dim={0.45}>
      <ScrollView
        {...accessibility}
        style={[styles.panel, { backgroundColor: palette.surface }]}
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
      >
        <AdaptedText heading size="lg" weight="700">
          {title}
        </AdaptedText>
        {children}
        <LinkButton title={t("common.close")} onPress={close} />
      </ScrollView>
    </BottomModal>
  );
}

const styles = StyleSheet.create({
  panel: { flexGrow: 0, borderTopLeftRadius: radius.lg, borderTopRightRadius: radius.lg },
  content: { gap: spacing.md, padding: spacing.md, paddingTop: spacing.lg },
});
