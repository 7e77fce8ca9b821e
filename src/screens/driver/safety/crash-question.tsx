import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { useState } from "react";
import { type LayoutChangeEvent, StyleSheet, View, type ViewProps } from "react-native";
import { riyadhTimestamp, secondsLeft } from "../../../i18n/saudi-time";
import { type CrashRow, crashStatusMessage } from "../../../tracking";
import { AdaptedText, Button, InfoButton, layout, Spoken } from "../../../ui/kit";
import { Glyph } from "../../../ui/theme/glyph";
import { useT } from "../../../ui/theme/i18n";
import { marks } from "../../../ui/theme/marks";
import { useTheme } from "../../../ui/theme/theme";
import { CrashCalls } from "./crash-calls";
import { CrashAnswerButton, CrashCountdown } from "./crash-pieces";
import { type CrashPrompt, type CrashPromptState } from "./crash-prompt";
import { RepeatCrashTest } from "./repeat-crash-test";

interface CrashQuestionProps {
  subject: string;
  prompt: CrashPrompt;
  state: CrashPromptState;
  /** The crash that the driver is asked about. */
  crash: CrashRow;
}

/**
 * Asks the driver whether he is all right. No button moves before or after his answer, since he may go on tapping and
 * each button means something else.
 */
export function CrashQuestion({ subject, prompt, state, crash }: CrashQuestionProps) {
  const t = useT();
  const { crashes, now, busy, saveFailed } = state;
  const { answer, latest } = crash;
  const allAnswered = crashes.every((one) => one.answer);
  const hasAnswered = latest === "ok" || latest === "help";
  return (
    <>
      {/* This space centres a short page, and keeps its height when buttons appear below, so that nothing moves. */}
      <Room style={styles.rest} />
      <AdaptedText heading size="xl" weight="700" style={styles.centred}>
        {t("driver.safety.question")}
      </AdaptedText>
      <Room style={styles.state}>
        {answer ? (
          <SendingStatus crash={crash} explained={allAnswered} />
        ) : (
          <>
            <CrashCountdown deadline={crash.deadline} now={now} />
            <AdaptedText weight="600" style={styles.centred}>
              {t("driver.safety.countdown", { seconds: secondsLeft(crash.deadline, now) })}
            </AdaptedText>
          </>
        )}
        {hasAnswered && (
          <AdaptedText style={styles.centred}>
            {t(latest === "ok" ? "driver.safety.answeredOk" : "driver.safety.answeredHelp")}
          </AdaptedText>
        )}
      </Room>
      <CrashAnswerButton
        title={t("driver.safety.ok")}
        disabled={busy || latest === "ok"}
        onPress={() => void prompt.respond("ok")}
      />
      <View collapsable={false} aria-hidden={latest === "help"} style={latest === "help" && styles.gone}>
        <CrashAnswerButton
          help
          title={t("driver.safety.help")}
          disabled={busy || latest === "help"}
          onPress={() => void prompt.respond("help")}
        />
      </View>
      {/* Shown right below the answers, where a driver who has just pressed one sees the message. */}
      {saveFailed && (
        <Spoken urgent>
          <AdaptedText tone="danger">{t("driver.safety.saveFailed")}</AdaptedText>
        </Spoken>
      )}
      <CrashCalls subject={subject} trip={crash.trip} />
      {answer && <Button title={t("driver.safety.close")} variant="secondary" onPress={prompt.close} />}
      {hasAnswered && allAnswered && <RepeatCrashTest subject={subject} trip={crash.trip} now={now} />}
      {answer &&
        crashes
          .filter(({ id }) => id !== crash.id)
          .map(({ id, deadline }) => (
            <Button
              key={id}
              title={t("driver.safety.other", {
                time: riyadhTimestamp(deadline - DRIVING_SAFETY.answerMs, "time"),
              })}
              variant="secondary"
              onPress={() => prompt.show(id)}
            />
          ))}
      <View style={styles.rest} />
    </>
  );
}

/**
 * A space that never becomes lower, since a shorter text, such as that of the last seconds, would draw the buttons up.
 */
export function Room({ style, children }: Pick<ViewProps, "style" | "children">) {
  const [height, setHeight] = useState<number>();
  const measure = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);
  return (
    // On a phone, a space that also grew would add what is free to its least height, each time it is measured.
    <View onLayout={measure} style={[style, height !== undefined && { flexGrow: 0, minHeight: height }]}>
      {children}
    </View>
  );
}

/** Says whether the driver's answer has arrived, or the alert that is sent when he gives none. */
function SendingStatus({ crash, explained }: { crash: CrashRow; explained: boolean }) {
  const palette = useTheme();
  const t = useT();
  return (
    <View style={[layout.row, styles.status]}>
      <Glyph size={20} color={palette.text} strokeWidth={2.5}>
        {crash.pending ? marks.clock : marks.check}
      </Glyph>
      <Spoken style={styles.statusText}>
        <AdaptedText weight="600">{t(crashStatusMessage(crash))}</AdaptedText>
      </Spoken>
      {explained && (
        <InfoButton title={t("driver.sheet.crashStatus.title")} body={t("driver.sheet.crashStatus.body")} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  rest: { flexGrow: 1 },
  state: { justifyContent: "center", gap: 12 },
  gone: { opacity: 0 },
  centred: { textAlign: "center" },
  status: { justifyContent: "center" },
  statusText: { flexShrink: 1 },
});
