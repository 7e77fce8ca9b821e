import { angleDifference, course, distanceMeters } from "./geometry.ts";
import { noiseBetween, secondsBetween, speedBetween, type Place } from "./gps-fix.ts";

const STRAIGHTNESS = 0.9;
const LEGS_STRAIGHTNESS = 0.88;
const LEGS_COURSE_DEG = 45;

export interface Displacement {
  speedMps: number;
  headingDeg: number;
}

/** The way between the last three fixes of a track. */
export interface LatestLegs {
  from: Place;
  via: Place;
  to: Place;
  first: { distance: number; seconds: number };
  last: { distance: number; seconds: number };
  span: number;
  courseDeg: number;
  straight: boolean;
}

/** Of three places the one nearest to the other two: a single stray position drops out. */
export function representative(p: Place, q: Place, r: Place): Place {
  const pq = distanceMeters(p, q);
  const pr = distanceMeters(p, r);
  const qr = distanceMeters(q, r);
  if (pr <= pq && qr <= pq) return r;
  return qr <= pr ? q : p;
}

/** Speed and direction of a way that is straight and stands out of the noise of its places, else null. */
export function displacement(places: readonly Place[], minimumM: number): Displacement | null {
  const [start, middle, end] = [places[0], places[Math.floor(places.length / 2)], places[places.length - 1]];
  if (places.length < 3 || !start || !middle || !end) return null;
  const span = distanceMeters(start, end);
  const firstHalf = distanceMeters(start, middle);
  const lastHalf = distanceMeters(middle, end);
  const standsOut =
    span > Math.max(minimumM, noiseBetween(start, end)) &&
    firstHalf > Math.max(start.accuracyM, middle.accuracyM) &&
    lastHalf > Math.max(middle.accuracyM, end.accuracyM);
  if (!standsOut || span < STRAIGHTNESS * (firstHalf + lastHalf)) return null;
  return { speedMps: speedBetween(start, end), headingDeg: course(middle, end) };
}

export function latestLegs(fixes: readonly Place[]): LatestLegs | null {
  const [from, via, to] = fixes.slice(-3);
  if (!from || !via || !to) return null;
  const first = { distance: distanceMeters(from, via), seconds: secondsBetween(from, via) };
  const last = { distance: distanceMeters(via, to), seconds: secondsBetween(via, to) };
  const span = distanceMeters(from, to);
  return {
    from,
    via,
    to,
    first,
    last,
    span,
    courseDeg: course(from, to),
    straight: span >= LEGS_STRAIGHTNESS * (first.distance + last.distance),
  };
}

/** Whether both legs are about as long as the speed says, and lead the way of the heading when one is given. */
export function latestLegsAgree(legs: LatestLegs | null, speedMps: number, headingDeg?: number): boolean {
  if (!legs?.straight) return false;
  const matches = [legs.first, legs.last].every(({ distance, seconds }) => {
    const expected = speedMps * seconds;
    return distance >= 0.45 * expected && distance <= 2 * expected;
  });
  return (
    matches && (headingDeg === undefined || angleDifference(legs.courseDeg, headingDeg) <= LEGS_COURSE_DEG)
  );
}
