/*
 * Draws one task as a card and, once opened, its steps, conversation and reply field. The details
 * send each change through the work object and wait for the task the server returns, so a ticked
 * step or a sent reply isn't shown ahead of the answer. The reply is no local state: what is typed
 * goes into the shared drafts and comes back as the draft prop, which is why a half-written reply
 * outlives closing the card.
 */
import { displayName } from "@tarvo/domain/foundation/names";
import { type WorkMessage, type WorkTask, type WorkTaskUpdate } from "@tarvo/domain/people/work-tasks";
import { memo } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { sharedLocale } from "../../../i18n/locales";
import { dotted, written } from "../../../i18n/written";
import {
  AdaptedText,
  Button,
  Card,
  Field,
  layout,
  Notice,
  Opened,
  RecordText,
  SwitchButton,
  TapShield,
  TextAsWritten,
} from "../../../ui/kit";
import { Glyph } from "../../../ui/theme/glyph";
import { useI18n } from "../../../ui/theme/i18n";
import { marks } from "../../../ui/theme/marks";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";
import { taskTime } from "../dates";
import { type MyDayWork } from "./my-day-work";
import { DRAFT_TEXT_MAX } from "./task-drafts";
import { mergeMessages, taskMilestones } from "./task-rules";

interface TaskProps {
  task: WorkTask;
  open: boolean;
  toggle(taskId: string): void;
  /**
   * Covers any running step, a refresh of the list included, not just an update of this task.
   */
  busy: boolean;
  draft: string;
  work: MyDayWork;
}

/** Memoised: the page may show hundreds of tasks, and typing a reply should redraw only its own. */
export const TaskCard = memo(function TaskCard(props: TaskProps) {
  const { task, open, toggle } = props;
  const { locale, t } = useI18n();
  const { editable, completed, total, next } = taskMilestones(task);
  // Serves as the button's title and, joined to the task's title, as its spoken label, so that a
  // screen reader can tell the buttons of many cards apart.
  const switchTitle = t(open ? "work.hide" : "work.open");
  return (
    <Card>
      <RecordText heading weight="700">
        {task.title}
      </RecordText>
      <AdaptedText tone={task.status === "verified" ? "success" : "muted"} size="sm">
        {t(`work.status.${task.status}`)}
      </AdaptedText>
      {task.dueAt && (
        <AdaptedText size="sm">{t("work.due", { time: taskTime(task.dueAt, locale) })}</AdaptedText>
      )}
      {total > 0 && (
        <View
          accessible
          role="progressbar"
          aria-label={t("work.milestones")}
          aria-valuemin={0}
          aria-valuemax={total}
          aria-valuenow={completed}
        >
          <AdaptedText size="sm">{t("work.progress", { done: completed, total })}</AdaptedText>
        </View>
      )}
      {editable && next && (
        <TextAsWritten size="sm">{t("work.next", { step: dotted(next.text) })}</TextAsWritten>
      )}
      <SwitchButton
        title={switchTitle}
        accessibilityLabel={`${switchTitle}: ${task.title}`}
        onPress={() => toggle(task.id)}
      />
      {open && <TaskDetails {...props} />}
    </Card>
  );
});

function TaskDetails({ task, busy, draft, work }: TaskProps) {
  const { t } = useI18n();
  const { editable, ready } = taskMilestones(task);
  // Sent trimmed but shown as typed, so a space at the end isn't swallowed while typing. A draft
  // of " ok " sends "ok"; after the answer, the work object empties the draft only if it still
  // trims to "ok". A draft of nothing but spaces gives an empty text, which disables both send
  // buttons.
  const text = draft.trim();
  // The work object drops a step that comes while another runs, so the controls that send are
  // disabled while busy. The reply field stays open for typing.
  const send = (action: WorkTaskUpdate) => void work.update(task.id, action);
  // One draft feeds both buttons: as a comment whatever the task's status, or as the text that
  // goes with "done", which also needs an editable and ready task. Steps are numbered from index +
  // 1, so the first reads 1, and a tap asks for the opposite of the step's present state.
  return (
    <Opened style={styles.details}>
      {task.detail !== "" && <Labelled label={t("work.expected")} text={task.detail} />}
      {task.meetingSummary && <Labelled label={t("work.meeting")} text={task.meetingSummary} />}
      {task.steps.map((step, index) => (
        <Step
          key={step.id}
          label={written(`${index + 1}. ${step.text}`)}
          done={step.done}
          disabled={busy || !editable}
          toggle={() => send({ action: "step", stepId: step.id, done: !step.done })}
        />
      ))}
      {task.status === "open" && (
        <Button title={t("work.received")} disabled={busy} onPress={() => send({ action: "received" })} />
      )}
      {task.status === "done" && <Notice>{t("work.awaitingVerification")}</Notice>}
      <AdaptedText heading weight="700">
        {t("work.conversation")}
      </AdaptedText>
      {task.messagesNextCursor !== null && (
        <Button
          variant="secondary"
          title={t("work.older")}
          disabled={busy}
          onPress={() => void work.loadEarlierMessages(task.id)}
        />
      )}
      <Messages messages={mergeMessages(task.messages)} />
      <Field
        label={t("work.reply")}
        value={draft}
        onChangeText={(reply) => work.editDraft(task.id, reply)}
        maxLength={DRAFT_TEXT_MAX}
        multiline
      />
      <Button
        title={t("work.sendReply")}
        disabled={busy || text === ""}
        onPress={() => send({ action: "comment", text })}
      />
      {editable && (
        <>
          <AdaptedText tone="muted" size="sm">
            {t("work.submitHint")}
          </AdaptedText>
          <Button
            title={t("work.submit")}
            disabled={busy || !ready || text === ""}
            onPress={() => send({ action: "done", text })}
          />
        </>
      )}
    </Opened>
  );
}

function Labelled({ label, text }: { label: string; text: string }) {
  return (
    <View>
      <AdaptedText weight="600" size="sm">
        {label}
      </AdaptedText>
      <RecordText>{text}</RecordText>
    </View>
  );
}

interface StepProps {
  label: string;
  done: boolean;
  disabled: boolean;
  toggle(): void;
}

/**
 * Holds no checked state of its own: the tick follows done, so a refused update leaves the box as
 * it was.
 */
function Step({ label, done, disabled, toggle }: StepProps) {
  const palette = useTheme();
  return (
    <TapShield topic={String(done)}>
      <Pressable
        role="checkbox"
        aria-label={label}
        aria-checked={done}
        disabled={disabled}
        onPress={toggle}
        style={[layout.row, styles.step, { borderBottomColor: palette.border }]}
      >
        <Glyph size={18} color={done ? palette.success : palette.textMuted}>
          {done ? marks.check : marks.ring}
        </Glyph>
        <TextAsWritten style={layout.grow}>{label}</TextAsWritten>
      </Pressable>
    </TapShield>
  );
}

function Messages({ messages }: { messages: readonly WorkMessage[] }) {
  const { locale, t } = useI18n();
  if (messages.length === 0) return <AdaptedText tone="muted">{t("work.noReplies")}</AdaptedText>;
  // The name may come out as an empty string, which ?? would let through; with || the manager
  // label takes its place and no message goes unsigned.
  const authorOf = ({ mine, authorName: name, authorNameEn: nameEn }: WorkMessage) =>
    mine ? t("work.you") : displayName({ name, nameEn }, sharedLocale(locale)) || t("work.manager");
  return messages.map((message) => (
    <View key={message.id}>
      <TextAsWritten tone="muted" size="sm">
        {dotted(authorOf(message), taskTime(message.createdAt, locale))}
      </TextAsWritten>
      <RecordText>{message.text}</RecordText>
    </View>
  ));
}

/**
 * The minimum height keeps a one-line step tall enough to tap, while longer text can still stretch
 * the row.
 */
const styles = StyleSheet.create({
  details: { gap: 12 },
  step: { minHeight: 48, borderBottomWidth: StyleSheet.hairlineWidth, paddingVertical: spacing.sm },
});
