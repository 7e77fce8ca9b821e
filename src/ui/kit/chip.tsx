import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Circle, Path } from "react-native-svg";
import { Glyph } from "../glyph";
import { useTheme } from "../theme";
import { type Palette, radius } from "../tokens";
import { T } from "./text";
import { type Tone, toneColor } from "./tone";

const fills: Record<Tone, keyof Palette> = {
  plain: "subtle",
  muted: "subtle",
  primary: "headerSurface",
  success: "successSurface",
  warning: "warningSurface",
  danger: "dangerSurface",
};

export function Chip({ children, tone = "muted" }: { children: ReactNode; tone?: Tone }) {
  const palette = useTheme();
  const color = toneColor(palette, tone);
  return (
    <View style={[styles.chip, { backgroundColor: palette[fills[tone]] }]}>
      <Glyph size={14} color={color} strokeWidth={2.5}>
        <ToneMark tone={tone} color={color} />
      </Glyph>
      <T tone={tone} size="xs" weight="600" style={styles.label}>
        {children}
      </T>
    </View>
  );
}

function ToneMark({ tone, color }: { tone: Tone; color: string }) {
  if (tone === "success") return <Path d="M4 13l5.5 5.5L20 7" />;
  if (tone === "warning" || tone === "danger") return <Path d="M12 3L2 21h20L12 3zM12 10v4.5M12 18v.01" />;
  return <Circle cx={12} cy={12} r={6} fill={tone === "primary" ? color : "none"} />;
}

const styles = StyleSheet.create({
  chip: {
    flexDirection: "row",
    alignItems: "center",
    alignSelf: "flex-start",
    flexShrink: 1,
    maxWidth: "100%",
    gap: 6,
    borderRadius: radius.md,
    paddingHorizontal: 10,
    paddingVertical: 5,
  },
  label: { flexShrink: 1 },
});
