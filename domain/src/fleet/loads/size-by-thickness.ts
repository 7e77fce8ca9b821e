import { type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { prepareName, writtenSizes } from "../../catalogue/quotes/names/written-sizes.ts";
import { membraneFacts } from "./size-by-kind.ts";
import { barFacts } from "./size-by-length.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import {
  because,
  cmPair,
  largest,
  lengthInName,
  multiples,
  piece,
  says,
  sidesInName,
  writtenNames,
} from "./size-readers.ts";
import { isNamedSteel } from "./steel-form.ts";
import { timberFacts } from "./timber-size.ts";

/** Sides without a unit are centimetres, unless they would be too long for that. */
const bareCm = (longest: number) => (longest > 130 ? 0.1 : 1);

/** In kg per litre. The first row whose words are in the name holds. */
const BLOCK_DENSITIES = [
  // Only a foam word right beside the block means a block of foam, since others are of concrete with foam inside.
  {
    isNamed: says(
      "(?:بلك|بلوك|بلوكات|طوب) (?:هوردي )?(?:فوم|فلين|بوليسترين|بولسترين)|(?:foam|polystyrene|eps) (?:blocks?|bricks?)",
    ),
    density: 0.02,
  },
  { isNamed: says("خفيف|سيبوركس|سيبركس|سيبوريكس|siporex|aac|lightweight"), density: 0.65 },
  { isNamed: says("مصمت|صب|solid"), density: 2 },
  { isNamed: says("احمر|حمراء|فخار|فخاري|red|clay"), density: 0.75 },
];
const blockDensity = (input: TypeInput) =>
  BLOCK_DENSITIES.find(({ isNamed }) => isNamed(input))?.density ?? 1.06;
/** Smaller blocks are solid, so they are denser. */
const SMALLEST_HOLLOW_LITRES = 3;

const isBrick = says("حراري|ناري|brick");
const BRICK = [23, 11, 7];

/** Blocks and bricks. Blocks are 20 cm high and 40 cm long when only their thickness is told. */
export function blockFacts(input: TypeInput): SizeFacts {
  const thick = thicknessCm(input, 5, 40);
  const named = sidesInName(input.specs, bareCm) ?? (thick === null && isBrick(input) ? BRICK : null);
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
  return { ...barFacts(inName, 0.5, KERB_KG_PER_M, 30, 15), shape: "box" };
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

interface Material {
  material: string | null;
  isNamed: (input: TypeInput) => boolean;
  /** In kg per litre. */
  density: number;
  usualMm?: number;
  usualCm?: readonly [length: number, width: number];
  /** Such sheets are cut to any length, which the name tells alone: «زنك 6 متر». */
  isCutToLength?: true;
}

const isSheetMetal = says("صاج|نحاس|checkered|chequered|copper");

/** The materials of boards. The first one that the name tells holds. */
const MATERIALS: readonly Material[] = [
  // «بديل رخام» is plastic that looks like marble, so this row comes before stone.
  { material: "plastic", isNamed: says("بديل|spc|wpc"), density: 1.8, usualMm: 3 },
  {
    material: "hollow plastic",
    isNamed: says("[uc]?pvc"),
    density: 0.45,
    usualMm: 8,
    usualCm: [290, 25],
    isCutToLength: true,
  },
  { material: "laminate", isNamed: says("فورمايكا|formica"), density: 1.4, usualMm: 1 },
  {
    material: "sandwich",
    isNamed: says("ساندوتش|ساندويتش|ساندوش|سندوتش|سندويتش|sandwich"),
    density: 0.2,
    usualMm: 50,
    usualCm: [600, 100],
    isCutToLength: true,
  },
  {
    material: "composite",
    isNamed: says("كلادينج|كلادنج|كلادينق|كلادنق|الكوبوند|composite|cladding|acp"),
    density: 1.4,
    usualMm: 4,
  },
  {
    material: "foam",
    isNamed: says(
      "فوم|فلين|ستايروفوم|استايروفوم|ستايروبور|استايروبور|عزل|عازل|بوليسترين|بولسترين|foam|insulation|polystyrene|xps|eps",
    ),
    density: 0.03,
    usualMm: 50,
    usualCm: [125, 60],
  },
  {
    material: "roofing",
    isNamed: says("زنك|زينك|زينكو|شينكو|صفيح|مموج|مضلع|معرج|زنجل|كرميد|zinc|corrugated"),
    density: 7.85,
    usualMm: 0.5,
    isCutToLength: true,
  },
  {
    material: "metal",
    isNamed: (input) => isNamedSteel(input) || isSheetMetal(input),
    density: 7.85,
    isCutToLength: true,
  },
  { material: "aluminium", isNamed: says("المنيوم|الومنيوم|aluminium|aluminum"), density: 2.7 },
  { material: "stone", isNamed: says("رخام|جرانيت|غرانيت|قرانيت|marble|granite"), density: 2.7, usualMm: 20 },
  { material: "cement", isNamed: says("اسمنت|اسمنتي|cement"), density: 1.35 },
  { material: "glass", isNamed: says("زجاج|glass"), density: 2.5, usualMm: 6 },
];
const WOOD: Material = { material: null, isNamed: () => true, density: 0.65 };
const USUAL_KG_PER_M2 = 28 / (2.44 * 1.22);

const isTimber = says("خشب|مربوع|اخشاب|طوبار|wood|timber");
/** Words for sheets of wood, whose bare «4×8» is in feet, while that of a beam is in inches. */
const isSheet = says(
  "بلايوود|بلاي|بلايود|ابلكاش|بلاكاش|ابلاكاش|بليوود|بليوت|كونتر|بورد|ام دي اف|plywood|mdf|board",
);

/** Boards by their thickness, beams by their section. */
export function boardFacts(named: TypeInput): SizeFacts {
  const input = { ...named, specs: boardSpecs(named) };
  return (isTimber(input) && !isSheet(input) && timberFacts(input)) || sheetFacts(input);
}

/** Whether a sheet may be so thick in mm, and so wide and long in cm or, at 4 by 8, in feet. */
const isSheetSize = ([thick = 0, wide = 0, long = 0]: readonly number[]) =>
  thick <= 40 && ((wide >= 60 && long >= 1.9 * wide && long <= 400) || (wide === 4 && long === 8));

/**
 * The specs of a board. In «122×244×18 مم» and «4×8×18 مم» only the thickness is in millimetres: the sides are those of a
 * sheet in centimetres or feet, so they count as sides without a unit.
 */
function boardSpecs(input: TypeInput): SpecMap {
  const sizes = writtenSizes(prepareName(writtenNames(input)));
  const inMm = sizes.find(({ numbers, unit }) => numbers.length === 3 && unit?.words.includes("mm"));
  const [a = 0, b = 0, c = 0] = (inMm?.numbers ?? []).map(Number).sort((one, other) => one - other);
  const [thick, ...sides] =
    [
      [a, b, c],
      [b, a, c],
      [c, a, b],
    ].find(isSheetSize) ?? [];
  if (thick === undefined) return input.specs;
  return new Map([...input.specs, ["len", new Set([String(thick)])], ["dims", new Set([sides.join("x")])]]);
}

function sheetFacts(input: TypeInput): SizeFacts {
  const kind = MATERIALS.find(({ isNamed }) => isNamed(input)) ?? WOOD;
  const { material, density, usualMm } = kind;
  const [length, width] = sheetSides(input.specs, kind);
  const inName = sheetThicknessMm(input.specs, material !== null && THICK.includes(material));
  const mm = inName ?? usualMm ?? null;
  const m2 = (length * width) / 10_000;
  return piece({
    weightKg: m2 * (mm === null ? USUAL_KG_PER_M2 : mm * density),
    dims: [length, width, mm === null ? 2 : mm / 10],
    shape: "flat",
    per: { kind: "piece", m2 },
    ...(material && { variant: material }),
    ...(mm !== null && byThickness(inName && inName / 10)),
  });
}

/** What is shorter is a width, and what is longer comes as a coil. */
const [SHORTEST_SHEET_MM, LONGEST_SHEET_MM] = [1500, 12_000];

function sheetSides(specs: SpecMap, kind: Material): readonly [length: number, width: number] {
  const [length, width] = kind.usualCm ?? [244, 122];
  const mm = kind.isCutToLength ? largest(specs, "len", SHORTEST_SHEET_MM, LONGEST_SHEET_MM) : null;
  return cmPair(specs, 10, 400) ?? [mm === null ? length : mm / 10, width];
}

const THICK = ["foam", "sandwich", "stone"];

/** «3 مم» or the third side of «122×244×3», which is in centimetres for foam and stone. */
function sheetThicknessMm(specs: SpecMap, isThick: boolean): number | null {
  const thickest = isThick ? 150 : 40;
  const thirdOf = (cls: string) => multiples(specs, cls).find((sides) => sides.length === 3)?.[0] ?? 0;
  const third = thirdOf("len") || thirdOf("dims") * (isThick ? 10 : 1);
  return largest(specs, "len", 0.3, thickest) ?? (third >= 0.3 && third <= thickest ? third : null);
}

const isFoam = says("فوم|فلين|بولسترين|بوليسترين|foam|polystyrene");

/** Insulation comes in rolls, of which each covers so much, and foam of some thickness in boards. */
export const insulationFacts = (input: TypeInput): SizeFacts =>
  isFoam(input) && largest(input.specs, "len", 20, 150) !== null ? sheetFacts(input) : membraneFacts(input);
