import { type AssistantStep } from "../../foundation/assistant-records.ts";
import { type AssistantChart, type AssistantEvidence } from "../assistant-pieces.ts";

type Row = AssistantEvidence["rows"][number];

/** The rows that a chart draws; null when its step has none that fit it. */
export function chartRows(
  chart: AssistantChart,
  steps: readonly Pick<AssistantStep, "ref" | "status" | "evidence">[],
): Row[] | null {
  const evidence = steps.find(({ ref, status }) => ref === chart.stepRef && status === "done")?.evidence;
  if (!evidence || evidence.rows.length === 0) return null;
  const { x, y, type } = chart;
  const used = [x, ...y];
  const fits =
    new Set(used).size === used.length &&
    used.every((column) => evidence.columns.includes(column)) &&
    (type !== "donut" || y.length === 1) &&
    evidence.rows.every((row) => canBeDrawn(chart, row)) &&
    y.every((column) => evidence.rows.some((row) => Number.isFinite(row[column])));
  return fits ? evidence.rows : null;
}

function canBeDrawn(chart: AssistantChart, row: Row): boolean {
  const category = row[chart.x];
  if (typeof category !== "string" && typeof category !== "number") return false;
  if (isNoDataRow(chart, row)) return true;
  return chart.y.every((column) => {
    const value = row[column];
    return Number.isFinite(value) && (chart.type !== "donut" || Number(value) >= 0);
  });
}

/** Whether a row is a gap in the chart. */
export function isNoDataRow(chart: Pick<AssistantChart, "type" | "y">, row: Row): boolean {
  return chart.type !== "donut" && chart.y.every((column) => row[column] === null);
}
