import { type SpecMap } from "../../catalogue/quotes/names/specs.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, largest, lengthInName, multiples, piece, says, singles } from "./size-readers.ts";

/** Cross-sections in mm² in which cables are made. */
const CABLE_SECTIONS = [0.5, 0.75, 1, 1.5, 2.5, 4, 6, 10, 16, 25, 35, 50, 70, 95, 120, 150, 185, 240, 300];
const THICKEST_MM2 = Math.max(...CABLE_SECTIONS);
const COPPER_KG_PER_M_AND_MM2 = 0.00896;

const isSignal = says(
  "جرس|تلفون|هاتف|سماعه|نت|شبكه|فايبر|الياف|bell|telephone|cat6|cat5|utp|coaxial|fiber|fibre|optical|دش",
);
const isArmoured = says("مسلح|armou?red|swa|sta");

export function cableFacts(input: TypeInput): SizeFacts {
  const { cores, section: inName } = coresAndSection(input.specs);
  const signal = isSignal(input);
  const armoured = isArmoured(input);
  const section = inName ?? (signal ? 0.5 : 2.5);
  const sectionBasis =
    inName === null ? because("section_default", section) : because("cores_section", `${cores}x${section}`);

  const bareKg = signal ? 0.015 * cores : cores * section * COPPER_KG_PER_M_AND_MM2 * 1.4 + cores * 0.012;
  const kgPerMetre = armoured ? bareKg * 1.2 : bareKg;

  const length = lengthInName(input.specs);
  const isCutToLength = length === null && !signal && (armoured || section >= 16);
  if (isCutToLength) {
    const across = (Math.sqrt(cores * section) * 1.9 + 6) / 10 + 1;
    return piece({
      weightKg: kgPerMetre,
      dims: [100, across, across],
      shape: "roll",
      per: { kind: "length", metres: 1 },
      assumed: inName === null,
      basis: [sectionBasis, because("length_default", 1)],
    });
  }

  const metres = length ?? 100;
  const weightKg = kgPerMetre * metres;
  const across = 30 + 2.2 * Math.sqrt(weightKg);
  return piece({
    weightKg,
    dims: [across, across, Math.min(45, 10 + 0.35 * weightKg)],
    shape: "roll",
    per: { kind: "roll", metres },
    assumed: inName === null,
    basis: [sectionBasis, length === null ? because("length_default", metres) : because("roll_m", length)],
  });
}

interface Wires {
  cores: number;
  section: number | null;
}

/** «3x2.5», «4 cores 16 mm²» or only «2.5 mm²». */
function coresAndSection(specs: SpecMap): Wires {
  // «3×10 متر» are lengths.
  const [pair] = [...multiples(specs, "len"), ...multiples(specs, "area")].filter(
    (sizes) => Math.max(...sizes) <= THICKEST_MM2,
  );
  if (pair?.length === 2) {
    const [cores = 1, section = 1] = [...pair].sort(coresFirst);
    return { cores, section };
  }
  const section =
    singles(specs, "area")[0] ?? singles(specs, "len").find((mm) => CABLE_SECTIONS.includes(mm)) ?? null;
  const ways = largest(specs, "ways", 1) ?? 1;
  const named = { cores: !pair && ways <= 5 ? ways : 1, section };
  return section === null ? (withoutUnit(specs) ?? named) : named;
}

/** «4x16»: up to five cores of a cross-section that is made. */
const withoutUnit = (specs: SpecMap): Wires | undefined =>
  multiples(specs, "dims")
    .filter((sides) => sides.length === 2)
    .flatMap(([a = 0, b = 0]) => [
      { cores: a, section: b },
      { cores: b, section: a },
    ])
    .find(({ cores, section }) => [1, 2, 3, 4, 5].includes(cores) && CABLE_SECTIONS.includes(section));

/** Cores are whole; of two whole numbers, or two broken ones, the smaller counts them. */
const coresFirst = (a: number, b: number) =>
  Number(Number.isInteger(b)) - Number(Number.isInteger(a)) || a - b;
