/*
 * Shows the signed-in employee's tasks and lets them be refreshed, filtered and opened. The route
 * settles who the person is, the screen loads on focus and lays out banner, buttons and list, and
 * the list itself keeps only view choices: which filter is on and which card is open. State comes
 * down from the work object as props, and loads go back to it as calls. Nothing here catches
 * errors, since a failed step arrives as part of that state.
 */
import { type MyTasks } from "@tarvo/domain/people/work-tasks";
import { Redirect, router, useFocusEffect } from "expo-router";
import { useCallback, useState } from "react";
import { View } from "react-native";
import { sharedLocale } from "../../../i18n/locales";
import { identity } from "../../../services/sign-in/identity";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { policyLabels } from "../../../ui/frame/policy-labels";
import { SessionEnded } from "../../../ui/frame/session-ended";
import { AdaptedText, Button, Card, InfoButton, layout, Notice, NoticeStack } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useI18n } from "../../../ui/theme/i18n";
import { taskTime } from "../dates";
import { QuoteFollowUps } from "../quote-follow-ups";
import { type MyDayState, type MyDayWork } from "./my-day-work";
import { TaskCard } from "./task-card";
import { currentTask, emptyText } from "./task-rules";
import { useMyDay } from "./use-my-day";

export function MyDayRoute() {
  const { session } = useAuth();
  const subject = session && identity(session.accessToken);
  if (!session || !subject) return <Redirect href="/sign-in" />;
  // The key holds the person and the roles, so a change of either builds the screen anew and no
  // open card or filter choice passes to the next user. A new token for the same person and roles
  // leaves it mounted.
  return <MyDayScreen key={`${subject} ${session.roles.join(",")}`} subject={subject} />;
}

export function MyDayScreen({ subject }: { subject: string }) {
  const { locale, t } = useI18n();
  const { signInEnded } = useAuth();
  const { work, state } = useMyDay(subject);
  const { list, readAt, busy, draftsReady } = state;
  // Without the stable callback the effect would run again after every render, and as each load
  // changes the state, the loads would never end. The void keeps the promise from being returned
  // as if it were a cleanup function.
  useFocusEffect(useCallback(() => void work.load(), [work]));

  // Shown in the banner, which is in sight wherever in the list the task is and doesn't move its steps.
  const outcome = outcomeOf(state, signInEnded);
  const help = `${t("work.help")}\n${t("work.online")}`;
  // The list waits for the drafts too, since reading them replaces the whole draft record and
  // would wipe a reply typed before. A failed read also sets draftsReady, so the tasks still
  // appear, with a notice above them.
  return (
    <DriverScreen
      title={t("work.title")}
      titleAccessory={<InfoButton title={t("work.howItWorks")} body={help} />}
      bottomInset={false}
      banner={[
        outcome && <NoticeStack key="outcome" notices={[{ ...outcome, label: t(outcome.label) }]} />,
        signInEnded && <SessionEnded key="ended" />,
      ]}
      onRefresh={work.load}
    >
      <Button
        variant="secondary"
        title={t(busy ? "work.loading" : "work.refresh")}
        disabled={busy}
        onPress={() => void work.load()}
      />
      {readAt && (
        <AdaptedText tone="muted" size="sm">
          {t("work.readAt", { time: taskTime(readAt, locale) })}
        </AdaptedText>
      )}
      {state.draftFailure && <Notice tone="danger">{t("work.draftFailed")}</Notice>}
      {list && draftsReady ? (
        <TaskList list={list} state={state} work={work} />
      ) : (
        <AdaptedText tone="muted">{t(busy || !draftsReady ? "work.loading" : "work.notLoaded")}</AdaptedText>
      )}
      <Button
        variant="secondary"
        title={policyLabels[sharedLocale(locale)].link}
        onPress={() => router.navigate("/workplace-policy")}
      />
    </DriverScreen>
  );
}

/** What became of the last step. Where no list has ever loaded, or the session has ended, the page itself says so. */
function outcomeOf({ list, failure, confirmed }: MyDayState, signInEnded: boolean) {
  // Each step clears failure and confirmed when it starts, so the banner speaks of the latest one.
  // A load can set confirmed as well, when it finds an unanswered reply among the messages.
  if (failure === "update") return { key: "refused", tone: "danger", label: "work.updateFailed" } as const;
  const isOld = failure === "load" && list !== null && !signInEnded;
  if (isOld) return { key: "old", tone: "danger", label: "work.loadFailed" } as const;
  return confirmed ? ({ key: "confirmed", tone: "success", label: "work.confirmed" } as const) : null;
}

interface TaskListProps {
  list: MyTasks;
  state: MyDayState;
  work: MyDayWork;
}

function TaskList({ list, state, work }: TaskListProps) {
  const { t } = useI18n();
  const [showAll, setShowAll] = useState(false);
  const [expanded, setExpanded] = useState<string | null>(null);
  // The updater form needs no dependencies, so toggle stays the same function and gives memoised
  // cards no cause to redraw. Opening one card closes the other, as there is one slot.
  const toggle = useCallback((id: string) => setExpanded((open) => (open === id ? null : id)), []);
  if (!list.employeeLinked) {
    return (
      <Card>
        <AdaptedText>{t("work.unlinked")}</AdaptedText>
      </Card>
    );
  }

  const { tasks, total, nextCursor, quoteFollowUps = [] } = list;
  const visible = showAll ? tasks : tasks.filter(currentTask);
  const showEverything = () => setShowAll(true);
  // The partial notice covers two cases: 20 tasks of 45 with a cursor, which further pages can
  // fill, and 1 of 2 without a cursor, which they can't. Busy is passed on to the open card alone,
  // so a starting step doesn't redraw the closed ones.
  return (
    <>
      {/* If there is no next page, the missing tasks are those that can't be read. */}
      {(nextCursor || tasks.length < total) && (
        <View style={layout.row}>
          <View style={layout.grow}>
            <Notice>{t("work.partial", { loaded: tasks.length, total })}</Notice>
          </View>
          {nextCursor && (
            <InfoButton title={t("work.sheet.partialList.title")} body={t("work.sheet.partialList.body")} />
          )}
        </View>
      )}
      <View role="radiogroup" style={layout.row}>
        <View style={layout.half}>
          <Button selected={!showAll} title={t("work.current")} onPress={() => setShowAll(false)} />
        </View>
        <View style={layout.half}>
          <Button selected={showAll} title={t("work.all")} onPress={showEverything} />
        </View>
      </View>
      <QuoteFollowUps rows={quoteFollowUps} />
      {visible.length === 0 && quoteFollowUps.length === 0 && (
        <Card>
          <AdaptedText>{t(emptyText(list))}</AdaptedText>
          {!showAll && tasks.length > 0 && (
            <Button variant="secondary" title={t("work.all")} onPress={showEverything} />
          )}
        </Card>
      )}
      {visible.map((task) => (
        <TaskCard
          key={task.id}
          task={task}
          open={task.id === expanded}
          toggle={toggle}
          busy={task.id === expanded && state.busy}
          draft={state.drafts[task.id] ?? ""}
          work={work}
        />
      ))}
      {nextCursor && (
        <Button
          variant="secondary"
          title={t("work.more")}
          disabled={state.busy}
          onPress={() => void work.loadMore()}
        />
      )}
    </>
  );
}
