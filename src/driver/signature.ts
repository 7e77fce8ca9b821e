/** A stroke with fewer points is a tap. */
const REAL_STROKE_POINTS = 3;

/** A pad with nothing but taps is empty; beside a real stroke the short ones (dots of letters) stay. */
export function keptStrokes<Stroke extends readonly unknown[]>(strokes: readonly Stroke[]): Stroke[] {
  return hasRealStroke(strokes) ? [...strokes] : [];
}

export function hasRealStroke(strokes: readonly (readonly unknown[])[]): boolean {
  return strokes.some((points) => points.length >= REAL_STROKE_POINTS);
}
