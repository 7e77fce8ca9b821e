/*
 * Turns the groups of waiting safety records into lines of text under a title. The component takes
 * the translator and the clock from its hooks and hands them to groupLines, a plain function that
 * also words the states of loading, failure and an empty queue.
 */
import { type Translate } from "../../../i18n/translate";
import { type SafetyQueueEntry } from "../../../tracking";
import { useCore } from "../../../ui/core";
import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { safetyResultText, safetyRetryText } from "../sync/queue-text";

interface SafetyQueueDetailsProps {
  /** The waiting records in groups; null while they are being read. */
  groups: readonly SafetyQueueEntry[] | "error" | null;
}

/** Lists which records of driving safety wait to be sent, and why. */
export function SafetyQueueDetails({ groups }: SafetyQueueDetailsProps) {
  const t = useT();
  const { clock } = useCore().phone;
  return (
    <>
      <AdaptedText weight="700">{t("driver.safety.queue.title")}</AdaptedText>
      {groupLines(t, groups, clock.now()).map((line, index) => (
        <AdaptedText key={index} size="sm">
          {line}
        </AdaptedText>
      ))}
    </>
  );
}

function groupLines(t: Translate, groups: SafetyQueueDetailsProps["groups"], now: number): string[] {
  // Null and "error" are ruled out before the length is read, since a string has a length too.
  if (groups === null) return [t("common.loading")];
  if (groups === "error") return [t("driver.safety.queue.error")];
  if (groups.length === 0) return [t("driver.safety.queue.empty")];
  return groups.map((group) => {
    const line = t("driver.safety.queue.group", {
      kind: t(`driver.safety.queue.kind.${group.kind}`),
      scope: t(`driver.safety.queue.scope.${group.scope}`),
      count: group.count,
      result: safetyResultText(t, group.result),
    });
    // A group without a retry text ends after its result, since the filter drops the empty part
    // and with it the separator.
    return [line, safetyRetryText(t, group, now)].filter(Boolean).join(" · ");
  });
}
