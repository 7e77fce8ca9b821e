import { ActivityIndicator, StyleSheet, View } from "react-native";
import { useT } from "../theme/i18n";
import { useTheme } from "../theme/theme";

export function LoadingScreen() {
  const palette = useTheme();
  const t = useT();
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t("common.loading")}
      style={[styles.screen, { backgroundColor: palette.background }]}
    >
      <View aria-hidden>
        <ActivityIndicator size="large" color={palette.primary} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: "center", justifyContent: "center" },
});
