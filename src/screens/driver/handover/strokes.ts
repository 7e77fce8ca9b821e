import { normaliseStrokes, signatureSize, type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { SIGNATURE_BOX, SIGNATURE_MAX_BYTES, SIGNATURE_MAX_POINTS } from "@tarvo/domain/delivery/vocabulary";

/** The pad's width divided by its height. */
export const PAD_ASPECT = 2;
/** The least distance between two points, in layout units, since a slow finger would pile up points. */
const MIN_POINT_GAP = 2;
const SIGNATURE_MAX_STROKES = 200;

export interface PadPoint {
  x: number;
  y: number;
}
export type PadStroke = PadPoint[];
export interface PadSize {
  width: number;
  height: number;
}

/** Adds the point unless it lies too near to the last one, and says whether it did. */
export function appendPoint(stroke: PadStroke, point: PadPoint): boolean {
  const last = stroke.at(-1);
  if (last && Math.hypot(point.x - last.x, point.y - last.y) < MIN_POINT_GAP) return false;
  stroke.push(point);
  return true;
}

/** What was drawn, small enough to be sent; null when the pad is empty. */
export function toSignature(strokes: readonly PadStroke[], size: PadSize): SignatureStrokes | null {
  const signature = capStrokes(normaliseStrokes(strokes, size));
  return signature.length > 0 ? signature : null;
}

/** Keeps the longest strokes, and fewer points of each until the signature is within its limits. */
export function capStrokes(strokes: SignatureStrokes): SignatureStrokes {
  let kept = longestStrokes(strokes.filter((stroke) => stroke.length > 0));
  while (isTooLarge(kept)) {
    const thinned = kept.map(thin);
    if (thinned.every((stroke, index) => stroke.length === kept[index]?.length)) break;
    kept = thinned;
  }
  return kept;
}

/** A stored signature in the units of a pad. */
export function denormaliseStrokes(signature: SignatureStrokes, { width, height }: PadSize): PadStroke[] {
  const scale = Math.max(width, height, 1) / SIGNATURE_BOX;
  return signature.map((stroke) => stroke.map(([x, y]) => ({ x: x * scale, y: y * scale })));
}

/** The stroke as the `d` of a vector path; a single point becomes a tick that a round cap makes a dot. */
export function strokePath(stroke: readonly PadPoint[]): string {
  const [first, ...rest] = stroke.map(({ x, y }) => `${tenths(x)} ${tenths(y)}`);
  if (first === undefined) return "";
  return rest.length === 0 ? `M${first}l0.1 0` : `M${first}${rest.map((point) => `L${point}`).join("")}`;
}

function longestStrokes(strokes: SignatureStrokes): SignatureStrokes {
  if (strokes.length <= SIGNATURE_MAX_STROKES) return strokes;
  const longest = [...strokes].sort((one, other) => other.length - one.length);
  const kept = new Set(longest.slice(0, SIGNATURE_MAX_STROKES));
  return strokes.filter((stroke) => kept.has(stroke));
}

function isTooLarge(strokes: SignatureStrokes): boolean {
  const { points, bytes } = signatureSize(strokes);
  return points > SIGNATURE_MAX_POINTS || bytes > SIGNATURE_MAX_BYTES;
}

/** Every other point, and always the last one. */
function thin(stroke: SignatureStrokes[number]): SignatureStrokes[number] {
  if (stroke.length <= 2) return stroke;
  return stroke.filter((_point, index) => index % 2 === 0 || index === stroke.length - 1);
}

function tenths(length: number): number {
  return Math.round(length * 10) / 10;
}
