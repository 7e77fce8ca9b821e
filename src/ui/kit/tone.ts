import { type Palette } from "../theme/tokens";

export type Tone = "plain" | "primary" | "success" | "warning" | "danger" | "muted";

export function toneColor(palette: Palette, tone: Tone): string {
  if (tone === "muted") return palette.textMuted;
  return tone === "plain" ? palette.text : palette[tone];
}

const surfaces: Record<Tone, keyof Palette> = {
  plain: "subtle",
  muted: "subtle",
  primary: "headerSurface",
  success: "successSurface",
  warning: "warningSurface",
  danger: "dangerSurface",
};

/** The background for a text in the tone's colour. */
export function toneSurface(palette: Palette, tone: Tone): string {
  return palette[surfaces[tone]];
}
