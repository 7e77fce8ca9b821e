import { type SpecMap } from "../../catalogue/quotes/names/specs.ts";
import { lengthBasis } from "./size-by-length.ts";
import { type SizeFacts } from "./size-facts.ts";
import { lengthInName, multiples, piece } from "./size-readers.ts";

/** The widest and thickest section of a beam in cm, since larger sides are those of a sheet. */
const [WIDEST, THICKEST] = [31, 20];
const KG_PER_M_AND_CM2 = 0.05;
const USUAL_M = 4;

/** A timber beam by its section; null for sheets of wood. */
export function timberFacts(specs: SpecMap): SizeFacts | null {
  const { section, metres: third } = beamSize(specs);
  const [wide = 0, thick = 0] = section.sort((a, b) => b - a);
  if (wide > WIDEST || thick > THICKEST || thick <= 0) return null;
  const inName = third ?? lengthInName(specs);
  const metres = inName ?? USUAL_M;
  return piece({
    weightKg: KG_PER_M_AND_CM2 * wide * thick * metres,
    dims: [100 * metres, wide, thick],
    shape: "long",
    per: { kind: "length", metres },
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

interface BeamSize {
  /** In cm. */
  section: number[];
  metres: number | null;
}

/** The sides of a beam, of which a third is its length: «2×4», «5×10 سم», «2×4×4 متر», «2×20×400 سم». */
function beamSize(specs: SpecMap): BeamSize {
  const [inMm] = multiples(specs, "len");
  const [inInches] = multiples(specs, "inch");
  if (inInches) return { section: inInches.slice(0, 2).map((side) => side * 2.54), metres: null };
  if (!inMm) return bareSize(multiples(specs, "dims")[0] ?? []);
  // No beam is a metre thick, so in «2×4×4 متر» the unit is that of the length alone.
  if (inMm.length === 3 && Math.min(...inMm) >= 1000) return bareSize(inMm.map((side) => side / 1000));
  const [thick = 0, wide = 0, long] = [...inMm].sort((a, b) => a - b);
  return { section: [thick / 10, wide / 10], metres: long === undefined ? null : long / 1000 };
}

/** Small sides without a unit are inches, as in «2×4»; a length is told in metres or cm. */
function bareSize([a = 0, b = 0, length]: readonly number[]): BeamSize {
  const cm = Math.min(a, b) <= 4 && Math.max(a, b) <= 12 ? 2.54 : 1;
  const metres = length === undefined ? null : length >= 100 ? length / 100 : length;
  return { section: [a * cm, b * cm], metres };
}
