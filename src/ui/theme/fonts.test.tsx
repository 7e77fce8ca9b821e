import { act, screen } from "@testing-library/react-native";
import { useEffect } from "react";
import { Dimensions, StyleSheet } from "react-native";
import { renderForDriver } from "../testing/render";
import { AppFonts, TextInAppFont, fontOf } from "./fonts";
import { fontSize, scriptFonts } from "./tokens";

const plex = (family: string) => ({ fontFamily: `IBMPlexSansArabic_${family}`, fontWeight: "normal" });

test.each([
  { what: "nothing loaded yet", fonts: ["ur", false, null], font: null },
  {
    what: "Urdu before its font has come",
    fonts: ["ur", true, null],
    weight: "600",
    font: plex("600SemiBold"),
  },
  { what: "Urdu", fonts: ["ur", true, scriptFonts.ur], weight: "700", font: { fontFamily: scriptFonts.ur } },
  {
    what: "half-bold Bengali",
    fonts: ["bn", true, scriptFonts.bn],
    weight: "600",
    font: { fontFamily: scriptFonts.bn, fontWeight: "bold" },
  },
  {
    what: "English after Bengali",
    fonts: ["en", true, scriptFonts.bn],
    weight: "bold",
    font: plex("700Bold"),
  },
  { what: "a medium weight", fonts: ["en", true, null], weight: "500", font: plex("400Regular") },
  {
    what: "a Bengali name on an Arabic screen",
    fonts: ["ar", true, null],
    language: "bn-BD",
    font: plex("400Regular"),
  },
  {
    what: "an English name on a Bengali screen",
    fonts: ["bn", true, scriptFonts.bn],
    language: "en",
    font: plex("400Regular"),
  },
] as const)("$what", ({ fonts: [locale, plexLoaded, script], font, ...text }) => {
  const weight = "weight" in text ? text.weight : undefined;
  const language = "language" in text ? text.language : undefined;
  expect(fontOf({ locale, plex: plexLoaded, script }, weight, language)).toEqual(font);
});

test("with the phone's largest letters a title stays larger than what it heads, but not by as much", async () => {
  const sizes = [fontSize.md, fontSize.lg, fontSize.xl];
  await renderForDriver(
    <>
      {sizes.map((size) => (
        <TextInAppFont key={size} style={{ fontSize: size }}>
          {size}
        </TextInAppFont>
      ))}
    </>,
  );
  const drawn = sizes.map((size) => {
    const { maxFontSizeMultiplier = 2 } = screen.getByText(String(size)).props;
    return size * Math.min(2, maxFontSizeMultiplier);
  });
  expect(drawn).toEqual([32, 34, 36]);
});

test("a text that may be cut off lies in a larger one, by whose size Android reckons the room for the dots", async () => {
  await renderForDriver(
    <TextInAppFont numberOfLines={1} style={{ fontSize: 16 }}>
      25 bags
    </TextInAppFont>,
  );
  const texts = screen.root.findAll(({ type }) => String(type) === "Text");
  expect(texts.map(({ props }) => StyleSheet.flatten(props.style).fontSize)).toEqual([64, 16]);
});

test("a text is made anew, and so measured, one second after the phone's letter size has changed", async () => {
  const make = jest.fn();
  function Words() {
    useEffect(make, []);
    return "25 bags";
  }
  await renderForDriver(
    <AppFonts>
      <TextInAppFont>
        <Words />
      </TextInAppFont>
    </AppFonts>,
  );
  jest.useFakeTimers();
  const window = { ...Dimensions.get("window"), fontScale: 1.3 };
  act(() => Dimensions.set({ window }));
  const made = [999, 1].map((ms) => {
    act(() => jest.advanceTimersByTime(ms));
    return make.mock.calls.length;
  });
  jest.useRealTimers();
  expect(made).toEqual([1, 2]);
});
