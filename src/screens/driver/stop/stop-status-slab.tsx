/*
 * Shows a stop's status as a bordered bar with a glyph and a translated word. The status alone
 * picks all three: the glyph from a table here, the tone from stop-view and the word from the
 * translations. A new status therefore needs an entry in each.
 */
import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Circle, Path } from "react-native-svg";
import { AdaptedText, layout, toneColor, toneSurface } from "../../../ui/kit";
import { Glyph } from "../../../ui/theme/glyph";
import { useT } from "../../../ui/theme/i18n";
import { marks } from "../../../ui/theme/marks";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";
import { stopTone } from "./stop-view";

/**
 * Typed by status, so a status without a glyph fails the type check. The shapes are drawn within a
 * square of 24 units and take their color from the surrounding `Glyph`.
 */
const GLYPHS: Record<StopStatus, ReactNode> = {
  pending: (
    <>
      <Circle cx={12} cy={12} r={9} />
      <Path d="M12 7v5l3.5 2" />
    </>
  ),
  en_route: (
    <>
      <Path d="M2 6h12v11H2zM14 10h4l4 4v3h-8z" />
      <Circle cx={7} cy={18} r={2} />
      <Circle cx={18} cy={18} r={2} />
    </>
  ),
  arrived: (
    <>
      <Path d="M12 21.5s7-6.3 7-11.5a7 7 0 1 0-14 0c0 5.2 7 11.5 7 11.5z" />
      <Circle cx={12} cy={10} r={2.6} />
    </>
  ),
  delivered: <Path d="M4.5 12.5l5 5 10-11" />,
  failed: marks.cross,
  skipped: <Path d="M5 5l10 7-10 7zM19 5v14" />,
};

/** The status of a stop, large enough to be read at arm's length. */
export function StopStatusSlab({ status }: { status: StopStatus }) {
  const palette = useTheme();
  const t = useT();
  // Pending and skipped share the muted tone, so color alone doesn't tell them apart; the glyph
  // and the word do.
  const tone = stopTone(status);
  return (
    <View
      style={[
        layout.row,
        styles.slab,
        { backgroundColor: toneSurface(palette, tone), borderColor: palette.text },
      ]}
    >
      <Glyph size={24} color={toneColor(palette, tone)}>
        {GLYPHS[status]}
      </Glyph>
      <AdaptedText size="lg" weight="700" style={layout.grow}>
        {t(`driver.stopStatus.${status}`)}
      </AdaptedText>
    </View>
  );
}

const styles = StyleSheet.create({
  slab: { borderWidth: 2, borderRadius: radius.md, paddingHorizontal: 12, paddingVertical: spacing.sm },
});
