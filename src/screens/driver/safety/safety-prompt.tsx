/*
 * Draws the crash question in a modal above the current screen. An external prompt object holds
 * the state, an effect starts it, and the component draws itself again on what it reports. An
 * answered crash that the driver closed leaves a button that opens the question again.
 */
import { useEffect, useMemo, useSyncExternalStore } from "react";
import { Modal, StyleSheet } from "react-native";
import { SafeAreaProvider, SafeAreaView } from "react-native-safe-area-context";
import { useCore } from "../../../ui/core";
import { Button, SteadyScroll, TapShield, useCountedModal, useCrashCountdownPriority } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";
import { WholeScreen } from "../../../ui/theme/whole-screen";
import { createCrashPrompt, currentCrash } from "./crash-prompt";
import { CrashQuestion } from "./crash-question";

/** Asks after a possible crash whether the driver is all right, over whatever screen is open. */
export function SafetyPrompt({ subject }: { subject: string }) {
  const palette = useTheme();
  const t = useT();
  const { phone, tracking } = useCore();
  // The state lives in this object, so it must outlast a render; another subject gets a prompt of
  // his own.
  const prompt = useMemo(
    () => createCrashPrompt({ ...phone, subject, tracking }),
    [phone, subject, tracking],
  );
  // What `start` returns becomes the effect's cleanup.
  useEffect(() => prompt.start(), [prompt]);
  const state = useSyncExternalStore(prompt.subscribe, prompt.getState, prompt.getState);
  const crash = currentCrash(state);
  // Closing counts just for an answered crash with the same id. If "a" was closed and "b" becomes
  // the current crash, the modal opens again.
  const isClosed = crash !== null && crash.answer !== null && state.closedId === crash.id;
  useCrashCountdownPriority(crash !== null && !crash.answer);
  useCountedModal(crash !== null && !isClosed);

  // The returns come after the hooks, which have to run even when there is nothing to show.
  if (!crash) return null;
  if (isClosed) {
    return (
      <SafeAreaView edges={["bottom"]} style={[styles.reopen, { backgroundColor: palette.surface }]}>
        <Button title={t("driver.safety.reopen")} variant="secondary" onPress={prompt.reopen} />
      </SafeAreaView>
    );
  }
  // The key gives another crash a fresh CrashQuestion, so no local state carries over from the
  // last one.
  return (
    <Modal
      aria-label={t("driver.safety.question")}
      animationType="fade"
      onRequestClose={prompt.close}
      statusBarTranslucent
      navigationBarTranslucent
    >
      <SafeAreaProvider>
        <WholeScreen style={{ backgroundColor: palette.background }}>
          <TapShield urgent topic={`${crash.id} ${crash.latest}`} style={styles.fill}>
            <SteadyScroll keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
              <CrashQuestion key={crash.id} subject={subject} prompt={prompt} state={state} crash={crash} />
            </SteadyScroll>
          </TapShield>
        </WholeScreen>
      </SafeAreaProvider>
    </Modal>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, gap: 12, paddingHorizontal: spacing.md, paddingVertical: spacing.xs },
  reopen: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
});
