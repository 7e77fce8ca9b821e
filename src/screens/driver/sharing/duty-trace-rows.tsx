/*
 * Lists the changes of a shift with the newest on top, or a single line while there is nothing to
 * list.
 */
import { riyadhTimestamp } from "../../../i18n/saudi-time";
import { type DutyTraceEntry } from "../../../tracking";
import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface DutyTraceRowsProps {
  /** The changes of the shift, oldest first; null while they are being read. */
  entries: readonly DutyTraceEntry[] | "error" | null;
}

/** Lists when and why the shift went on and off. */
export function DutyTraceRows({ entries }: DutyTraceRowsProps) {
  const t = useT();
  // False once there are entries, so the line is left out. Loading, a failed read and an empty
  // list each have a text of their own.
  const missing =
    entries === null
      ? t("common.loading")
      : entries === "error"
        ? t("driver.duty.trace.error")
        : entries.length === 0 && t("driver.duty.trace.empty");
  // Copied first, because `reverse` changes an array in place and the entries belong to the
  // caller.
  const rows = entries === null || entries === "error" ? [] : [...entries].reverse();
  return (
    <>
      <AdaptedText weight="700">{t("driver.duty.trace.title")}</AdaptedText>
      {missing && <AdaptedText size="sm">{missing}</AdaptedText>}
      {rows.map(({ atMs, from, to, cause }, index) => (
        <AdaptedText key={index} size="sm">
          {t("driver.duty.trace.row", {
            time: riyadhTimestamp(atMs),
            from: t(`driver.duty.trace.${from}`),
            to: t(`driver.duty.trace.${to}`),
            cause: t(`driver.duty.trace.${cause}`),
          })}
        </AdaptedText>
      ))}
    </>
  );
}
