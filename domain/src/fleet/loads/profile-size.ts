import { type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { bar, lengthBasis } from "./size-by-length.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { largest, lengthInName, multiples, piece, says, sidesInName } from "./size-readers.ts";

const isRebar = says("تسليح|سيخ|سيخان|rebar");
/** Named after the bars with which they are used; their sizes are no thickness. */
const goesWithRebar = says(
  "زاويه|زوايا|شبك|بسكوت|غطاء|اغطيه|كرسي|كراسي|angle|mesh|spacer|coupler|caps?|chairs?",
);
const isAluminium = says("المنيوم|الومنيوم|aluminium|aluminum");
const isIron = says("حديد|حديديه|iron|steel|ms");
/** For gypsum boards, tiles and shelves. */
const isThin = says(
  "مجلفن|مجلفنه|جبس|ستانلس|استانلس|رف|رفوف|للرفوف|ارفف|للارفف|تثبيت|ربط|galvani[sz]ed|gi|gypsum|stainless|stud|track|trim|brackets?",
);
/** Those for earthing are of copper; threaded ones are short. */
const isOtherRod = says("تاريض|ارضي|نحاس|مسنن|مقلوظ|قلاووظ|earth|earthing|copper|ground|threaded");

const isOwnRebar = (input: TypeInput) => isRebar(input) && !goesWithRebar(input) && !isOtherRod(input);
const isSteelSection = (input: TypeInput) => isIron(input) && !isThin(input) && !isRebar(input);

/** Of what mills bundle by the ton. */
export const isOfSteel = (input: TypeInput): boolean => isOwnRebar(input) || isSteelSection(input);

export function profileFacts(input: TypeInput): SizeFacts {
  if (isOwnRebar(input)) return rebarFacts(input);
  return isSteelSection(input) ? steelSectionFacts(input) : lightProfileFacts(input);
}

function lightProfileFacts(input: TypeInput): SizeFacts {
  const inName = lengthInName(input.specs);
  const metres = inName ?? 3;
  const kgPerMetre = isRebar(input) ? 0.9 : isAluminium(input) ? 0.3 : 0.7;
  return piece({
    weightKg: kgPerMetre * metres,
    ...bar(metres, 5),
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

const REBAR_M = 12;
/** Longer bars travel bent double. */
const LONGEST_STRAIGHT_M = 6;

/** Bars for concrete. */
function rebarFacts(input: TypeInput): SizeFacts {
  const inName = lengthInName(input.specs);
  const metres = inName ?? REBAR_M;
  return piece({
    weightKg: rebarKgPerMetre(input) * metres,
    ...bar(metres > LONGEST_STRAIGHT_M ? metres / 2 : metres, 5),
    per: { kind: "length", metres },
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

const THICKNESS_LABEL = /(?<=^| )(?:قطر|dia(?:meter)?|[øφtyd]) ?(\d{1,2})(?!\d)/u;

/** By the thickness in the name: «16 مم», «5/8 بوصة», «قطر 16», "T16" or a bare «تسليح 16». */
function rebarKgPerMetre({ text, specs }: TypeInput): number {
  const inches = largest(specs, "inch");
  const named = THICKNESS_LABEL.exec(text)?.[1] ?? unitlessNumbers(text).find((size) => size >= 6);
  const mm = largest(specs, "len", 6, 50) ?? (inches === null ? Number(named) : inches * 25.4);
  return mm >= 6 && mm <= 50 ? mm ** 2 / 162 : 0.9;
}

const isSection = says("زاويه|زوايا|تيوب|خوصه|خوص|مربع|مربعات|مواسير|ماسوره|tube|angle");

/** «حديد 12 مم» is a bar for concrete, «حديد زاوية 5 سم» is none. */
export const barOrSectionFacts = (input: TypeInput): SizeFacts =>
  isSection(input) ? steelSectionFacts(input) : rebarFacts(input);

/** By its height in the name: an «IPE 200» weighs 23 kg a metre. */
export function steelBeamFacts({ text, specs }: TypeInput): SizeFacts {
  const inName = lengthInName(specs);
  const metres = inName ?? REBAR_M;
  const height = unitlessNumbers(text).find((size) => size >= 80 && size <= 600) ?? 200;
  return piece({
    weightKg: 8 * (height / 100) ** 1.5 * metres,
    ...bar(metres, height / 10),
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

const SECTION_M = 6;
const KG_PER_M_AND_CM2 = 0.785;

const isFlatBar = says("خوصه|خوص|flat bar");
const isAngle = says("زاويه|زوايا|angles?");

/** What is wider holds a shelf: «زاوية حديد 25×30 سم». */
const WIDEST_ANGLE_CM = 10;

/** Angles, square tubes and flat bars. */
export function steelSectionFacts(input: TypeInput): SizeFacts {
  const sides = sectionSides(input);
  if (sides && sides.a > WIDEST_ANGLE_CM && isAngle(input)) return lightProfileFacts(input);
  const inName = lengthInName(input.specs);
  const metres = inName ?? SECTION_M;
  return piece({
    weightKg: (sides ? sectionCm2(input, sides) * KG_PER_M_AND_CM2 : 2.5) * metres,
    ...bar(metres, 5),
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

/** How much steel a cut shows. */
function sectionCm2(input: TypeInput, { a, b, wall }: SectionSides): number {
  if (isFlatBar(input)) return a * (wall ?? 0.4);
  return isAngle(input) ? (a + b) * (wall ?? a / 10) : 2 * (a + b) * (wall ?? 0.2);
}

/** In cm. */
interface SectionSides {
  a: number;
  b: number;
  wall: number | null;
}

/** Sides without a unit are centimetres, unless they would be too long for that: «4×8», but «20×20». */
const bareCm = (longest: number) => (longest > 15 ? 0.1 : 1);

/** Both sides and the wall: «40×40×4 مم», «4×8 سم 2 مم» or only «5 سم». */
function sectionSides({ text, specs }: TypeInput): SectionSides | null {
  const wallMm = largest(specs, "len", 1, 12);
  const wall = wallMm === null ? null : wallMm / 10;
  const [a, b, third] = sidesInName(specs, bareCm) ?? [];
  if (a && b) {
    // A wall is told in millimetres, also behind sides in centimetres.
    const isInCm = multiples(specs, "dims").some((sides) => bareCm(Math.max(...sides)) === 1);
    return { a, b, wall: third === undefined ? wall : isInCm || third > 1.2 ? third / 10 : third };
  }
  const bare = unitlessNumbers(text).find((size) => size <= 100);
  const side = singleSide(specs) ?? (bare && bare * bareCm(bare));
  return side ? { a: side, b: side, wall } : null;
}

function singleSide(specs: SpecMap): number | null {
  const mm = largest(specs, "len", 15, 400);
  const inches = largest(specs, "inch", 0, 12);
  return mm === null ? inches && inches * 2.54 : mm / 10;
}
