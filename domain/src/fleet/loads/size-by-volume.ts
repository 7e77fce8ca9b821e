/*
 * Works out weight and sides of goods from how much they hold: tanks, heaters, paint buckets and
 * sacks. The amount comes from the name or else from a usual figure, and weight and sides both
 * follow from it; only instant heaters have fixed figures. `assumed` marks a usual figure, which
 * gives the estimate low confidence.
 */
import { rounded } from "../../foundation/statistics.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, cylinderBox, largest, piece, says } from "./size-readers.ts";

const LITRES_PER_GALLON = 3.785;

const MILLILITRES = /(?<=^| )(\d+) ?(?:مل|مللي|ml)(?= |$)/u;

/**
 * Litres win over gallons and gallons over millilitres. Null leaves the choice of a usual amount
 * to the caller.
 */
function litresInName({ text, specs }: TypeInput): number | null {
  const gallons = largest(specs, "gallon");
  const millilitres = MILLILITRES.exec(text)?.[1];
  return (
    largest(specs, "litre") ??
    (gallons !== null ? gallons * LITRES_PER_GALLON : millilitres ? Number(millilitres) / 1000 : null)
  );
}

/** Tanks and heaters hold so much, by their name or as is usual. «خزان 3 طن» holds 3 tons of water. */
function contents(input: TypeInput, usual: number) {
  const inName = litresInName(input) ?? 1000 * (largest(input.specs, "ton") ?? 0);
  // `||` rather than `??`, since 0 stands for no size here. A tank of 3 tons gets 3000 litres and
  // weighs 5 + 0.03 × 3000 = 95 kg; one without a size gets 1000 litres and 35 kg.
  const litres = inName || usual;
  return {
    litres,
    assumed: !inName,
    basis: [because(inName ? "litres_in_name" : "litres_default", litres)],
  };
}

export function tankFacts(input: TypeInput): SizeFacts {
  const { litres, ...known } = contents(input, 1000);
  return piece({
    weightKg: 5 + 0.03 * litres,
    dims: cylinderBox(litres, 1.15),
    shape: "bulky",
    stackable: false,
    ...known,
  });
}

const isInstant = says("فوري|instant|tankless");

export function heaterFacts(input: TypeInput): SizeFacts {
  if (isInstant(input)) return piece({ weightKg: 3, dims: [35, 25, 15], shape: "box" });
  const { litres, ...known } = contents(input, 50);
  // The casing takes more room than the water: 50 litres make a cylinder of 80, about 39.9 cm wide
  // and 63.9 high, and so a box of 45.9 × 45.9 × 71.9 cm.
  const [across, , height] = cylinderBox(1.6 * litres, 1.6);
  return piece({
    weightKg: 10 + 0.22 * litres,
    dims: [across + 6, across + 6, height + 8],
    shape: "box",
    stackable: false,
    ...known,
  });
}

const CONTAINERS = [
  { isNamed: says("برميل|drum|barrel"), litres: 200 },
  { isNamed: says("جالون|gal(?:lon)?"), litres: LITRES_PER_GALLON },
  { isNamed: says("سطل|bucket|pail"), litres: 18 },
];
/**
 * The first match counts, so a name with both a drum and a gallon holds 200 litres.
 */
const containerOf = (input: TypeInput) => CONTAINERS.find(({ isNamed }) => isNamed(input));
const PAINT_KG_PER_LITRE = 1.3;

/** Paints, primers and adhesives, from the gallon to the drum. */
export function bucketFacts(input: TypeInput, usualLitres = 18): SizeFacts {
  const kg = largest(input.specs, "kg");
  const inName = litresInName(input);
  const usual = containerOf(input)?.litres ?? usualLitres;
  // Litres in the name set the sides even beside a weight. With 20 kg alone the volume is 20 /
  // 1.3, about 15.4 litres.
  const litres = inName ?? (kg === null ? usual : kg / PAINT_KG_PER_LITRE);
  const basis =
    kg === null
      ? because(inName === null ? "litres_default" : "litres_in_name", rounded(litres, 1))
      : because("kg_in_name", kg);
  return piece({
    weightKg: kg ?? PAINT_KG_PER_LITRE * litres + Math.max(0.2, 0.04 * litres),
    dims: cylinderBox(1.1 * litres, 1.15),
    shape: "bucket",
    stackable: litres <= 25,
    ...(kg === null && inName === null && { variant: `${rounded(litres, 1)} litres`, assumed: true }),
    basis: [basis],
  });
}

/** The facts of goods such as bitumen, which is a liquid in buckets and a sheet on rolls. */
export const inBucketOr =
  (otherwise: (input: TypeInput) => SizeFacts) =>
  (input: TypeInput): SizeFacts =>
    containerOf(input) || litresInName(input) !== null ? bucketFacts(input) : otherwise(input);

const isCement = says("اسمنت|سمنت|cement");
export const isSand = says("رمل|تراب|بحص|حصي|حصمه|صلبوخ|كنكري|زلط|بطحاء|دفان|sand|gravel|aggregate");
const isGrout = says("ترويب|روبه|grout");

export function sackFacts(input: TypeInput): SizeFacts {
  const inName = largest(input.specs, "kg");
  const usual = isCement(input) ? 50 : isSand(input) ? 40 : isGrout(input) ? 5 : 25;
  // A weight below 1 kg is that of an additive, so the sack has its usual weight.
  const kg = inName !== null && inName >= 1 ? inName : usual;
  // The sides are as 4 : 2.5 : 1, a box of 10 × thickness³, of which the goods fill 6.4 at 1.3 kg
  // per litre. For 50 kg the thickness is 18.2 cm and the length 72.7.
  const thickness = Math.cbrt(((kg / 1.3) * 1000) / 6.4);
  return piece({
    weightKg: kg,
    dims: [4 * thickness, 2.5 * thickness, thickness],
    shape: "sack",
    per: { kind: "sack", kg },
    ...(inName === null && { variant: `${kg} kg`, assumed: true }),
    basis: [because(inName === null ? "kg_default" : "kg_in_name", kg)],
  });
}
