import { IBMPlexSansArabic_400Regular } from "@expo-google-fonts/ibm-plex-sans-arabic/400Regular";
import { IBMPlexSansArabic_600SemiBold } from "@expo-google-fonts/ibm-plex-sans-arabic/600SemiBold";
import { IBMPlexSansArabic_700Bold } from "@expo-google-fonts/ibm-plex-sans-arabic/700Bold";
import { loadAsync, useFonts } from "expo-font";
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from "react";
import {
  PixelRatio,
  Platform,
  StyleSheet,
  Text,
  type TextProps,
  type TextStyle,
  useWindowDimensions,
} from "react-native";
import { type AppLocale, isLocale } from "../../i18n/locales";
import { useI18n } from "./i18n";
import { fontSize, scriptFonts } from "./tokens";

interface LoadedFonts {
  locale: AppLocale;
  plex: boolean;
  /** Family name of the script font that was loaded last. */
  script: string | null;
}

const plexFonts = { IBMPlexSansArabic_400Regular, IBMPlexSansArabic_600SemiBold, IBMPlexSansArabic_700Bold };

const scriptFiles = {
  ur: require("../../../assets/fonts/notonaskharabic/NotoNaskhArabic.ttf") as number,
  bn: require("../../../assets/fonts/notosansbengali/NotoSansBengali.ttf") as number,
};

const FontsContext = createContext<(LoadedFonts & { letterSize: number }) | null>(null);

/** Loads the app's fonts. Nothing waits for them: until then the system font draws the texts. */
export function AppFonts({ children }: { children: ReactNode }) {
  const { locale } = useI18n();
  const [plex] = useFonts(plexFonts);
  const [script, setScript] = useState<string | null>(null);

  useEffect(() => {
    if (!hasScriptFont(locale)) return;
    let current = true;
    const family = scriptFonts[locale];
    loadAsync(family, scriptFiles[locale]).then(
      () => current && setScript(family),
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [locale]);

  const letterSize = useLetterSize();
  const fonts = useMemo(() => ({ locale, plex, script, letterSize }), [locale, plex, script, letterSize]);
  return <FontsContext.Provider value={fonts}>{children}</FontsContext.Provider>;
}

/** How large the phone draws letters. A change is told a second later, once React Native measures by the new size. */
function useLetterSize(): number {
  const { scale, fontScale } = useWindowDimensions();
  const current = scale * fontScale;
  const [told, setTold] = useState(current);
  useEffect(() => {
    const timer = setTimeout(() => setTold(current), 1_000);
    return () => clearTimeout(timer);
  }, [current]);
  return told;
}

/**
 * Draws every text of the app. The font follows the text's language and weight; the rest of the look is the caller's.
 * Screens use the kit's texts, which also set colour and direction.
 */
export function TextInAppFont({ style, accessibilityLanguage, children, ...props }: TextProps) {
  const look = StyleSheet.flatten(style);
  const fonts = useContext(FontsContext);
  const font = fonts && fontOf(fonts, look?.fontWeight, accessibilityLanguage);
  const own = font ? [style, font] : style;
  // Android reckons the room for a cut text's dots by the outermost text's size, without the phone's letter scale. With
  // too little room the dots or the letters before them are lost, so such a text lies within a larger one.
  const cutSize = Platform.OS === "android" && props.numberOfLines ? look?.fontSize : undefined;
  const larger = cutSize && { fontSize: 2 * cutSize * PixelRatio.getFontScale() };
  // Browsers know the language of a text by another name.
  const language = accessibilityLanguage && { accessibilityLanguage, lang: accessibilityLanguage };
  return (
    <Text
      // Made anew when the phone's letters change, since React Native would keep the old measures and cut the text.
      key={fonts?.letterSize}
      maxFontSizeMultiplier={largestScale(look?.fontSize)}
      {...props}
      {...language}
      style={larger ? [own, larger] : own}
    >
      {larger ? <Text style={own}>{children}</Text> : children}
    </Text>
  );
}

/**
 * How much the phone's letter size may enlarge a text. Titles grow less, or they would push the content off the page.
 */
function largestScale(size: number = fontSize.md): number | undefined {
  if (size > fontSize.lg) return 1.2;
  return size > fontSize.md ? 1.7 : undefined;
}

/** The style that sets the app's font; null while that font isn't loaded, so that the system font is used. */
export function useFont(weight?: TextStyle["fontWeight"], language?: string): TextStyle | null {
  const fonts = useContext(FontsContext);
  return fonts && fontOf(fonts, weight, language);
}

export function fontOf(
  { locale, plex, script }: LoadedFonts,
  weight?: TextStyle["fontWeight"],
  textLanguage?: string,
): TextStyle | null {
  const marked = textLanguage?.split("-")[0]?.toLowerCase();
  const language = isLocale(marked) ? marked : locale;
  if (hasScriptFont(language) && scriptFonts[language] === script) {
    // Bold instead of half-bold, since these fonts have no half-bold letters and Android would take normal ones.
    return { fontFamily: script, ...(String(weight) === "600" && { fontWeight: "bold" }) };
  }
  return plex ? { fontFamily: plexFamily(weight), fontWeight: "normal" } : null;
}

function hasScriptFont(locale: AppLocale): locale is keyof typeof scriptFonts {
  return locale in scriptFonts;
}

function plexFamily(weight: TextStyle["fontWeight"]): keyof typeof plexFonts {
  const name = String(weight);
  if (name === "700" || name === "bold") return "IBMPlexSansArabic_700Bold";
  return name === "600" ? "IBMPlexSansArabic_600SemiBold" : "IBMPlexSansArabic_400Regular";
}
