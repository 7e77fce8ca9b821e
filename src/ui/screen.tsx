import { type ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useAuth } from "./auth-context";
import { Button } from "./button";
import { DirectedView } from "./directed-view";
import { useT } from "./i18n";
import { T } from "./kit";
import { MobileBar } from "./mobile-bar";
import { useTheme } from "./theme";
import { radius, spacing } from "./tokens";

interface ScreenProps {
  title: string;
  children?: ReactNode;
  showSignOut?: boolean;
}

/** The plain page: top bar, title, and a body that scrolls. */
export function Screen({ title, children, showSignOut = true }: ScreenProps) {
  const palette = useTheme();
  const t = useT();
  const { status, session, signInEnded, signOut } = useAuth();
  const signedIn = status === "signedIn";
  const leave = () => void signOut();
  return (
    <SafeAreaView edges={["top"]} style={[styles.fill, { backgroundColor: palette.background }]}>
      <DirectedView role="main" style={styles.fill}>
        <View style={[styles.header, { borderBottomColor: palette.border }]}>
          <MobileBar action={showSignOut && signedIn ? { label: t("signOut"), onPress: leave } : undefined} />
          <T heading size="xl" weight="700">
            {title}
          </T>
          {session?.subject && (
            <T tone="muted" size="sm" numberOfLines={1}>
              {session.subject}
            </T>
          )}
        </View>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body}>
          {signedIn && signInEnded && (
            <View
              role="alert"
              style={[
                styles.alert,
                { backgroundColor: palette.warningSurface, borderColor: palette.warning },
              ]}
            >
              <T weight="600">{t("signIn.ended")}</T>
              <Button title={t("signIn.again")} onPress={leave} />
            </View>
          )}
          {children}
        </ScrollView>
      </DirectedView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: {
    gap: spacing.sm,
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  body: { gap: spacing.md, padding: spacing.md },
  alert: { gap: 12, borderWidth: 1, borderRadius: radius.md, padding: spacing.md },
});
