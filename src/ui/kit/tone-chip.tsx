import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Circle } from "react-native-svg";
import { Glyph } from "../theme/glyph";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { radius } from "../theme/tokens";
import { chipShape } from "./chip-shape";
import { AdaptedText } from "./text";
import { type Tone, toneColor, toneSurface } from "./tone";

/**
 * A state or an amount; its colour and mark say how good that is. For a fact with an icon of its own there is
 * `IconChip`.
 */
export function ToneChip({ children, tone = "muted" }: { children: ReactNode; tone?: Tone }) {
  const palette = useTheme();
  const color = toneColor(palette, tone);
  return (
    <View style={chipShape.line}>
      <View style={[chipShape.content, styles.chip, { backgroundColor: toneSurface(palette, tone) }]}>
        <Glyph size={14} color={color} strokeWidth={2.5}>
          <ToneMark tone={tone} color={color} />
        </Glyph>
        <AdaptedText tone={tone} size="xs" weight="600" style={styles.label}>
          {children}
        </AdaptedText>
      </View>
    </View>
  );
}

function ToneMark({ tone, color }: { tone: Tone; color: string }) {
  if (tone === "success") return marks.check;
  if (tone === "warning" || tone === "danger") return marks.warning;
  return <Circle cx={12} cy={12} r={6} fill={tone === "primary" ? color : "none"} />;
}

const styles = StyleSheet.create({
  chip: { borderRadius: radius.md, paddingVertical: 5 },
  label: { flexShrink: 1 },
});
