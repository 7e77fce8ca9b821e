import { Link } from "expo-router";
import { StyleSheet } from "react-native";
import { Screen } from "../../ui/frame/screen";
import { useFont } from "../../ui/theme/fonts";
import { useT } from "../../ui/theme/i18n";
import { useTheme } from "../../ui/theme/theme";
import { fontSize, minTouchTarget } from "../../ui/theme/tokens";

export function NotFoundScreen() {
  const palette = useTheme();
  const t = useT();
  const font = useFont("600");
  return (
    <Screen title={t("notFound.title")}>
      <Link replace href="/" style={[styles.link, { color: palette.primary }, font]}>
        {t("notFound.home")}
      </Link>
    </Screen>
  );
}

const styles = StyleSheet.create({
  link: { fontSize: fontSize.md, fontWeight: "600", lineHeight: minTouchTarget },
});
