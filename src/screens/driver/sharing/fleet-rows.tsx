/*
 * Turns a report about sent positions into lines of text. `FleetRows` deals with a report that is
 * missing or failed, then shows the details of `row`, the day's counts through `FleetDayRows`, and
 * what still waits. `FleetDayRows` can also be used alone, as it needs nothing but the day.
 */
import { clockTime, riyadhTimestamp } from "../../../i18n/saudi-time";
import { type Translate } from "../../../i18n/translate";
import { type FleetDay, type FleetReport } from "../../../tracking";
import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

/** Shows what became of the positions that were sent during the shift. */
export function FleetRows({ fleet }: { fleet: FleetReport | "error" | null }) {
  const t = useT();
  // Without a report nothing is shown, whereas a failed one gets a line that says so.
  if (fleet === null) return null;
  if (fleet === "error") return <AdaptedText size="sm">{t("driver.fleet.unknown")}</AdaptedText>;
  const { row, day, positions, ends } = fleet;
  return (
    <>
      <AdaptedText size="sm">
        {row?.last_position
          ? t("driver.fleet.lastPosition", { time: clockTime(row.last_position) })
          : t("driver.fleet.noPosition")}
      </AdaptedText>
      {row?.last_end && (
        <AdaptedText size="sm">{t("driver.fleet.lastEnd", { time: clockTime(row.last_end) })}</AdaptedText>
      )}
      {row && <AdaptedText size="sm">{outcomeText(t, row)}</AdaptedText>}
      <FleetDayRows day={day} />
      <AdaptedText size="sm">{t("driver.fleet.waiting", { positions, ends })}</AdaptedText>
    </>
  );
}

/** Shows how many positions were sent today and what the server did with them. */
export function FleetDayRows({ day }: { day: FleetDay }) {
  const t = useT();
  const { totals, reasons, claim, lastSent } = day;
  const unknown = t("driver.safety.sensorUnknown");
  // A count is shown only if nothing is missing from it, since a partial one would be too low.
  // With 40 counted and 3 uncounted the text is "unknown"; with 40 and none uncounted it is 40,
  // and without totals it is 0. Stored positions have an uncounted number of their own, while the
  // other three share one.
  const known = (count: number | undefined, uncounted: number | undefined) =>
    uncounted ? unknown : (count ?? 0);
  return (
    <>
      <AdaptedText size="sm">
        {t("driver.fleet.day.sent", {
          n: totals?.sent ?? 0,
          time: lastSent === null ? unknown : riyadhTimestamp(lastSent),
        })}
      </AdaptedText>
      <AdaptedText size="sm">
        {t("driver.fleet.day.result", {
          stored: known(totals?.stored, totals?.unknown_stored),
          recorded: known(totals?.recorded, totals?.unknown),
          retired: known(totals?.retired, totals?.unknown),
          held: known(totals?.held, totals?.unknown),
        })}
      </AdaptedText>
      <AdaptedText size="sm">
        {t("driver.fleet.day.trip", { state: t(`driver.fleet.day.${claim}`) })}
      </AdaptedText>
      {reasons.map(({ kind, reason, n }) => (
        <AdaptedText key={`${kind} ${reason}`} size="sm">
          {t("driver.fleet.day.reason", {
            kind: t(`driver.fleet.day.${kind}`),
            reason: t(`driver.fleet.reason.${reason}`),
            n,
          })}
        </AdaptedText>
      ))}
    </>
  );
}

function outcomeText(t: Translate, { outcome, code }: NonNullable<FleetReport["row"]>): string {
  // A batch that is held with an HTTP status is shown as failed, since then the server has refused the whole batch.
  const shown = outcome === "held" && code !== null ? "failed" : outcome;
  // A dash stands in for a missing code. So "held" with code 503 reads as failed with 503, while
  // "held" without a code stays held, with the dash as its code.
  return t(`driver.fleet.outcome.${shown}`, { code: code ?? "—" });
}
