/*
 * Draws the loading text above two empty boxes, 80 and 128 high, where the day's cards will stand
 * or, during a sign-out, have stood.
 */
import { StyleSheet, View } from "react-native";
import { AdaptedText, layout } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { radius } from "../../../ui/theme/tokens";

/** Holds the place of a day that is being loaded. */
export function TodayLoading() {
  const palette = useTheme();
  const t = useT();
  const look = [styles.placeholder, { borderColor: palette.border, backgroundColor: palette.subtle }];
  // `accessible` makes the text and the boxes one element, so a screen reader reads one label.
  return (
    <View accessible aria-label={t("common.loading")} aria-busy style={layout.stack}>
      <AdaptedText size="sm" tone="muted">
        {t("common.loading")}
      </AdaptedText>
      <View style={[look, { height: 80 }]} />
      <View style={[look, { height: 128 }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  placeholder: { borderWidth: 1, borderRadius: radius.md },
});
