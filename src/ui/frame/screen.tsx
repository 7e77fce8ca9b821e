import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { AdaptedText, Confirm, layout, SteadyScroll } from "../kit";
import { useAuth } from "../session/auth-context";
import { useT } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { spacing } from "../theme/tokens";
import { Footer } from "./footer";
import { MobileBar } from "./mobile-bar";
import { PageAndBanner } from "./page-and-banner";
import { PageFrame } from "./page-frame";
import { SessionEnded } from "./session-ended";

interface ScreenProps {
  title: string;
  children?: ReactNode;
  showSignOut?: boolean;
  /** Whether to ask before a sign-out, since something on the page would be lost. */
  asksToSignOut?: boolean;
  /** What the question says of that. */
  signOutWarning?: string;
  /** A message below the body, in sight however far the page is scrolled. Needs a `key`, as another may join it. */
  banner?: ReactNode;
}

/** The plain page: top bar, title, and a body that scrolls. */
export function Screen(props: ScreenProps) {
  const { title, children, showSignOut = true, asksToSignOut = false, signOutWarning, banner } = props;
  const palette = useTheme();
  const t = useT();
  const { status, session, signInEnded, signOut } = useAuth();
  const signedIn = status === "signedIn";
  const [asking, setAsking] = useState(false);
  const leave = () => void signOut();
  const action = { label: t("signOut"), onPress: asksToSignOut ? () => setAsking(true) : leave };
  return (
    // For a signed-in user the tabs are below the page, and they keep clear of the phone's lower bar.
    <PageFrame edges={signedIn ? ["top"] : ["top", "bottom"]}>
      <View style={[styles.header, { borderBottomColor: palette.border }]}>
        <MobileBar action={showSignOut && signedIn ? action : undefined} />
        <AdaptedText heading size="xl" weight="700">
          {title}
        </AdaptedText>
        {session?.subject && (
          <AdaptedText tone="muted" size="sm" numberOfLines={1}>
            {session.subject}
          </AdaptedText>
        )}
      </View>
      <PageAndBanner
        style={layout.grow}
        // Last, so that its link stays in place when another message comes or goes.
        banner={[banner, signedIn && signInEnded && <SessionEnded key="ended" />]}
      >
        <SteadyScroll keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body}>
          {children}
        </SteadyScroll>
      </PageAndBanner>
      {asking && (
        <Footer>
          <Confirm
            danger
            title={t("driver.signOut.title")}
            body={signOutWarning}
            confirmLabel={t("signOut")}
            cancelLabel={t("driver.signOut.keep")}
            onConfirm={leave}
            onCancel={() => setAsking(false)}
          />
        </Footer>
      )}
    </PageFrame>
  );
}

const styles = StyleSheet.create({
  header: {
    gap: spacing.sm,
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  body: { gap: spacing.md, padding: spacing.md },
});
