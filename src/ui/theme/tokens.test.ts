/*
 * Measures the colours of the palettes against each other, and checks which palette a choice leads
 * to. Colours are split into channels, weighted into a luminance and compared as a contrast ratio,
 * from 1 for equal colours to 21 for black on white. The table of roles decides which pairs are
 * measured, so a new combination in the app needs an entry there.
 */
import { palettes, resolveTheme, themeModes, type Palette } from "./tokens";

type Role = keyof Palette;

/** Which colours are written or drawn on which backgrounds, anywhere in the app. */
const readable: [on: Role[], texts: Role[]][] = [
  [
    ["background", "surface", "subtle"],
    ["text", "textMuted", "primary", "danger", "warning", "success"],
  ],
  [["headerSurface"], ["text", "textMuted", "primary", "danger"]],
  [["successSurface"], ["text", "textMuted", "primary", "success"]],
  [["warningSurface"], ["text", "textMuted", "primary", "warning"]],
  [["dangerSurface"], ["text", "textMuted", "primary", "danger"]],
  [["primary"], ["onPrimary", "surface"]],
  [["danger"], ["onDanger"]],
];

/**
 * The least contrast of each palette. The palette for the sun has the most (WCAG AAA), since a screen loses most of its
 * contrast there.
 */
const leastContrast = { light: 7, oled: 4.5, grayscale: 4.5 };

test.each(themeModes)("every text of the %s palette can be read", (mode) => {
  const palette = palettes[mode];
  // Collects the pairs that fall short instead of stopping at the first, so a failure lists each
  // with its roles and its contrast.
  const faint = readable.flatMap(([surfaces, texts]) =>
    surfaces.flatMap((surface) =>
      texts
        .map((text) => ({ text, surface, contrast: contrast(palette[text], palette[surface]) }))
        .filter((pair) => pair.contrast < leastContrast[mode]),
    ),
  );
  expect(faint).toEqual([]);
  expect(contrast(palette.primary, palette.track)).toBeGreaterThanOrEqual(3);
});

test("in the sun the outline shows of what isn't chosen", () => {
  const { border, background, surface } = palettes.light;
  for (const ground of [background, surface]) expect(contrast(border, ground)).toBeGreaterThanOrEqual(3);
});

test("the grayscale palette has no hue", () => {
  // A gray has equal red, green and blue, so the set of its channels shrinks to one value.
  for (const colour of Object.values(palettes.grayscale)) expect(new Set(channels(colour)).size).toBe(1);
});

test.each([
  { who: "a driver without a choice on a dark phone", choice: null, driver: true, mode: "light" },
  { who: "a driver who chose to follow the phone", choice: "system", driver: true, mode: "oled" },
  { who: "anybody else without a choice", choice: null, driver: false, mode: "oled" },
  { who: "a choice of gray", choice: "grayscale", driver: false, mode: "grayscale" },
] as const)("$who gives $mode", ({ choice, driver, mode }) => {
  // The phone is dark in each case. Without a choice, a driver doesn't follow it and gets light;
  // "system" makes him follow it, which gives oled.
  expect(resolveTheme(choice, true, driver)).toBe(mode);
});

function channels(colour: string): number[] {
  // Needs "#" and six hex digits: "#FF0000" is cut at 1, 3 and 5 into FF, 00 and 00, which gives
  // 1, 0 and 0.
  return [1, 3, 5].map((start) => parseInt(colour.slice(start, start + 2), 16) / 255);
}

function luminance(colour: string): number {
  const [red = 0, green = 0, blue = 0] = channels(colour).map((channel) =>
    channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(one: string, other: string): number {
  // Sorted by number, so the order of the arguments doesn't matter. White and black give (1 +
  // 0.05) / (0 + 0.05) = 21.
  const [dark = 0, bright = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b);
  return (bright + 0.05) / (dark + 0.05);
}
