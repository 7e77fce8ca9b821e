import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import {
  because,
  cmPair,
  diameterOf,
  largest,
  lengthInName,
  multiples,
  piece,
  says,
  sidesInName,
} from "./size-readers.ts";
import {
  isNamedSteel,
  isRustFree,
  isSteelTrade,
  sectionSides,
  sectionSidesCm,
  THICKEST_WALL_CM,
} from "./steel-form.ts";

/** Longer pipes come as a coil: no bar of that length travels. */
const LONGEST_BAR_M = 12;

export const bar = (metres: number, wideCm: number, thickCm = wideCm) => ({
  dims: [metres * 100, wideCm, thickCm] as const,
  shape: "long" as const,
  per: { kind: "length" as const, metres },
});
export const coil = (metres: number) => ({
  dims: [50, 50, Math.max(10, metres * 0.4)] as const,
  shape: "roll" as const,
  per: { kind: "roll" as const, metres },
});

const lengthBasis = (inName: number | null, usual: number) =>
  inName === null ? because("length_default", usual) : because("length_m", inName);

/** A bar of the length that its name tells, or else of the usual one. */
export function barFacts(
  inName: number | null,
  usualMetres: number,
  kgPerMetre: number,
  wideCm = 5,
  thickCm = wideCm,
): SizeFacts {
  const metres = inName ?? usualMetres;
  return piece({
    weightKg: kgPerMetre * metres,
    ...bar(metres, wideCm, thickCm),
    assumed: inName === null,
    basis: [lengthBasis(inName, metres)],
  });
}

interface PipeKind {
  mm: number;
  metres: number;
  thermalMetres: number;
  thinnestWallMm: number;
  /** How many walls are as thick as the pipe is wide. */
  wallsAcross: number;
}
export const PIPE: PipeKind = { mm: 32, metres: 6, thermalMetres: 4, thinnestWallMm: 2, wallsAcross: 20 };
export const CONDUIT: PipeKind = {
  mm: 20,
  metres: 3,
  thermalMetres: 3,
  thinnestWallMm: 1.2,
  wallsAcross: 25,
};

const isKindOfSteelPipe = says("سيملس|سيمليس|سقاله|سقالات|seamless|scaffold(?:ing)?|emt");
const isThermal = says("حراري|ppr|بي بي ار");
const isOfPlastic = says(
  "[uc]?pvc|(?:hd)?pe|pex|بلاستيك|بي في سي|بولي|بكس|صرف|كهرباء|كهربا|ري|زراعي|conduit|irrigation",
);

/** Categories that sell pipes of plastic, too: «حديد وسباكة». */
const sellsPlastic = ({ group }: TypeInput) => /سباك|كهرب/u.test(group);

const isBlack = says("اسود|سوداء|black");
/** Black pipes are of steel, but those that come as a coil are of plastic. */
const isBlackBar = (input: TypeInput) =>
  isBlack(input) && (lengthInName(input.specs) ?? PIPE.metres) <= LONGEST_BAR_M;

const isSteelPipe = (input: TypeInput) =>
  isNamedSteel(input) ||
  isKindOfSteelPipe(input) ||
  ((isBlackBar(input) || (isSteelTrade(input) && !sellsPlastic(input))) &&
    !isThermal(input) &&
    !isOfPlastic(input));

/**
 * Whether a steel pipe is a tube with two sides: «4×8». A second number that is small is the wall («114×6»), and that of
 * pipes for water and scaffolds may be the length in metres: "GI pipe 4x6".
 */
export function isPipeWithSides(input: TypeInput): boolean {
  const [first = 0, second = 0] = sectionSidesCm(input.specs) ?? [];
  const hasWall = second <= THICKEST_WALL_CM || second <= first / 7;
  const hasLength =
    (isRustFree(input) || isKindOfSteelPipe(input)) &&
    multiples(input.specs, "dims").some(([, longer]) => longer === PIPE.metres);
  return isSteelPipe(input) && !hasWall && !hasLength;
}

export function pipeFacts(input: TypeInput, kind: PipeKind): SizeFacts {
  const steel = isSteelPipe(input);
  const thermal = isThermal(input);
  const diameter = diameterOf(input);
  const mm = diameter?.mm ?? kind.mm;
  const inName = lengthInName(input.specs);
  const metres = inName ?? (thermal ? kind.thermalMetres : kind.metres);
  const isCoil = metres > LONGEST_BAR_M;

  // In «48×6» the 6 would be too thick a wall: it is the length.
  const wall = steel
    ? Math.min(10 * (sectionSides(input)?.wall ?? Infinity), Math.max(2.3, mm / 14))
    : Math.max(kind.thinnestWallMm, mm / kind.wallsAcross);
  const kgPerM3 = steel ? 7850 : thermal ? 900 : 1400;
  return piece({
    weightKg: Math.PI * (mm - wall) * wall * 0.000001 * kgPerM3 * metres,
    ...(isCoil ? coil(metres) : bar(metres, mm / 10 + 1)),
    variant: [steel && "steel", diameter?.variant].filter(Boolean).join(" "),
    assumed: diameter === null,
    basis: [
      diameter?.basis ?? because("diameter_default", mm),
      isCoil ? because("roll_m", metres) : lengthBasis(inName, metres),
      because(steel ? "steel" : "plastic"),
    ],
  });
}

/** Goods that are sold by the coil, of which the name may tell the length. */
const coiled =
  (usualMetres: number, kgPerMetre: (input: TypeInput) => number) =>
  (input: TypeInput): SizeFacts => {
    const inName = lengthInName(input.specs);
    const metres = inName ?? usualMetres;
    return piece({
      weightKg: kgPerMetre(input) * metres,
      ...coil(metres),
      assumed: inName === null,
      basis: [inName === null ? because("length_default", metres) : because("roll_m", inName)],
    });
  };

export const hoseFacts = coiled(30, (input) => ((diameterOf(input)?.mm ?? 0) >= 25 ? 0.2 : 0.12));

const isWire = says("صلب|سلك|واير|wire");

export const ropeFacts = coiled(100, (input) => (isNamedSteel(input) || isWire(input) ? 0.25 : 0.07));

const CHAIN_KG_PER_M_AND_MM2 = 0.02;

/** Chains are sold by the metre and weigh by the thickness of their links. */
export function chainFacts({ specs }: TypeInput): SizeFacts {
  const kgPerMetre = CHAIN_KG_PER_M_AND_MM2 * (largest(specs, "len", 2, 30) ?? 5) ** 2;
  return { ...barFacts(lengthInName(specs), 1, kgPerMetre), dims: [20, 10, 5], shape: "roll" };
}

const FITTINGS = [
  { upToMm: 32, kg: 0.05, cm: 8 },
  { upToMm: 63, kg: 0.2, cm: 14 },
  { upToMm: 110, kg: 0.6, cm: 22 },
  { upToMm: Infinity, kg: 1.6, cm: 34 },
];

/** Valves are so many times as heavy as other fittings of their size. */
export function fittingFacts(input: TypeInput, timesAsHeavy: number): SizeFacts {
  const diameter = diameterOf(input);
  const mm = diameter?.mm ?? 32;
  const { kg, cm } = FITTINGS.find(({ upToMm }) => mm <= upToMm)!;
  return piece({
    weightKg: kg * timesAsHeavy,
    dims: [cm * 1.4, cm, cm],
    shape: "box",
    variant: diameter?.variant,
    assumed: diameter === null,
    basis: [diameter?.basis ?? because("diameter_default", mm)],
  });
}

/** Drain channels, whose length often stands only in their size: «10x100». */
export function channelFacts({ specs }: TypeInput): SizeFacts {
  const [longer = 0] = cmPair(specs, 3, 300) ?? [];
  const inName = lengthInName(specs) ?? (longer >= 20 ? longer / 100 : null);
  return { ...barFacts(inName, 1, 3), dims: [100 * (inName ?? 1) + 4, 16, 10] };
}

const isTray = says("تراي|tray");

/** Cable trays and trunking. */
export function trayFacts(input: TypeInput): SizeFacts {
  const steel = isNamedSteel(input) || isTray(input);
  // A bare «30×10» is in centimetres beside trays, a «25×16» in millimetres beside trunking.
  const bareCm = (longest: number) => (longest > (isTray(input) ? 40 : 15) ? 0.1 : 1);
  // The third side is the length.
  const [wideCm, highCm] = sidesInName(input.specs, bareCm)?.filter((side) => side <= 100) ?? [];
  const inName = wideCm ? wideCm * 10 : largest(input.specs, "len", 16, 900);
  const width = inName ?? (steel ? 200 : 40);
  const length = lengthInName(input.specs);
  const metres = length !== null && length <= 6 ? length : steel ? 3 : 2;
  const height = steel ? 6 : Math.max(2, highCm ?? width / 20);
  return piece({
    weightKg: (steel ? 1.2 + 0.012 * width : 0.15 + 0.004 * width) * metres,
    dims: [metres * 100, width / 10 + 1, height + 1],
    shape: "long",
    per: { kind: "length", metres },
    assumed: inName === null,
    basis: [
      inName === null ? because("typical") : because("cm_in_name", width / 10),
      because(steel ? "steel" : "plastic"),
    ],
  });
}

export function ladderFacts({ text, specs }: TypeInput): SizeFacts {
  const steps = /(?<!\d)(\d+)\s*(?:درجه|درجات|steps?)/.exec(text)?.[1];
  const metres = lengthInName(specs);
  if (!steps && metres !== null) {
    const basis = [lengthBasis(metres, metres)];
    return piece({ weightKg: 3 * metres, dims: [100 * metres, 50, 12], shape: "long", basis });
  }
  const count = Number(steps ?? 6);
  return piece({
    weightKg: 1.8 * count,
    dims: [30 * count + 30, 50, 12],
    shape: "long",
    assumed: !steps,
  });
}
