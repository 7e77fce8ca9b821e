/*
 * Replaces a screen that threw while being drawn with an explanation and two ways out: draw the
 * same screen again, or go to the home page. It takes just `retry` from the router and works out
 * from the current path what the second button has to do. Nothing here reads the driver's data, so
 * the page can be shown whatever state that data is in.
 */
import { type ErrorBoundaryProps, usePathname } from "expo-router";
import { StyleSheet, View } from "react-native";
import { AdaptedText, Button, InfoButton, layout, Spoken } from "../../ui/kit";
import { useT } from "../../ui/theme/i18n";
import { useTheme } from "../../ui/theme/theme";
import { spacing } from "../../ui/theme/tokens";
import { WholeScreen } from "../../ui/theme/whole-screen";
import { goHome, HOME } from "./navigation";

/** Shown in place of a driver screen that could not be drawn. */
export function DriverErrorBoundary({ retry }: Pick<ErrorBoundaryProps, "retry">) {
  const palette = useTheme();
  const t = useT();
  // Compared by path, so on the home page both buttons end in `retry`, while on a page such as
  // "/driver/trip" the second one navigates away.
  const isHome = usePathname() === HOME;
  return (
    <WholeScreen style={{ backgroundColor: palette.background }}>
      <View style={styles.content}>
        <Spoken urgent>
          <View style={layout.stack}>
            <View style={layout.row}>
              <AdaptedText heading size="lg" weight="700" style={layout.grow}>
                {t("driver.crash.title")}
              </AdaptedText>
              <InfoButton
                title={t("driver.sheet.screenError.title")}
                body={t("driver.sheet.screenError.body")}
              />
            </View>
            <AdaptedText>{t("driver.crash.body")}</AdaptedText>
          </View>
        </Spoken>
        <Button title={t("driver.crash.retry")} onPress={() => void retry()} />
        <Button
          title={t("driver.crash.home")}
          variant="secondary"
          // If the home page itself failed, going home would change nothing, so the page is drawn again.
          onPress={isHome ? () => void retry() : goHome}
        />
      </View>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, justifyContent: "center", gap: spacing.md, padding: spacing.lg },
});
