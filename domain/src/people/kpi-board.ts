import { type SalesReturnAttribution } from "../sales/reports/sales-figures.ts";
import { type KpiPerson } from "./kpi-records.ts";
import { type KpiTrack } from "./kpi-scoring.ts";

/** A track's people as the board lists them, and how many of them have left, listed or not. */
export function kpiBoardOf(people: readonly KpiPerson[], track: KpiTrack, includeFormer: boolean) {
  const all = people.filter((person) => person.track === track);
  const listed = includeFormer ? all : all.filter(({ status }) => status === "current");
  return {
    ranked: listed
      .filter(({ ranking }) => ranking.rank !== null)
      .sort((a, b) => a.ranking.rank! - b.ranking.rank!),
    unranked: listed.filter(({ ranking }) => ranking.rank === null),
    former: all.filter(({ status }) => status === "former").length,
  };
}

/** Whether sales figures may still change because some returns belong to nobody yet. */
export function provisionalReturnAttribution(attribution?: SalesReturnAttribution | null): boolean {
  return attribution?.complete !== true || attribution.scopeUncertain;
}
