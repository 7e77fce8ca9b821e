import { StyleSheet, View } from "react-native";
import { config, isCognitoConfigured } from "../../services/config";
import { useI18n } from "../../ui/i18n";
import { T } from "../../ui/kit";
import { PrivacyContact } from "../../ui/privacy";
import { Screen } from "../../ui/screen";
import { spacing } from "../../ui/tokens";
import { signInSubtitle } from "./edition";
import { HostedSignIn } from "./hosted-sign-in";
import { StubSignIn } from "./stub-sign-in";

export function SignInScreen() {
  const { t } = useI18n();
  return (
    <Screen title={t("signIn.title")} showSignOut={false}>
      <T tone="muted">{t(signInSubtitle)}</T>
      <View style={styles.section}>
        {config.authMode === "stub" ? (
          <StubSignIn />
        ) : isCognitoConfigured() ? (
          <HostedSignIn />
        ) : (
          <T tone="danger">{t("signIn.cognito.missingConfig")}</T>
        )}
      </View>
      <PrivacyContact />
    </Screen>
  );
}

const styles = StyleSheet.create({ section: { gap: spacing.sm } });
