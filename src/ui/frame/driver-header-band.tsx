import { type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { Circle, Path } from "react-native-svg";
import { AdaptedText, ignoreTouch, layout, LinkButton } from "../kit";
import { Glyph } from "../theme/glyph";
import { useT } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { minTouchTarget, spacing } from "../theme/tokens";
import { BrandMark } from "./brand-mark";

export interface DriverHeaderBandProps {
  title?: string;
  subtitle?: string;
  onHelp?(): void;
  onProfile?(): void;
  titleAccessory?: ReactNode;
  /** The link back, between the brand and the title. */
  back?: ReactNode;
}

/** The header of every driver screen, with the button for emergency help always in the same place. */
export function DriverHeaderBand({
  title,
  subtitle,
  onHelp,
  onProfile,
  titleAccessory,
  back,
}: DriverHeaderBandProps) {
  const palette = useTheme();
  const t = useT();
  return (
    <View style={[styles.band, { backgroundColor: palette.headerSurface }]}>
      <View style={styles.brandRow}>
        <BrandMark />
        <View style={styles.tools}>
          {onProfile && <LinkButton title={t("driver.profile")} onPress={onProfile} />}
          <HelpButton onPress={onHelp} />
        </View>
      </View>
      {back}
      <View style={styles.titleRow}>
        <AdaptedText heading size="xl" weight="700" style={styles.title}>
          {title}
        </AdaptedText>
        {titleAccessory && <View style={styles.accessory}>{titleAccessory}</View>}
      </View>
      {subtitle !== undefined && (
        <AdaptedText tone="muted" size="sm">
          {subtitle}
        </AdaptedText>
      )}
    </View>
  );
}

function HelpButton({ onPress }: { onPress?(): void }) {
  const palette = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      aria-label={t("driver.help.contacts")}
      // Not taken for a touch that changed a page. The button is in the same place on every page, so further taps there
      // are meant for it.
      onTouchStart={ignoreTouch}
      onPress={onPress}
      style={({ pressed }) => [styles.help, { backgroundColor: palette.danger, opacity: pressed ? 0.85 : 1 }]}
    >
      <Glyph size={28} color={palette.onDanger}>
        <Circle cx={12} cy={12} r={9} />
        <Circle cx={12} cy={12} r={4} />
        <Path d="M5.6 5.6l3.6 3.6M14.8 9.2l3.6-3.6M14.8 14.8l3.6 3.6M9.2 14.8l-3.6 3.6" />
      </Glyph>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  band: { gap: spacing.xs, paddingHorizontal: spacing.md, paddingTop: spacing.sm, paddingBottom: 12 },
  brandRow: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: spacing.sm },
  tools: { ...layout.wrap, flex: 1, justifyContent: "flex-end" },
  titleRow: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: spacing.sm },
  title: { flexShrink: 1 },
  /** With large letters the title wraps, not the content beside it. */
  accessory: { flexShrink: 0, maxWidth: "60%" },
  help: {
    width: minTouchTarget,
    height: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: minTouchTarget / 2,
  },
});
