import * as z from "zod";
import { afterFields } from "../fields.ts";
import { SIGNATURE_BOX, SIGNATURE_MAX_BYTES, SIGNATURE_MAX_POINTS } from "./vocabulary.ts";

const coordinate = z.int().min(0).max(SIGNATURE_BOX);
const stroke = z
  .array(z.tuple([coordinate, coordinate]))
  .min(1)
  .max(SIGNATURE_MAX_POINTS);

/** A receiver's signature: strokes of [x, y] on a square grid. */
export const SignatureStrokesSchema = z
  .array(stroke)
  .min(1)
  .max(200)
  .superRefine((strokes, context) => {
    const { points, bytes } = signatureSize(strokes);
    const refuse = (message: string) => context.addIssue({ code: "custom", message });
    if (points > SIGNATURE_MAX_POINTS) refuse(`At most ${SIGNATURE_MAX_POINTS} points`);
    if (bytes > SIGNATURE_MAX_BYTES) refuse(`At most ${SIGNATURE_MAX_BYTES} bytes`);
  }, afterFields);
export type SignatureStrokes = z.infer<typeof SignatureStrokesSchema>;

/** Points of all strokes together, and the length of their JSON text. */
export function signatureSize(strokes: SignatureStrokes): { points: number; bytes: number } {
  return {
    points: strokes.reduce((sum, points) => sum + points.length, 0),
    bytes: JSON.stringify(strokes).length,
  };
}

/** Turns what was drawn on a pad into the signature grid, keeping its proportions. */
export function normaliseStrokes(
  strokes: readonly (readonly { x: number; y: number }[])[],
  pad: { width: number; height: number },
): SignatureStrokes {
  const scale = SIGNATURE_BOX / Math.max(pad.width, pad.height, 1);
  const onGrid = (length: number) => Math.min(SIGNATURE_BOX, Math.max(0, Math.round(length * scale)));
  return strokes
    .map((drawn) => {
      const kept: SignatureStrokes[number] = [];
      for (const { x, y } of drawn) {
        const point: [number, number] = [onGrid(x), onGrid(y)];
        const last = kept.at(-1);
        if (!last || last[0] !== point[0] || last[1] !== point[1]) kept.push(point);
      }
      return kept;
    })
    .filter((kept) => kept.length > 0);
}
