/*
 * Sizes electrical goods and pumps from a rating in their specs, such as amperes, ways, watts or
 * horsepower. Each function reads the rating, falls back on a usual one and puts it through a
 * simple formula for weight and sides. Words in the name only choose between formulas or set the
 * number of poles.
 */
import { rounded } from "../../foundation/statistics.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, largest, piece, says } from "./size-readers.ts";

const isThreePole = says("ثلاثي|3 فاز|three?|3p|4p|رباعي");
const isTwoPole = says("مجوز|ثنائي|2p|double");
const isOutdoor = says("خارجي|outdoor|weatherproof");

export function breakerFacts(input: TypeInput): SizeFacts {
  const amps = largest(input.specs, "amp") ?? 32;
  // The test for three poles comes first and takes in the words for four, which therefore count as
  // 3.
  const poles = isThreePole(input) ? 3 : isTwoPole(input) ? 2 : 1;
  const basis = [because("amp", amps)];
  // Outdoor ones leave before the amperes are compared, so only the poles change their weight.
  if (isOutdoor(input)) return piece({ weightKg: 0.9 * poles, dims: [22, 16, 12], shape: "box", basis });
  return amps >= 100
    ? piece({ weightKg: 1.5 * poles, dims: [20, 12 * poles, 12], shape: "box", basis })
    : piece({ weightKg: 0.15 * poles, dims: [10, 2 * poles + 4, 9], shape: "box", basis });
}

/** Distribution boards. */
export function panelFacts({ specs }: TypeInput): SizeFacts {
  const ways = largest(specs, "ways") ?? 12;
  return piece({
    weightKg: 1.5 + 0.25 * ways,
    dims: [25 + 1.6 * ways, 25, 12],
    shape: "box",
    basis: [because("ways", ways)],
  });
}

export function floodlightFacts({ specs }: TypeInput): SizeFacts {
  const inName = largest(specs, "watt");
  const watts = inName ?? 50;
  const side = 18 + 2.2 * Math.sqrt(watts);
  return piece({
    weightKg: 0.4 + 0.015 * watts,
    dims: [side, 0.85 * side, 9 + watts / 40],
    shape: "box",
    assumed: inName === null,
    basis: [inName === null ? because("typical") : because("watt", inName)],
  });
}

const WATTS_PER_HP = 746;
const isSubmersible = says("غطاس|غاطس|submersible");

export function pumpFacts(input: TypeInput): SizeFacts {
  // Watts count only when no horsepower is told: 1492 W gives 2 hp, thus 24 kg. With neither, this
  // is 0 rather than null, which is why the next line needs || to reach 1 hp.
  const inName = largest(input.specs, "hp") ?? (largest(input.specs, "watt") ?? 0) / WATTS_PER_HP;
  const hp = inName || 1;
  const side = 22 + 10 * Math.cbrt(hp);
  return piece({
    weightKg: 6 + 9 * hp,
    dims: isSubmersible(input) ? [60 + 25 * hp, 18, 18] : [1.5 * side, side, side],
    shape: "box",
    stackable: false,
    assumed: !inName,
    basis: [inName ? because("hp", rounded(hp, 1)) : because("typical")],
  });
}
