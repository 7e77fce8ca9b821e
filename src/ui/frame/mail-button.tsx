import { openBrowserAsync } from "expo-web-browser";
import { useEffect, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { ignore } from "../../async/ignore";
import { config } from "../../config";
import { sharedLocale } from "../../i18n/locales";
import { type ApiClient } from "../../services/platform/api-client";
import { MeAnswerSchema } from "../../services/platform/driver-api";
import { parseAnswer } from "../../services/platform/read-answer";
import { useBusy } from "../busy";
import { useCore } from "../core";
import { Spoken } from "../kit";
import { useAuth } from "../session/auth-context";
import { TextInAppFont } from "../theme/fonts";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize } from "../theme/tokens";
import { matchesMailUser, nativeMailSubject, nativeMailUrl } from "./mail";

async function ownsMailbox(apiClient: ApiClient, subject: string): Promise<boolean> {
  return matchesMailUser(subject, parseAnswer(MeAnswerSchema, await apiClient.getMe()));
}

/** Opens the user's mailbox in the browser; shown once the server has confirmed that there is one. */
export function EmployeeMailButton() {
  const { phone, services } = useCore();
  const { accessToken, apiClient } = services;
  const palette = useTheme();
  const { locale, t } = useI18n();
  const { session } = useAuth();
  const { busy, run } = useBusy();
  const [failed, setFailed] = useState(false);
  const [confirmed, setConfirmed] = useState<string | null>(null);
  const mode = session?.mode;
  const subject = nativeMailSubject(mode, session?.accessToken, config.apiBaseUrl);

  useEffect(() => {
    if (!subject) return;
    let current = true;
    ownsMailbox(apiClient, subject).then(
      (owns) => current && owns && setConfirmed(subject),
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [apiClient, subject]);

  if (!subject || subject !== confirmed) return null;

  const open = async () => {
    setFailed(false);
    try {
      if (!(await ownsMailbox(apiClient, subject))) return setConfirmed(null);
      const { uuid, sha256 } = phone.random;
      const url = await nativeMailUrl(sharedLocale(locale), subject, uuid(), sha256);
      // Looked up once more, since somebody else may have signed in since the button was drawn.
      const current = nativeMailSubject(mode, await accessToken(), config.apiBaseUrl);
      // Opens in the app's own task, since in a task of its own the mailbox would wait among the recent apps for the
      // next user.
      if (current === subject) await openBrowserAsync(url, { dismissButtonStyle: "done", createTask: false });
    } catch (error) {
      ignore(error);
      setFailed(true);
    }
  };
  return (
    <View>
      <Pressable
        role="button"
        // Always labelled, since without a label Android goes on calling the button "busy" once it has been.
        aria-label={t("workspace.mail")}
        aria-busy={busy}
        disabled={busy}
        onPress={() => void run(open)}
        style={({ pressed }) => [styles.button, (busy || pressed) && styles.faded]}
      >
        <TextInAppFont style={[styles.label, { color: palette.text }]}>{t("workspace.mail")}</TextInAppFont>
      </Pressable>
      {failed && (
        <Spoken urgent>
          <TextInAppFont style={[styles.failure, { color: palette.danger }]}>
            {t("workspace.mailFailed")}
          </TextInAppFont>
        </Spoken>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 48, justifyContent: "center" },
  faded: { opacity: 0.6 },
  label: { fontSize: fontSize.md, fontWeight: "600" },
  failure: { fontSize: fontSize.sm },
});
