import { normalizeDigits } from "../../foundation/text.ts";
import { barFacts } from "./size-by-length.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { lengthInName, multiples, writtenNames } from "./size-readers.ts";

/** The widest and thickest section of a beam in cm, since larger sides are those of a sheet. */
const [WIDEST, THICKEST] = [31, 20];
const USUAL_SECTION = [10, 5];
const KG_PER_M_AND_CM2 = 0.05;
const USUAL_M = 4;
/** Sheets of wood are shorter. */
const SHORTEST_BEAM_M = 3;

/** A timber beam by its section or its length; null for sheets of wood. */
export function timberFacts(input: TypeInput): SizeFacts | null {
  const named = beamSize(input);
  const inName = named?.metres ?? lengthInName(input.specs);
  const usual = inName !== null && inName >= SHORTEST_BEAM_M ? USUAL_SECTION : [];
  const [wide = 0, thick = 0] = [...(named?.section ?? usual)].sort((a, b) => b - a);
  if (wide > WIDEST || thick > THICKEST || thick <= 0) return null;
  return barFacts(inName, USUAL_M, KG_PER_M_AND_CM2 * wide * thick, wide, thick);
}

interface BeamSize {
  /** In cm. */
  section: number[];
  metres: number | null;
}

/** The section of a beam and its length, which names put third: «2×4», «5×10 سم», «2×6×4 متر», «2×20×400 سم». */
function beamSize(input: TypeInput): BeamSize | null {
  const [inMm] = multiples(input.specs, "len");
  const [inInches] = multiples(input.specs, "inch");
  if (inInches) return { section: inInches.slice(0, 2).map((side) => side * 2.54), metres: null };
  // No beam is a metre thick, so in «2×6×4 متر» the unit is that of the length alone.
  const isInMetres = inMm && Math.min(...inMm) >= 1000;
  if (inMm && !isInMetres) {
    const [thick = 0, wide = 0, long] = inMm;
    return { section: [thick / 10, wide / 10], metres: long === undefined ? null : long / 1000 };
  }
  const bare = isInMetres ? inMm.map((side) => side / 1000) : multiples(input.specs, "dims")[0];
  if (!bare) return null;
  const { section, length } = bareSides(bare, input);
  return { section, metres: length && bareMetres(length) };
}

/** «5×10×400» is told in cm, «2×4×13» in feet and «2×4×4» in metres. */
const bareMetres = (length: number) => (length >= 100 ? length / 100 : length > 6 ? length * 0.305 : length);

const THIRD_SIDE = /\d ?[x×*] ?[\d.]+ ?[x×*] ?(\d+(?:\.\d+)?)/iu;

/** Small sides without a unit are inches, as in «2×4», and larger ones centimetres. */
function bareSides(sides: readonly number[], input: TypeInput): { section: number[]; length: number | null } {
  const section = [...sides];
  const third = Number(THIRD_SIDE.exec(normalizeDigits(writtenNames(input)))?.[1]);
  // Without a third number in the name the largest one is the length.
  const [length = null] = sides.length === 3 ? section.splice(section.lastIndexOf(third), 1) : [];
  const cm = Math.min(...section) <= 4 && Math.max(...section) <= 12 ? 2.54 : 1;
  return { section: section.map((side) => side * cm), length };
}
