import { Tabs, useIsFocused } from "expo-router";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { Path, Rect, Circle } from "react-native-svg";
import { useTapShield } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { DirectedView } from "../../ui/theme/directed-view";
import { useFont } from "../../ui/theme/fonts";
import { Glyph } from "../../ui/theme/glyph";
import { useT } from "../../ui/theme/i18n";
import { useTheme } from "../../ui/theme/theme";
import { fontSize, minTouchTarget } from "../../ui/theme/tokens";
import { canViewPulse, workspaceTabs } from "./edition";

const glyphs = {
  deliveries: (
    <>
      <Path d="M2 6h12v11H2zM14 10h4l4 4v3h-8z" />
      <Circle cx={7} cy={18} r={2} />
      <Circle cx={18} cy={18} r={2} />
    </>
  ),
  visits: (
    <>
      <Rect x={3} y={7} width={18} height={13} rx={2} />
      <Path d="M9 7V5a1 1 0 0 1 1-1h4a1 1 0 0 1 1 1v2M3 12c5 3.5 13 3.5 18 0" />
    </>
  ),
  "my-day": (
    <>
      <Rect x={4} y={3} width={16} height={18} rx={2} />
      <Path d="M7.5 9l1.3 1.3L11 8M7.5 15l1.3 1.3L11 14M14 9.5h3M14 15.5h3" />
    </>
  ),
};

/** Heights in the tab bar: a glyph with the space around it, and a line of text. */
const ICON = 40;
const LABEL = 20;

export function TabsLayout() {
  const palette = useTheme();
  const t = useT();
  const { bottom } = useSafeAreaInsets();
  const { fontScale } = useWindowDimensions();
  const label = useFont("600");
  const { session } = useAuth();
  const roles = session?.roles ?? [];
  const open = workspaceTabs(roles);

  const options = (name: keyof typeof glyphs, title: string) => ({
    title,
    tabBarIcon: ({ focused }: { focused: boolean }) => (
      <Glyph size={22} color={focused ? palette.primary : palette.textMuted} strokeWidth={focused ? 2 : 1.5}>
        {glyphs[name]}
      </Glyph>
    ),
  });

  return (
    <DirectedView style={{ flex: 1 }}>
      <Tabs
        key={open.join("-")}
        screenOptions={{
          headerShown: false,
          tabBarActiveTintColor: palette.primary,
          tabBarInactiveTintColor: palette.textMuted,
          tabBarStyle: {
            // The height is set here, since by itself the bar would cut off tall scripts and large letters.
            height: Math.max(minTouchTarget, ICON + LABEL * fontScale) + bottom,
            backgroundColor: palette.surface,
            borderTopColor: palette.border,
          },
          tabBarLabelStyle: [{ fontSize: fontSize.xs, lineHeight: LABEL }, label],
        }}
      >
        <Tabs.Protected guard={canViewPulse(roles)}>
          <Tabs.Screen name="pulse" />
        </Tabs.Protected>
        <Tabs.Protected guard={open.includes("deliveries")}>
          <Tabs.Screen name="deliveries" options={options("deliveries", t("tabs.driver"))} />
        </Tabs.Protected>
        <Tabs.Protected guard={open.includes("visits")}>
          <Tabs.Screen name="visits" options={options("visits", t("tabs.salesman"))} />
        </Tabs.Protected>
        <Tabs.Screen name="my-day" options={options("my-day", t("work.title"))} />
      </Tabs>
      <TabsCover />
    </DirectedView>
  );
}

/**
 * Shields the tabs for the moment in which a page above them closes. A cover over the tabs, since in a browser a
 * `TapShield` around them has no effect.
 */
function TabsCover() {
  const shield = useTapShield(String(useIsFocused()));
  return shield && <View {...shield} style={StyleSheet.absoluteFill} />;
}
