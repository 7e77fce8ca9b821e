import { type Palette } from "../tokens";

export type Tone = "plain" | "primary" | "success" | "warning" | "danger" | "muted";

export function toneColor(palette: Palette, tone: Tone): string {
  if (tone === "muted") return palette.textMuted;
  return tone === "plain" ? palette.text : palette[tone];
}
