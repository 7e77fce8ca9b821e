import { Link } from "expo-router";
import { useT } from "../../ui/i18n";
import { useFont } from "../../ui/fonts";
import { Screen } from "../../ui/screen";
import { useTheme } from "../../ui/theme";
import { fontSize } from "../../ui/tokens";

export function NotFoundScreen() {
  const palette = useTheme();
  const t = useT();
  const font = useFont("600");
  return (
    <Screen title={t("notFound.title")}>
      <Link
        replace
        href="/"
        style={[{ color: palette.primary, fontSize: fontSize.md, fontWeight: "600" }, font]}
      >
        {t("notFound.home")}
      </Link>
    </Screen>
  );
}
