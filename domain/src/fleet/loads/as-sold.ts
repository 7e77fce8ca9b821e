import { type TypeFacts } from "./item-type.ts";
import { isSmall, USUAL_CARTON, withNamedWeight } from "./named-weight.ts";
import { evenly } from "./per-selling-unit.ts";
import { isOfSteel } from "./profile-size.ts";
import { type SoldBy } from "./selling-unit.ts";
import { volumeM3 } from "./sides.ts";
import { membraneFacts } from "./size-by-kind.ts";
import { bar, coil } from "./size-by-length.ts";
import { isSand, sackFacts } from "./size-by-volume.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, piece, says } from "./size-readers.ts";
import { type SizeTypeKey } from "./vocabulary.ts";

const COME_IN_ROLLS: readonly (SizeTypeKey | null)[] = ["pipe", "conduit"];

/** The facts of one selling unit, which may hold more than the name tells: a carton of screws, a truckload of sand. */
export function asSold({ type, facts }: TypeFacts, unit: SoldBy, input: TypeInput): SizeFacts {
  if (unit === "m3" || (unit === "m" && isLooseByName(input, facts))) return cubicMetre(facts, input);
  if (unit === "truckload") return truckload(cubicMetre(facts, input));
  if (unit === "pallet") return FULL_PALLET;
  if (unit === "bundle" && type === "profile" && isOfSteel(input)) return STEEL_BUNDLE;
  if (unit === "bundle" && facts.per.kind === "length" && facts.weightKg < LIGHT_BUNDLE.weightKg / 4) {
    return LIGHT_BUNDLE;
  }
  if (unit === "roll" && (facts.shape === "roll" || COME_IN_ROLLS.includes(type))) return rollOf(facts);
  if (facts.basis.length === 0) {
    if (unit === "bag" && !SELLS_SMALL_GOODS.test(input.group)) return sackFacts(input);
    if (unit === "m2") return COVERING;
    if (unit === "roll" && input.group.includes("عوازل")) return membraneFacts(input);
  }
  const { packOf = 1 } = input;
  // Small fasteners and goods of unknown kind are weighed by the pack, all others by the piece.
  const isPack = facts.basis.length === 0 || (type === "fastener" && isSmall(facts));
  if (packOf >= MANY && isPack && unit === "piece") return times(1 / packOf, facts);
  if (unit !== "carton") return facts;
  if (type === "fitting" || isSmall(facts)) return withNamedWeight(CARTON, input);
  return packOf < MANY && !isPack && facts.per.kind !== "box" ? times(packOf, facts) : facts;
}

/** Packs of so many hold small goods; of larger ones a carton holds a few. */
const MANY = 100;

const times = (factor: number, facts: SizeFacts): SizeFacts => ({
  ...facts,
  weightKg: factor * facts.weightKg,
  dims: evenly(facts.dims, factor),
});

const FULL_PALLET = piece({ weightKg: 2000, dims: [120, 110, 130], shape: "bulky", assumed: true });

const STEEL_BUNDLE = piece({ ...bar(6, 25), per: { kind: "piece" }, weightKg: 2000, assumed: true });

/** A bundle of conduits, studs or other light goods of 3 m. */
const LIGHT_BUNDLE = piece({ ...bar(3, 15), per: { kind: "piece" }, weightKg: 20, assumed: true });

const LOOSE_KG = 1600;
const isConcrete = says("خرسانه|concrete");
const isReadyMix = (text: string) => /^(?:خرسانه|concrete|ready mix)(?= |$)/u.test(text);
/** Sand and ready-mixed concrete are loose, so a metre of «رمل» is a cubic metre. */
const isLooseByName = (input: TypeInput, { per, basis }: SizeFacts) =>
  (per.kind === "sack" && isSand(input)) || (basis.length === 0 && isReadyMix(input.text));

const TRUCKLOAD_M3 = 16;
const truckload = (metre: SizeFacts): SizeFacts => ({
  ...metre,
  weightKg: metre.weightKg * TRUCKLOAD_M3,
  dims: [500, 240, 133],
  assumed: true,
});

/** A cubic metre of sand and of unknown goods has a usual weight; other goods are as dense as one piece of them. */
function cubicMetre(facts: SizeFacts, input: TypeInput): SizeFacts {
  const isUnknown = facts.basis.length === 0;
  const isLoose = isUnknown || facts.per.kind === "sack";
  const length = isLoose ? 100 : Math.max(100, ...facts.dims);
  const across = Math.sqrt(1_000_000 / length);
  const looseKg = isConcrete(input) ? 1.5 * LOOSE_KG : LOOSE_KG;
  const weightKg = isLoose ? looseKg : facts.weightKg / volumeM3(facts.dims);
  return {
    ...facts,
    weightKg,
    dims: [length, across, across],
    per: { kind: "piece" },
    assumed: isUnknown,
  };
}

/** In the categories of plumbing, electricity, lighting, tools and hardware a bag holds small goods. */
const SELLS_SMALL_GOODS = /سباك|صحي|كهرب|انار|عدد|خرد/u;

/** A square metre of flooring, glass or ceiling. */
const COVERING = piece({ weightKg: 10, dims: [100, 100, 1], shape: "flat", assumed: true, basis: [] });

const USUAL_ROLL_M = 100;

/** A roll of cable, chain or thin pipe is 100 m long, unless the name tells its length. */
function rollOf(facts: SizeFacts): SizeFacts {
  if (facts.per.kind !== "length" || facts.basis.some(({ code }) => code === "length_m")) return facts;
  return {
    ...facts,
    ...coil(USUAL_ROLL_M),
    weightKg: (facts.weightKg / facts.per.metres) * USUAL_ROLL_M,
    basis: facts.basis.map((reason) =>
      reason.code === "length_default" ? because("length_default", USUAL_ROLL_M) : reason,
    ),
  };
}

const USUAL_CARTON_KG = 12;
const CARTON = piece({
  weightKg: USUAL_CARTON_KG,
  dims: USUAL_CARTON,
  shape: "box",
  assumed: true,
  basis: [because("kg_default", USUAL_CARTON_KG)],
});
