import { StyleSheet, View } from "react-native";
import { config, isApiConfigured, isCognitoConfigured } from "../../config";
import { PrivacyContact } from "../../ui/frame/privacy";
import { Screen } from "../../ui/frame/screen";
import { AdaptedText, layout, TapShield } from "../../ui/kit";
import { useI18n } from "../../ui/theme/i18n";
import { spacing } from "../../ui/theme/tokens";
import { signInSubtitle } from "./edition";
import { HostedSignIn } from "./hosted-sign-in";
import { StubSignIn } from "./stub-sign-in";

const isStub = config.authMode === "stub";
const isConfigured = isApiConfigured() && (isStub || isCognitoConfigured());
const SignIn = isStub ? StubSignIn : HostedSignIn;

export function SignInScreen() {
  const { t } = useI18n();
  // Ignores taps at first: the language button is where "Sign out" was, so a double tap would change the language.
  return (
    <TapShield style={layout.grow}>
      <Screen title={t("signIn.title")} showSignOut={false}>
        <AdaptedText tone="muted">{t(signInSubtitle)}</AdaptedText>
        <View style={styles.section}>
          {isConfigured ? (
            <SignIn />
          ) : (
            <AdaptedText tone="danger">{t("signIn.cognito.missingConfig")}</AdaptedText>
          )}
        </View>
        <PrivacyContact />
      </Screen>
    </TapShield>
  );
}

const styles = StyleSheet.create({ section: { gap: spacing.sm } });
