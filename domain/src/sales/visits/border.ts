import { BORDER_RINGS } from "./border-rings.ts";

type Corner = readonly [lng: number, lat: number];

let parsed: readonly (readonly Corner[])[] | null = null;

const parseRings = () =>
  BORDER_RINGS.map((ring) =>
    ring.split(" ").map((corner): Corner => {
      const [lng, lat] = corner.split(",");
      return [Number(lng), Number(lat)];
    }),
  );

/** Whether a point lies inside Saudi Arabia's borders. */
export function isSaudiLocation({ lat, lng }: { lat: unknown; lng: unknown }): boolean {
  if (!Number.isFinite(lat) || !Number.isFinite(lng)) return false;
  parsed ??= parseRings();
  return parsed.some((ring) => isInside(ring, Number(lng), Number(lat)));
}

/** Whether a point is inside a ring: a ray from there to the east crosses the ring an odd number of times. */
function isInside(ring: readonly Corner[], lng: number, lat: number): boolean {
  let inside = false;
  for (let i = 1; i < ring.length; i += 1) {
    const [x1, y1] = ring[i - 1]!;
    const [x2, y2] = ring[i]!;
    if (y1 > lat !== y2 > lat && lng < ((x2 - x1) * (lat - y1)) / (y2 - y1) + x1) inside = !inside;
  }
  return inside;
}
