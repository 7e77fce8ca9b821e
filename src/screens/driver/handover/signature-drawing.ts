import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { keptStrokes } from "../../../driver/signature";
import {
  appendPoint,
  denormaliseStrokes,
  type PadPoint,
  type PadSize,
  type PadStroke,
  toSignature,
} from "./strokes";

/** The strokes on a signature pad, in the pad's own units, and the signature that the form has of them. */
export function createSignatureDrawing() {
  let size: PadSize = { width: 0, height: 0 };
  let strokes: PadStroke[] = [];
  /** The signature that the form has. When the form hands this same value back, the pad draws nothing anew. */
  let formSignature: SignatureStrokes | null = null;

  const within = ({ x, y }: PadPoint): PadPoint => ({
    x: Math.min(size.width, Math.max(0, x)),
    y: Math.min(size.height, Math.max(0, y)),
  });

  return {
    strokes: (): readonly PadStroke[] => strokes,

    /** Sets the size of the pad; what is drawn grows or shrinks with the pad. */
    resize(next: PadSize): void {
      if (size.width > 0 && next.width > 0 && next.width !== size.width) {
        const scale = next.width / size.width;
        strokes = strokes.map((stroke) => stroke.map(({ x, y }) => ({ x: x * scale, y: y * scale })));
      }
      if (next.width > 0) size = next;
    },

    /** Shows the form's signature, once the pad has a size. */
    show(value: SignatureStrokes | null): void {
      if (value === formSignature || size.width === 0) return;
      formSignature = value;
      strokes = value ? denormaliseStrokes(value, size) : [];
    },

    begin(point: PadPoint): void {
      strokes = [...strokes, [within(point)]];
    },

    /** Adds a point to the stroke that is being drawn, and returns whether there is more to show. */
    extend(point: PadPoint): boolean {
      const stroke = strokes.at(-1);
      return stroke !== undefined && appendPoint(stroke, within(point));
    },

    /** Ends a stroke and returns the signature; undefined when the pad was empty and still is. */
    end(): SignatureStrokes | null | undefined {
      strokes = keptStrokes(strokes);
      const signature = toSignature(strokes, size);
      if (signature === null && formSignature === null) return undefined;
      formSignature = signature;
      return signature;
    },
  };
}
