import { isSaudiLocation } from "@tarvo/domain/sales/visits/border";
import { type Measure, medianMs } from "./measure";

const POINTS = 10_000;

/** Points all over the peninsula, as many as a whole customer book has. */
export function benchBorder(): Measure[] {
  const points = Array.from({ length: POINTS }, (_, i) => ({
    lat: 16 + ((i * 7) % 170) / 10,
    lng: 34.5 + ((i * 13) % 212) / 10,
  }));
  let inside = 0;
  const ms = medianMs(() => (inside = points.filter(isSaudiLocation).length));
  const baselineMs = medianMs(() => points.filter(({ lat, lng }) => lat > 16 && lng > 34.5).length);
  return [
    {
      name: `border test of ${POINTS} points`,
      ms,
      baseline: "a box",
      baselineMs,
      limitMs: 300,
      holds: inside > 0 && inside < POINTS,
    },
  ];
}
