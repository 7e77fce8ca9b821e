import { unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { barFacts } from "./size-by-length.ts";
import { boardFacts } from "./size-by-thickness.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { largest, lengthInName, multiples, sidesInName, writtenNames } from "./size-readers.ts";
import {
  type ProfileForm,
  REBAR_M,
  type SectionSides,
  sectionSides,
  steelForm,
  thicknessBesideLength,
} from "./steel-form.ts";

/** All that is of steel: sheets, beams, sections and bars for concrete. */
export function steelFacts(input: TypeInput): SizeFacts {
  const form = steelForm(input);
  if (form === "sheet") return boardFacts(input);
  if (form === "bar") return rebarFacts(input);
  const kgAt10Cm = BEAM_KG_AT_10_CM.get(form);
  const inName = lengthInName(input.specs);
  if (kgAt10Cm) {
    const heightCm = beamHeightCm(input) ?? 20;
    return barFacts(inName, SECTION_M, kgAt10Cm * (heightCm / 10) ** 1.5, heightCm);
  }
  const sides = sectionSides(input);
  return barFacts(inName, SECTION_M, sides ? sectionCm2(form, sides) * KG_PER_M_AND_CM2 : 2.5);
}

/** Longer bars travel bent double. */
const LONGEST_STRAIGHT_CM = 600;

function rebarFacts(input: TypeInput): SizeFacts {
  const thickness = thicknessBesideLength(input.specs);
  const inName = thickness === null ? lengthInName(input.specs) : REBAR_M;
  const facts = barFacts(inName, REBAR_M, rebarKgPerMetre(thickness ?? thicknessInName(input)));
  const [lengthCm, ...across] = facts.dims;
  return lengthCm > LONGEST_STRAIGHT_CM ? { ...facts, dims: [lengthCm / 2, ...across] } : facts;
}

const THICKNESS_LABEL = /(?<=^| )(?:قطر|dia(?:meter)?|[øφtyd]) ?(\d{1,2})(?!\d)/u;

/** The thickness of a bar in mm: «16 مم», «5/8 بوصة», «قطر 16», "T16" or a bare «تسليح 16». */
function thicknessInName(input: TypeInput): number {
  const { text, specs } = input;
  const inches = largest(specs, "inch");
  const named =
    THICKNESS_LABEL.exec(text)?.[1] ?? unitlessNumbers(writtenNames(input)).find((size) => size >= 6);
  return largest(specs, "len", 6, 50) ?? (inches === null ? Number(named) : inches * 25.4);
}

const rebarKgPerMetre = (mm: number) => (mm >= 6 && mm <= 50 ? mm ** 2 / 162 : 0.9);

const SECTION_M = 6;
const KG_PER_M_AND_CM2 = 0.785;

/** What a metre of a beam weighs that is 10 cm high. Taller ones weigh more: an «IPE 200» 23 kg. */
const BEAM_KG_AT_10_CM: ReadonlyMap<ProfileForm, number> = new Map([
  ["beam", 8],
  ["HEA", 16],
  ["HEB", 21],
]);

const TALLEST_BEAM_CM = 60;
/** Channels of thin sheet are told with their wall and no taller than this in centimetres. */
const TALLEST_THIN_CM = 25;
/** A larger third number is the length in metres. */
const THICKEST_WALL_MM = 5;

/** «20 سم», «200×100» or a bare "IPE 200". */
function beamHeightCm(input: TypeInput): number | null {
  const mm = largest(input.specs, "len", 30, 499);
  if (mm !== null) return mm / 10;
  // Beams are tall, so small numbers without a unit are centimetres: «20×10», but «200×100» and «41×41×1.5».
  const isThin = multiples(input.specs, "dims").some(
    ([wall = 0, , third]) => third && wall <= THICKEST_WALL_MM,
  );
  const tallestCm = isThin ? TALLEST_THIN_CM : TALLEST_BEAM_CM;
  const side = sidesInName(input.specs, (tallest) => (tallest > tallestCm ? 0.1 : 1))?.find(
    (cm) => cm <= TALLEST_BEAM_CM,
  );
  const bare = unitlessNumbers(writtenNames(input)).find((size) => size >= 80 && size <= 600);
  return side ?? (bare ? bare / 10 : null);
}

/** The area of metal in a cross-section. */
export function sectionCm2(form: ProfileForm, { a, b, wall }: SectionSides): number {
  if (form === "flat bar") return a * (wall ?? 0.4);
  return form === "angle" ? (a + b) * (wall ?? a / 10) : 2 * (a + b) * (wall ?? 0.2);
}
