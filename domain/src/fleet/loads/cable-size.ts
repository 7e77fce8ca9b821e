import { extractSpecs, type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import {
  because,
  largest,
  lengthInName,
  multiples,
  piece,
  says,
  singles,
  writtenNames,
} from "./size-readers.ts";

/** Cross-sections in mm² in which cables are made. */
const CABLE_SECTIONS = [0.5, 0.75, 1, 1.5, 2.5, 4, 6, 10, 16, 25, 35, 50, 70, 95, 120, 150, 185, 240, 300];
const COPPER_KG_PER_M_AND_MM2 = 0.00896;

const isSignal = says(
  "جرس|تلفون|هاتف|سماعه|نت|انترنت|كات|شبكه|فايبر|الياف|bell|telephone|cat6|cat5|utp|coaxial|fiber|fibre|optical|دش",
);
/** Signal cables with more cores have thinner ones, so they weigh no more than one with five. */
const MOST_SIGNAL_CORES = 5;
const isArmoured = says("مسلح|armou?red|swa|sta");

export function cableFacts(input: TypeInput): SizeFacts {
  const signal = isSignal(input);
  const { cores: all, section: inName } = wiresOf(input);
  const cores = signal ? Math.min(all, MOST_SIGNAL_CORES) : all;
  const armoured = isArmoured(input);
  const section = inName ?? (signal ? 0.5 : 2.5);
  const sectionBasis =
    inName === null ? because("section_default", section) : because("cores_section", `${cores}x${section}`);

  const variant = `${cores}x${section}`;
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
      variant,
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
    variant,
    assumed: inName === null,
    basis: [sectionBasis, length === null ? because("length_default", metres) : because("roll_m", length)],
  });
}

interface Wires {
  cores: number;
  section: number | null;
}

/** How names tell the number of cores: "4C x 16", «4 كور», «4 قلب» or "3 core". */
const NAMED_CORES =
  /(?<![\p{L}\d.])(\d{1,2}(?:\.\d)?) ?(?:كور|قلب|cores?|c)(?:(?!\p{L})|(?=x\d))(?:\s*[x×*](?=\s*\d))?/iu;
/** A larger number before a "C" tells degrees: "90 C". */
const MOST_CORES = 61;

/** Beside these words a bare number is no cross-section: "Cat 6" is a kind of cable, and «تمديد 10» is 10 m long. */
const tellsOtherNumber = says("cat|rg|hdmi|usb|extension|كات|تمديد|توصيله");

/** The thinner core behind the others: «3×95+50», "3C×95+50". */
const THINNER_CORE = /\+(?<=[x×*] ?\d{1,3} ?\+) ?\d+/giu;

function wiresOf(input: TypeInput): Wires {
  const names = writtenNames(input);
  const digits = normalizeDigits(names).replace(THINNER_CORE, "");
  const [phrase, named] = NAMED_CORES.exec(digits) ?? [];
  const hasCores = phrase !== undefined && Number(named) <= MOST_CORES;
  // The cross-section is read from the rest of the name, since «4 كور 4» has the same number twice.
  const rest = hasCores ? digits.replace(phrase, " ") : digits;
  const { cores, section } = coresAndSection(rest === names ? input.specs : extractSpecs(rest));
  return {
    cores: hasCores ? Number(named) : cores,
    section:
      section ?? (tellsOtherNumber(input) ? null : (unitlessNumbers(rest).find(isMadeSection) ?? null)),
  };
}

const isMadeSection = (mm2: number) => CABLE_SECTIONS.includes(mm2);

/** «3x2.5 mm», «4 cores 16 mm²», only «2.5 mm²» or «3x2.5». */
function coresAndSection(specs: SpecMap): Wires {
  const section = singles(specs, "area")[0] ?? singles(specs, "len").find(isMadeSection) ?? null;
  const ways = largest(specs, "ways", 1) ?? 1;
  return (
    pairIn([...multiples(specs, "len"), ...multiples(specs, "area")]) ??
    (section === null ? pairIn(multiples(specs, "dims")) : undefined) ?? {
      cores: ways <= 5 ? ways : 1,
      section,
    }
  );
}

/** The first pair of a number of cores and a cross-section, whichever stands first. */
const pairIn = (sizes: readonly number[][]): Wires | undefined =>
  sizes
    .filter((numbers) => numbers.length === 2)
    .flatMap(([a = 0, b = 0]) => [
      { cores: a, section: b },
      { cores: b, section: a },
    ])
    .find(({ cores, section }) => Number.isInteger(cores) && cores <= MOST_CORES && isMadeSection(section));
