import { DEFAULT_LOCALE } from "@tarvo/domain/foundation/vocabularies";
import { createContext, type ReactNode, useContext, useEffect, useMemo } from "react";
import {
  type AppLocale,
  isRtl,
  nextWorkspaceLocale,
  preferredLocale,
  workspaceLocale,
} from "../../i18n/locales";
import { translate, type Translate } from "../../i18n/translate";
import { setPlatformLanguage } from "./direction";
import { type Preferences, useStoredChoice } from "./stored-choice";

interface I18n {
  locale: AppLocale;
  isRTL: boolean;
  t: Translate;
  /** The language to which the language button changes. */
  toggleTarget: AppLocale;
  /** Shows the language at once; rejects when the choice could not be kept. */
  setLocale(locale: AppLocale): Promise<void>;
  toggleLocale(): Promise<void>;
}

const I18nContext = createContext<I18n | null>(null);

export function useI18n(): I18n {
  const i18n = useContext(I18nContext);
  if (!i18n) throw new Error("useI18n must be used inside <I18nProvider>");
  return i18n;
}

export function useT(): Translate {
  return useI18n().t;
}

interface I18nProviderProps {
  preferences: Preferences;
  /** Drivers have all four languages, everybody else Arabic and English. */
  driver: boolean;
  children: ReactNode;
}

export function I18nProvider({ preferences, driver, children }: I18nProviderProps) {
  const { choice, loaded, choose } = useStoredChoice(preferences, "locale", preferredLocale);
  const chosen = choice ?? DEFAULT_LOCALE;
  const locale = workspaceLocale(chosen, driver);
  const isRTL = isRtl(locale);

  useEffect(() => {
    if (loaded) setPlatformLanguage(locale);
  }, [loaded, locale]);

  const i18n = useMemo<I18n>(() => {
    const toggleTarget = nextWorkspaceLocale(locale, driver);
    return {
      locale,
      isRTL,
      t: (key, params) => translate(locale, key, params),
      toggleTarget,
      setLocale: choose,
      toggleLocale: () => choose(toggleTarget),
    };
  }, [locale, isRTL, driver, choose]);
  return <I18nContext.Provider value={i18n}>{children}</I18nContext.Provider>;
}
