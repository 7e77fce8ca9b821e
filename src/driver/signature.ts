import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";

/** A stroke with fewer points is a tap. */
export const REAL_STROKE_POINTS = 3;

export function hasRealStroke(strokes: SignatureStrokes): boolean {
  return strokes.some((points) => points.length >= REAL_STROKE_POINTS);
}

/** A pad with nothing but taps is empty; beside a real stroke the short ones (dots of letters) stay. */
export function keptStrokes(strokes: SignatureStrokes): SignatureStrokes {
  return hasRealStroke(strokes) ? [...strokes] : [];
}
