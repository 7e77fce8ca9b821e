import { ROLES } from "@tarvo/domain/foundation/roles";
import { availableWorkspaces } from "@tarvo/domain/foundation/workspaces";
import { useState } from "react";
import { Linking, ScrollView, StyleSheet, View } from "react-native";
import { ignore } from "../../async/ignore";
import { config } from "../../config";
import { PrivacyContact } from "../../ui/frame/privacy";
import { workspaceUrl } from "../../ui/frame/workspace-url";
import { AdaptedText, Button, InfoButton, Spoken } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useI18n } from "../../ui/theme/i18n";
import { useTheme } from "../../ui/theme/theme";
import { spacing } from "../../ui/theme/tokens";
import { WholeScreen } from "../../ui/theme/whole-screen";

/** What users see whose work is done in the browser. */
export function WebWorkspace() {
  const palette = useTheme();
  const { t, toggleLocale } = useI18n();
  const { session, signOut } = useAuth();
  const [failed, setFailed] = useState(false);

  const role = ROLES.find((known) => session?.roles.includes(known));
  const workspace = role && availableWorkspaces(role)[0];
  const address = workspace && workspaceUrl(workspace, config.apiBaseUrl, config.webUrl);
  const open = (url: string) => {
    setFailed(false);
    Linking.openURL(url).catch(() => setFailed(true));
  };

  return (
    <WholeScreen style={{ backgroundColor: palette.background }}>
      <ScrollView role="main" contentContainerStyle={styles.page}>
        <AdaptedText heading size="xl" weight="700">
          {t("workspace.fieldGate.title")}
        </AdaptedText>
        <View style={styles.line}>
          <AdaptedText style={styles.text}>{t("workspace.fieldGate.body")}</AdaptedText>
          <InfoButton title={t("workspace.sheet.fieldApp.title")} body={t("workspace.sheet.fieldApp.body")} />
        </View>
        {address && (
          <Button
            title={t("workspace.fieldGate.open", { workspace: t(`workspace.${workspace}`) })}
            onPress={() => open(address)}
          />
        )}
        {failed && (
          <Spoken urgent>
            <AdaptedText tone="danger">{t("workspace.failed")}</AdaptedText>
          </Spoken>
        )}
        <Button variant="secondary" title={t("signOut")} onPress={() => void signOut()} />
        <Button
          variant="secondary"
          title={t("language.toggle")}
          onPress={() => void toggleLocale().catch(ignore)}
        />
        <PrivacyContact />
      </ScrollView>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: "center", gap: spacing.md, padding: spacing.lg },
  line: { flexDirection: "row", alignItems: "center", gap: spacing.xs },
  text: { flexShrink: 1 },
});
