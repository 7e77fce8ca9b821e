/*
 * Lists the workspace links with the mail button below them, and a message if a link couldn't be
 * opened. A press hands the address to the phone; success closes the panel, and failure leaves it
 * open so that the user can read the message and try again. Both the failure flag and the closing
 * belong to the parent.
 */
import { Linking, Pressable, StyleSheet, View } from "react-native";
import { Spoken } from "../kit";
import { TextInAppFont } from "../theme/fonts";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, spacing } from "../theme/tokens";
import { EmployeeMailButton } from "./mail-button";
import { Panel } from "./panel";
import { type WorkspaceLink } from "./workspace-url";

/**
 * `failed` is the parent's state and changes only through `setFailed`, so the parent can clear it
 * when it opens the panel anew.
 */
interface WorkspacePanelProps {
  links: readonly WorkspaceLink[];
  failed: boolean;
  setFailed(failed: boolean): void;
  close(): void;
}

/** The user's workspaces in the browser, and the employees' mail. */
export function WorkspacePanel({ links, failed, setFailed, close }: WorkspacePanelProps) {
  const palette = useTheme();
  const { t, isRTL } = useI18n();
  // Clears the old message, then waits for the outcome. Exactly one of the two handlers runs:
  // `close` once the address has been opened, the other if that was refused.
  const open = (url: string) => {
    setFailed(false);
    Linking.openURL(url).then(close, () => setFailed(true));
  };
  return (
    <Panel title={t("workspace.web")}>
      <View>
        {links.map(({ workspace, url }) => (
          <Pressable
            key={workspace}
            role="link"
            onPress={() => open(url)}
            style={({ pressed }) => [
              styles.link,
              { borderTopColor: palette.border },
              pressed && { backgroundColor: palette.subtle },
            ]}
          >
            <TextInAppFont style={[styles.name, { color: palette.text }]}>
              {t(`workspace.${workspace}`)}
            </TextInAppFont>
            <TextInAppFont aria-hidden style={[styles.arrow, { color: palette.primary }]}>
              {isRTL ? "↖" : "↗"}
            </TextInAppFont>
          </Pressable>
        ))}
        <EmployeeMailButton />
      </View>
      {failed && (
        <Spoken urgent>
          <TextInAppFont style={[styles.failure, { color: palette.danger }]}>
            {t("workspace.failed")}
          </TextInAppFont>
        </Spoken>
      )}
    </Panel>
  );
}

/**
 * Each link draws only its upper border, so neighbours are parted by a single line. The name may
 * shrink, which keeps room for the arrow.
 */
const styles = StyleSheet.create({
  link: {
    minHeight: minTouchTarget,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    gap: spacing.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
    paddingVertical: spacing.sm,
  },
  name: { flexShrink: 1, fontSize: fontSize.md, fontWeight: "600" },
  arrow: { fontSize: fontSize.lg },
  failure: { fontSize: fontSize.sm },
});
