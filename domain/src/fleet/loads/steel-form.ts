import { type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { type TypeInput } from "./size-facts.ts";
import { largest, multiples, says, sidesInName, writtenNames } from "./size-readers.ts";

/** The forms in which profiles and steel are sold, with the words that name each. The first that fits holds. */
const FORMS = [
  { form: "sheet", isNamed: says("لوح|الواح|صاج|sheet") },
  { form: "HEA", isNamed: says("hea") },
  { form: "HEB", isNamed: says("heb|h beam") },
  {
    form: "beam",
    isNamed: says(
      "كمر|جسر|جسور|مجري حديد|شانل حديد|شنل حديد|سي شانل|يو شانل|ipe|upn|beam|(?:c|u|steel) channels?",
    ),
  },
  { form: "angle", isNamed: says("زاويه|زوايا|ركنيه|angle") },
  { form: "flat bar", isNamed: says("خوص|مبسط|مسطح|flat bar") },
  {
    form: "bar",
    isNamed: says(
      "تسليح|سيخ|سيخان|اسياخ|قضيب|قضبان|rebar|round bar|rod|deformed|reinforcing|reinforcement|tmt",
    ),
  },
  {
    form: "stud",
    isNamed: says(
      "ستاد|استاد|ستد|رنر|رانر|مجري جبس|قوايم جبس|قوائم جبس|شانل|اومقا|اوميجا|اوميغا|كارير|تي بار|مين تي|كروس تي|stud|track|channel|furring|t bar|main tee|cross tee|corner bead",
    ),
  },
  {
    form: "tube",
    isNamed: says(
      "تيوب|مربع|مستطيل|مواسير|ماسوره|بيرلن|بيرلين|بيرلنج|tube|pipe|hollow section|shs|rhs|purlin",
    ),
  },
  { form: "section", isNamed: says("بروفايل|بروفيل|قطاع|profile|section") },
] as const;
export type ProfileForm = (typeof FORMS)[number]["form"];

export const formByName = (input: TypeInput): ProfileForm | null =>
  FORMS.find(({ isNamed }) => isNamed(input))?.form ?? null;

/** The form of what is known to be of steel: «حديد 12 مم» is a bar for concrete, «حديد 40×40» a tube. */
export const steelForm = (input: TypeInput): ProfileForm =>
  formByName(input) ?? formBySides(input.specs) ?? "bar";

function formBySides(specs: SpecMap): ProfileForm | null {
  if (thicknessBesideLength(specs)) return null;
  if (hasSidesOfSheet(specs)) return "sheet";
  const sides = sectionSidesCm(specs);
  if (sides) return isWall(sides) ? "flat bar" : "tube";
  return 10 * (singleSideCm(specs) ?? 0) > THICKEST_BAR_MM ? "tube" : null;
}

/** The side of a section whose name tells only one: «5 سم» or «2 بوصة». */
function singleSideCm(specs: SpecMap): number | null {
  const mm = largest(specs, "len", 15, 400);
  const inches = largest(specs, "inch", 0, 12);
  return mm === null ? inches && inches * 2.54 : mm / 10;
}

/** The length in which bars for concrete are made. */
export const REBAR_M = 12;
const [THINNEST_BAR_MM, THICKEST_BAR_MM] = [8, 32];

/** The thickness in mm of a bar whose length of 12 m stands beside it: «16×12». */
export function thicknessBesideLength(specs: SpecMap): number | null {
  const inMetres = multiples(specs, "len").map((sides) => sides.map((mm) => mm / 1000));
  const pair = [...multiples(specs, "dims"), ...inMetres].find(
    (sides) => sides.length === 2 && sides.includes(REBAR_M),
  );
  const mm = pair?.find((side) => side !== REBAR_M) ?? (pair ? REBAR_M : 0);
  return mm >= THINNEST_BAR_MM && mm <= THICKEST_BAR_MM ? mm : null;
}

/** Sheets are at least a metre wide and about twice as long, so a bare «100×100» is a tube in millimetres. */
function hasSidesOfSheet(specs: SpecMap): boolean {
  const [long = 0, wide = 0] = sidesInName(specs, (longest) => (longest > 650 ? 0.1 : 1)) ?? [];
  return wide >= 100 && long >= 1.9 * wide && long <= 650;
}

const WIDEST_SECTION_CM = 40;
/** Sides without a unit are centimetres, unless they would be too long for that: «4×8», but «20×20». */
const bareSectionCm = (longest: number) => (longest > 15 ? 0.1 : 1);

/** The sides of a section from the longest down, in cm, without the length that some names put behind them. */
export function sectionSidesCm(specs: SpecMap): number[] | null {
  const sides = sidesInName(specs, bareSectionCm)?.filter((side) => side <= WIDEST_SECTION_CM) ?? [];
  return sides.length > 1 ? sides : null;
}

export const THICKEST_WALL_CM = 1.3;

/** Whether the second of two sides is the thickness of the steel, as in «50×5». */
const isWall = ([a = 0, b = 0, third]: readonly number[]) =>
  third === undefined && (b <= a / 7 || (b <= THICKEST_WALL_CM && b <= a / 4));

/** In cm. */
export interface SectionSides {
  a: number;
  b: number;
  wall: number | null;
}

/** Both sides and the wall: «40×40×4 مم», «4×8 سم 2 مم», «50×5» or only «5 سم». */
export function sectionSides(input: TypeInput): SectionSides | null {
  const { specs } = input;
  const wallMm = largest(specs, "len", 0.3, 12);
  const wall = wallMm === null ? null : wallMm / 10;
  const sides = sectionSidesCm(specs);
  if (sides) {
    const [a = 0, b = 0, third] = sides;
    if (isWall(sides)) return { a, b: a, wall: b };
    // The third number is the wall in millimetres, even behind sides in centimetres: «4×8×2».
    const isInCm = multiples(specs, "dims").some((bare) => bareSectionCm(Math.max(...bare)) === 1);
    return { a, b, wall: third === undefined ? wall : isInCm || third > 1.2 ? third / 10 : third };
  }
  const bare = unitlessNumbers(writtenNames(input)).find((size) => size <= 100);
  const side = singleSideCm(specs) ?? (bare && bare * bareSectionCm(bare));
  return side ? { a: side, b: side, wall } : null;
}

/** The words for steel. Those that mean it beside one kind of goods only stay there: «سلك» beside ropes. */
export const isIron = says("حديد|حديدي|فولاذ|iron|steel|ms");
export const isRustFree = says("ستيل|استيل|ستانلس|استانلس|مجلفن|stainless|galvani[sz]ed|gi");
export const isNamedSteel = (input: TypeInput) => isIron(input) || isRustFree(input);

/** Whether the category sells steel, but no hardware, since in «حديد وخردوات» an angle may be a shelf bracket. */
export const isSteelTrade = ({ group }: TypeInput) => group.includes("حديد") && !group.includes("خرد");
