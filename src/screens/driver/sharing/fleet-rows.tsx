import { clockTime } from "../../../i18n/display";
import { type Translate } from "../../../i18n/translate";
import { type FleetDay, type readFleetDelivery, riyadhTimestamp } from "../../../tracking/base/fleet-store";
import { T } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

export type FleetDelivery = Awaited<ReturnType<typeof readFleetDelivery>>;

/** What became of the positions that the shift has sent. */
export function FleetRows({ fleet }: { fleet: FleetDelivery | "error" | null }) {
  const t = useT();
  if (fleet === null) return null;
  if (fleet === "error") return <T size="sm">{t("driver.fleet.unknown")}</T>;
  const { row, day, positions, ends } = fleet;
  return (
    <>
      <T size="sm">
        {row?.last_position
          ? t("driver.fleet.lastPosition", { time: clockTime(row.last_position) })
          : t("driver.fleet.noPosition")}
      </T>
      {row?.last_end && <T size="sm">{t("driver.fleet.lastEnd", { time: clockTime(row.last_end) })}</T>}
      {row && <T size="sm">{outcomeText(t, row)}</T>}
      <FleetDayRows day={day} />
      <T size="sm">{t("driver.fleet.waiting", { positions, ends })}</T>
    </>
  );
}

/** Today's positions and what the server did with them. */
export function FleetDayRows({ day }: { day: FleetDay }) {
  const t = useT();
  const { totals, reasons, claim, lastSent } = day;
  const unknown = t("driver.safety.sensorUnknown");
  const known = (count: number | undefined, uncounted: number | undefined) =>
    uncounted ? unknown : (count ?? 0);
  return (
    <>
      <T size="sm">
        {t("driver.fleet.day.sent", {
          n: totals?.sent ?? 0,
          time: lastSent === null ? unknown : riyadhTimestamp(lastSent),
        })}
      </T>
      <T size="sm">
        {t("driver.fleet.day.result", {
          stored: known(totals?.stored, totals?.unknown_stored),
          recorded: known(totals?.recorded, totals?.unknown),
          retired: known(totals?.retired, totals?.unknown),
          held: known(totals?.held, totals?.unknown),
        })}
      </T>
      <T size="sm">{t("driver.fleet.day.trip", { state: t(`driver.fleet.day.${claim}`) })}</T>
      {reasons.map(({ kind, reason, n }) => (
        <T key={`${kind} ${reason}`} size="sm">
          {t("driver.fleet.day.reason", {
            kind: t(`driver.fleet.day.${kind}`),
            reason: t(`driver.fleet.reason.${reason}`),
            n,
          })}
        </T>
      ))}
    </>
  );
}

function outcomeText(t: Translate, { outcome, code }: NonNullable<FleetDelivery["row"]>): string {
  // Held back by a refusal of the server, not by what it said of the records.
  const shown = outcome === "held" && code !== null ? "failed" : outcome;
  return t(`driver.fleet.outcome.${shown}`, { code: code ?? "—" });
}
