import { type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { membraneFacts } from "./size-by-kind.ts";
import { lengthBasis } from "./size-by-length.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, cmPair, largest, lengthInName, piece, says, sidesInName } from "./size-readers.ts";

/** Sides without a unit are centimetres, unless they would be too long for that. */
const bareCm = (longest: number) => (longest > 130 ? 0.1 : 1);

/** By the first word in the name, in kg per litre. */
const densityBy = (rows: readonly (readonly [words: string, density: number])[], usual: number) => {
  const tests = rows.map(([words, density]) => ({ isNamed: says(words), density }));
  return (input: TypeInput) => tests.find(({ isNamed }) => isNamed(input))?.density ?? usual;
};

const blockDensity = densityBy(
  [
    ["فوم|فلين|بوليسترين|بولسترين|foam|polystyrene|eps", 0.02],
    ["خفيف|سيبوركس|سيبركس|سيبوريكس|siporex|aac|lightweight", 0.65],
    ["مصمت|مصمته|صب|solid", 2],
    ["احمر|حمراء|فخار|فخاري|red|clay", 0.75],
  ],
  1.06,
);
/** Smaller ones have no hollows. */
const SMALLEST_HOLLOW_LITRES = 3;

const isBrick = says("حراري|ناري|bricks?");
const BRICK = [23, 11, 7];

/** Blocks and bricks. Blocks are 20 cm high and 40 cm long when only their thickness is told. */
export function blockFacts(input: TypeInput): SizeFacts {
  const named = sidesInName(input.specs, bareCm) ?? (isBrick(input) ? BRICK : null);
  const thick = thicknessCm(input, 5, 40);
  const [length = 40, height = 20, width = thick ?? 20] = named ?? [];
  const litres = (length * height * width) / 1000;
  const density = litres < SMALLEST_HOLLOW_LITRES ? Math.max(1.8, blockDensity(input)) : blockDensity(input);
  return piece({
    weightKg: litres * density,
    dims: [length, height, width],
    shape: "box",
    per: { kind: "piece", m2: (length * height) / 10_000 },
    ...byThickness(named || thick !== null ? width : null),
  });
}

const CONCRETE = 2.2;

/** One paving stone or slab. */
export function pavingFacts(input: TypeInput): SizeFacts {
  const [length = 20, width = 10, third] = sidesInName(input.specs, bareCm) ?? [];
  const thick = third ?? thicknessCm(input, 3, 15);
  return piece({
    weightKg: (length * width * (thick ?? 6) * CONCRETE) / 1000,
    dims: [length, width, thick ?? 6],
    shape: "box",
    per: { kind: "piece", m2: (length * width) / 10_000 },
    ...byThickness(thick),
  });
}

const KERB_KG_PER_M = 90;

export function kerbFacts({ specs }: TypeInput): SizeFacts {
  const [longest] = sidesInName(specs, bareCm) ?? [];
  const inName = longest ? longest / 100 : lengthInName(specs);
  const metres = inName ?? 0.5;
  return piece({
    weightKg: KERB_KG_PER_M * metres,
    dims: [100 * metres, 30, 15],
    shape: "box",
    per: { kind: "length", metres },
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

/** «20 سم», «8 بوصة» or a bare «بلك 20». */
function thicknessCm({ text, specs }: TypeInput, low: number, high: number): number | null {
  const mm = largest(specs, "len", 10 * low, 10 * high);
  const inches = largest(specs, "inch", 1, 16);
  const bare = () => unitlessNumbers(text).find((size) => size >= low && size <= high) ?? null;
  return mm !== null ? mm / 10 : inches !== null ? inches * 2.5 : bare();
}

const byThickness = (cm: number | null) => ({
  assumed: cm === null,
  basis: [cm === null ? because("typical") : because("cm_in_name", cm)],
});

const boardDensity = densityBy(
  [
    ["فوم|فلين|عزل|عازل|بوليسترين|بولسترين|foam|insulation|polystyrene", 0.03],
    [
      "صاج|حديد|ستيل|استيل|ستانلس|استانلس|مجلفن|زنك|زينك|زينكو|نحاس|steel|stainless|galvani[sz]ed|gi|zinc|copper",
      7.85,
    ],
    ["المنيوم|الومنيوم|رخام|جرانيت|aluminium|aluminum|marble|granite", 2.7],
    ["اسمنت|اسمنتي|اسمنتيه|cement", 1.35],
    ["زجاج|glass", 2.5],
  ],
  0.65,
);
const USUAL_KG_PER_M2 = 28 / (2.44 * 1.22);

const isTimber = says("خشب|اخشاب|wood|timber");
/** Of which a bare «4×8» is the size in feet. */
const isSheet = says("بلايوود|بلاي|بلايود|ابلكاش|كونتر|بورد|ام دي اف|plywood|mdf|board");

/** Boards by their thickness, beams by their section. */
export const boardFacts = (input: TypeInput): SizeFacts =>
  (isTimber(input) && !isSheet(input) && beamFacts(input.specs)) || sheetFacts(input);

/** «2×4 بوصة», as which a bare «2×4» counts, too. */
function beamFacts(specs: SpecMap): SizeFacts | null {
  const [wide = 0, thick = 0] = sidesInName(specs, (longest) => (longest <= 12 ? 2.54 : 1)) ?? [];
  if (wide > 31 || thick > 11 || thick <= 0) return null;
  const inName = lengthInName(specs);
  const metres = inName ?? 4;
  return piece({
    weightKg: 0.05 * wide * thick * metres,
    dims: [100 * metres, wide, thick],
    shape: "long",
    per: { kind: "length", metres },
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

function sheetFacts(input: TypeInput): SizeFacts {
  const density = boardDensity(input);
  const isLight = density < 0.1;
  const [length, width] = cmPair(input.specs, 50, 400) ?? (isLight ? [125, 60] : [244, 122]);
  const mm = largest(input.specs, "len", 0.3, isLight ? 150 : 40) ?? (isLight ? 50 : null);
  const m2 = (length * width) / 10_000;
  return piece({
    weightKg: m2 * (mm === null ? USUAL_KG_PER_M2 : mm * density),
    dims: [length, width, mm === null ? 2 : mm / 10],
    shape: "flat",
    per: { kind: "piece", m2 },
    ...(mm !== null && byThickness(mm / 10)),
  });
}

const isFoam = says("فوم|بولسترين|بوليسترين|foam|polystyrene");

/** Insulation comes in rolls, of which each covers so much, and foam of some thickness in boards. */
export const insulationFacts = (input: TypeInput): SizeFacts =>
  isFoam(input) && largest(input.specs, "len", 20, 150) !== null ? sheetFacts(input) : membraneFacts(input);
