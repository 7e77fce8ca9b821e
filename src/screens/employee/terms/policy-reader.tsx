import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from "react";
import { type ScrollView } from "react-native";
import { type Phone } from "../../../device/phone";
import { sharedLocale } from "../../../i18n/locales";
import { useCore } from "../../../ui/core";
import { useI18n } from "../../../ui/theme/i18n";
import { bindPolicySession } from "./policy-binding";
import { PolicyDecision } from "./policy-decision";
import { PolicyLanguage } from "./policy-language";
import { PolicyPage } from "./policy-page";
import { type PolicySession } from "./policy-session";
import { TERMS_VERSION } from "./policy-text";

interface PolicyReaderProps {
  /** The user to whom the access token belongs. */
  subject: string | null;
  /** The terms version in force; null for none. */
  version: string | null;
  /** Whether this is the page where choices are changed, instead of the gate before the app. */
  manage?: boolean;
  children?: ReactNode;
}

/** The workplace terms, until they are accepted; as a gate it then shows its children. */
export function PolicyReader({ subject, version, manage = false, children }: PolicyReaderProps) {
  const { phone, services } = useCore();
  const { locale } = useI18n();
  const [chosen, setChosen] = useState<Locale | null>(null);
  const [staysOpen, setStaysOpen] = useState(false);
  const page = useRef<ScrollView>(null);
  const [session] = useState(() => bindPolicySession(subject, version, services));
  const state = useSyncExternalStore(session.subscribe, session.getState);
  useAutomaticReads(phone, session, subject !== null && version === TERMS_VERSION, !manage);
  if (!manage && !staysOpen && state.accepted) return children;

  const language = chosen ?? sharedLocale(locale);
  const accept = () => {
    setStaysOpen(true);
    void session.run("accept", language);
  };
  return (
    <PolicyLanguage value={language}>
      <PolicyPage
        page={page}
        manage={manage}
        switchLanguage={() => setChosen(language === "ar" ? "en" : "ar")}
      >
        <PolicyDecision
          state={state}
          version={version}
          manage={manage}
          accept={subject === null ? null : accept}
          retry={() => void session.run("read", language)}
          choose={(choice) => void session.run(choice, language)}
          goOn={() => setStaysOpen(false)}
          showEnd={() => page.current?.scrollToEnd({ animated: false })}
        />
      </PolicyPage>
    </PolicyLanguage>
  );
}

/** Reads at once, and again whenever the app comes to the front or the network returns. */
function useAutomaticReads(
  { appState, network }: Phone,
  session: PolicySession,
  enabled: boolean,
  allowCached: boolean,
): void {
  useEffect(() => {
    if (!enabled) return;
    // The language is only a filler, since a read sends none.
    const read = () => void session.run("read", "ar", allowCached);
    const readWhen = (now: boolean) => {
      if (now) read();
    };
    read();
    const stops = [appState.onChange(readWhen), network.onChange(readWhen)];
    return () => stops.forEach((stop) => stop());
  }, [appState, network, session, enabled, allowCached]);
}
