/*
 * Draws the top bar and, under it, at most one of two panels. One state says which panel is open,
 * so opening one closes the other. The session's roles decide which workspace links there are;
 * without links the brand is plain text and the workspace panel can't show. The panels get a
 * function to close themselves, but whether they are open is decided here.
 */
import { useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { Circle, Path } from "react-native-svg";
import { ignore } from "../../async/ignore";
import { config } from "../../config";
import { useAuth } from "../session/auth-context";
import { DirectedView } from "../theme/directed-view";
import { TextInAppFont } from "../theme/fonts";
import { Glyph } from "../theme/glyph";
import { useI18n } from "../theme/i18n";
import { languageNames } from "../theme/language-names";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, radius, spacing } from "../theme/tokens";
import { AppearancePanel } from "./appearance-panel";
import { BrandMark } from "./brand-mark";
import { WorkspacePanel } from "./workspace-panel";
import { workspaceLinks, workspaceUrl } from "./workspace-url";

/**
 * `action` adds a text button at the end of the tools. `hideLanguage` is for a place that offers
 * the languages itself, as the profile panel does.
 */
interface MobileBarProps {
  action?: { label: string; onPress(): void };
  hideLanguage?: boolean;
}

/**
 * The bar at the top of a page: the brand, which opens the list of web workspaces, and the buttons for appearance and
 * language.
 */
export function MobileBar({ action, hideLanguage = false }: MobileBarProps) {
  const { session } = useAuth();
  // Null means that both panels are closed.
  const [panel, setPanel] = useState<"links" | "appearance" | null>(null);
  // Kept here and not in the workspace panel, so it outlives that panel when it closes. It
  // therefore has to be cleared before the panel is shown again.
  const [linkFailed, setLinkFailed] = useState(false);
  // Worked out on each render, so the links follow a change of session. Without a session the list
  // of roles is empty.
  const links = workspaceLinks(session?.roles ?? [], (workspace) =>
    workspaceUrl(workspace, config.apiBaseUrl, config.webUrl),
  );
  // Pressing the button of the open panel closes it; pressing the other one switches. From
  // "links", toggle("appearance") gives "appearance", and the same call once more gives null.
  const toggle = (next: "links" | "appearance") => setPanel(panel === next ? null : next);
  // Clears an earlier failure first, or the reopened panel would show its message before any link
  // was tried.
  const toggleLinks = () => {
    setLinkFailed(false);
    toggle("links");
  };
  const close = () => setPanel(null);
  return (
    <DirectedView style={styles.column}>
      <View style={styles.bar}>
        <Brand expanded={panel === "links"} toggle={links.length > 0 ? toggleLinks : null} />
        <View style={styles.tools}>
          <AppearanceButton expanded={panel === "appearance"} onPress={() => toggle("appearance")} />
          {!hideLanguage && <LanguageButton />}
          {action && <BarAction {...action} />}
        </View>
      </View>
      {panel === "links" && links.length > 0 && (
        <WorkspacePanel links={links} failed={linkFailed} setFailed={setLinkFailed} close={close} />
      )}
      {panel === "appearance" && <AppearancePanel close={close} />}
    </DirectedView>
  );
}

/** The app's mark and name; a button only for users who have workspaces in the browser. */
function Brand({ expanded, toggle }: { expanded: boolean; toggle: (() => void) | null }) {
  // The name is built once, since both forms of the brand below show it.
  const palette = useTheme();
  const { t } = useI18n();
  const name = <TextInAppFont style={[styles.name, { color: palette.text }]}>{t("app.name")}</TextInAppFont>;
  // Nothing to open, so the mark and the name form one labelled group for a screen reader, without
  // a press handler or the arrow.
  if (!toggle) {
    return (
      <View accessible role="group" aria-label={t("app.name")} style={styles.brand}>
        <BrandMark />
        {name}
      </View>
    );
  }
  // Here the label is the title of the workspaces and not the app's name, so a screen reader says
  // what a press opens.
  return (
    <Pressable
      role="button"
      aria-label={t("workspace.title")}
      aria-expanded={expanded}
      onPress={toggle}
      style={({ pressed }) => [styles.brand, pressed && styles.pressed]}
    >
      <BrandMark />
      {name}
      <Glyph size={12} color={palette.textMuted} strokeWidth={3}>
        <Path d="M5 9l7 7 7-7" />
      </Glyph>
    </Pressable>
  );
}

/**
 * The button shows only an icon, so its label is all that a screen reader can read out. The icon
 * is a circle of radius 9 around (12, 12); the path runs from its top at (12, 3) along the edge to
 * 18 units below and so fills the right half.
 */
function AppearanceButton({ expanded, onPress }: { expanded: boolean; onPress(): void }) {
  const palette = useTheme();
  const { t } = useI18n();
  return (
    <Pressable
      role="button"
      aria-label={t("appearance.title")}
      aria-expanded={expanded}
      onPress={onPress}
      style={({ pressed }) => [styles.tool, { backgroundColor: palette.subtle }, pressed && styles.pressed]}
    >
      <Glyph size={22} color={palette.text}>
        <Circle cx={12} cy={12} r={9} />
        <Path d="M12 3a9 9 0 0 1 0 18z" fill={palette.text} />
      </Glyph>
    </Pressable>
  );
}

/**
 * Shows the language that a press switches to, not the current one. The name is marked with that
 * same language, so that a screen reader can pronounce it accordingly.
 */
function LanguageButton() {
  const palette = useTheme();
  const { toggleTarget, toggleLocale } = useI18n();
  // If the language can't be stored, it still applies until the app ends.
  const change = () => void toggleLocale().catch(ignore);
  return (
    <Pressable
      role="button"
      onPress={change}
      style={({ pressed }) => [styles.tool, { backgroundColor: palette.subtle }, pressed && styles.pressed]}
    >
      <TextInAppFont
        accessibilityLanguage={toggleTarget}
        style={[styles.language, { color: palette.primary }]}
      >
        {languageNames[toggleTarget]}
      </TextInAppFont>
    </Pressable>
  );
}

/**
 * `styles.action` comes after `styles.tool`, so its minimum width of 96 and its margins win.
 * Unlike the other tools it has no background.
 */
function BarAction({ label, onPress }: { label: string; onPress(): void }) {
  const palette = useTheme();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.tool, styles.action, pressed && styles.pressed]}
    >
      <TextInAppFont style={[styles.actionLabel, { color: palette.textMuted }]}>{label}</TextInAppFont>
    </Pressable>
  );
}

/**
 * Sizes are minimums, so that buttons grow with long labels or large fonts. The bar and its tools
 * may both wrap, which adds a line when the room is too narrow.
 */
const styles = StyleSheet.create({
  column: { gap: spacing.sm },
  bar: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
    rowGap: spacing.xs,
  },
  brand: { minHeight: minTouchTarget, flexDirection: "row", alignItems: "center", gap: 3 },
  name: { fontSize: 18, fontWeight: "700" },
  tools: {
    flexShrink: 1,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: spacing.xs,
    // The tools are at the end, also on a line of their own.
    marginStart: "auto",
  },
  tool: {
    minWidth: minTouchTarget,
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
    paddingHorizontal: spacing.sm,
  },
  pressed: { opacity: 0.6 },
  language: { fontSize: 13, fontWeight: "600", textAlign: "center" },
  // Reaches into the page's margin, so that on a small phone the bar just fits into one line.
  action: { minWidth: 96, marginStart: -spacing.xs, marginEnd: -spacing.sm },
  actionLabel: { fontSize: fontSize.sm, fontWeight: "600", textAlign: "center" },
});
