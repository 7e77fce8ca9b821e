/*
 * Sizes goods from the two sides in their name: basins, shower heads, covers, drains and tiles,
 * with wallpaper going by its width alone. Each function asks for sides within bounds that suit
 * the goods, in cm, and takes usual ones when there are none. Weight mostly follows the area times
 * a factor for the material, and the packed sides get a few cm on top. Tiles differ in that the
 * result is a whole carton, so the number of pieces is settled before weight and height.
 */
import { type SpecMap } from "../../catalogue/quotes/names/specs.ts";
import { type Sides } from "./sides.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, cmPair, multiples, piece, says, singles } from "./size-readers.ts";
import { isRustFree } from "./steel-form.ts";

/** The first width in the name that lies within the bounds, in cm. */
const widthInName = (specs: SpecMap, low: number, high: number) =>
  singles(specs, "len")
    .map((mm) => mm / 10)
    .find((cm) => cm >= low && cm <= high);

const sidesBasis = (pair: readonly number[] | null) => [
  pair ? because("cm_in_name", pair.join("x")) : because("typical"),
];

const isSteelSink = says("مجلي|steel");
const hasPedestal = says("عامود|عمود|pedestal");
const isHalf = says("نص|نصف|half");
const isMarble = says("رخامي|رخام|marble");

const NO_PEDESTAL = { kg: 0, height: 25 };
const HALF_PEDESTAL = { kg: 6, height: 45 };
const PEDESTAL = { kg: 12, height: 85 };

/** Basins and kitchen sinks. */
export function basinFacts(input: TypeInput): SizeFacts {
  const width = widthInName(input.specs, 30, 150);
  // A lone width makes the other side three quarters of it: 60 cm gives 60 × 45, about 15 kg in
  // ceramic and 4.5 kg in steel.
  const inName = cmPair(input.specs, 25, 200) ?? (width ? [width, Math.round(0.75 * width)] : null);
  const [long = 0, wide = 0] = inName ?? [55, 45];
  const steel = isRustFree(input) || isSteelSink(input);
  const ceramicKg = long * wide * 0.0055 * (isMarble(input) ? 1.6 : 1);
  // Steel rules out a pedestal whatever the name says, and the word for half counts only beside
  // one for pedestal.
  const foot = steel || !hasPedestal(input) ? NO_PEDESTAL : isHalf(input) ? HALF_PEDESTAL : PEDESTAL;
  return piece({
    weightKg: (steel ? (long * wide) / 600 : ceramicKg) + foot.kg,
    dims: [long + 6, wide + 6, foot.height],
    shape: "box",
    fragile: !steel,
    stackable: steel,
    assumed: inName === null,
    basis: sidesBasis(inName),
  });
}

export function headFacts({ specs }: TypeInput): SizeFacts {
  const pair = cmPair(specs, 5, 120);
  // Only the first side is used, as if the head were square.
  const side = pair?.[0] ?? 25;
  return piece({
    weightKg: 0.5 + 0.001 * side ** 2,
    dims: [side + 6, side + 6, 8],
    shape: "box",
    basis: sidesBasis(pair),
  });
}

const isCastIron = says("زهر|حديد|cast|iron|ductile");

/** Manhole covers. */
export function coverFacts(input: TypeInput): SizeFacts {
  const pair = cmPair(input.specs, 15, 200);
  const [long, wide] = pair ?? [60, 60];
  // The material matters far more than the size here: the usual 60 × 60 weighs 108 kg in cast iron
  // and 14.4 kg otherwise.
  return piece({
    weightKg: long * wide * (isCastIron(input) ? 0.03 : 0.004),
    dims: [long + 6, wide + 6, 8],
    shape: "flat",
    assumed: pair === null,
    basis: sidesBasis(pair),
  });
}

export function floorDrainFacts({ specs }: TypeInput): SizeFacts {
  const pair = cmPair(specs, 5, 200);
  const [long, wide] = pair ?? [15, 15];
  return piece({
    weightKg: 0.3 + 0.0015 * long * wide,
    dims: [long + 6, wide + 6, 8],
    shape: long >= 80 ? "long" : "box",
    basis: sidesBasis(pair),
  });
}

const isOfStone = says(
  "جرانيت|غرانيت|قرانيت|رخام|بلاط حجر|حجر الرياض|حجر طبيعي|تيرازو|موزايكو|مزايكو|بلاط اسمنتي|بلاط بلدي|terrazzo|granite|marble",
);
/** «بورسلان شكل حجر» is no stone. */
const isStone = (input: TypeInput) => isOfStone(input) || input.text.startsWith("حجر ");
const isWallTile = says("جدران|حوائط|جداري|wall");
const isCeilingTile = says("سقف|اسقف|جبس|جبسي|ceiling|gypsum");
/** The longest side that fits a truck: its bed and what may stand out of it. */
const TALLEST_STACK_CM = 650;

/** «60x120x9 مم»: only the thickness is in millimetres, and no tile is that small. */
const hasUnitOfThickness = (specs: SpecMap) =>
  multiples(specs, "len").some((sides) => sides.length === 3 && sides.every((mm) => mm < 200));

/** One carton of tiles. */
export function tileFacts(input: TypeInput): SizeFacts {
  // Read as millimetres, «60x120x9 مم» would become a tile of 6 × 12 cm, so such sides are dropped
  // and the tile counts as an assumed 60 × 60.
  const pair = hasUnitOfThickness(input.specs) ? null : cmPair(input.specs, 5, 320);
  const [a, b] = pair ?? [60, 60];
  const tileM2 = (a * b) / 10_000;
  const usualM2 = isCeilingTile(input) ? 2.88 : tileM2 >= 0.36 ? 1.44 : 1;
  // At 60 × 60 a tile has 0.36 m2, so 1.44 m2 makes 4 pieces. A slab of 160 × 320 would round to
  // 0, hence the minimum of 1.
  const pieces = Math.max(1, Math.round(usualM2 / tileM2));
  // Taken again from whole pieces, since rounding shifts the area: 11 tiles of 30 × 30 cover 0.99
  // m2, not 1. Weight and per must both use this figure to agree.
  const m2 = pieces * tileM2;
  const stone = isStone(input);
  return piece({
    weightKg: m2 * (stone ? 55 : isCeilingTile(input) ? 6 : isWallTile(input) ? 16 : 22),
    dims: packed([a + 2, b + 2, pieces * (stone ? 2 : 1) + 2]),
    shape: "flat",
    fragile: true,
    per: { kind: "box", m2, pieces },
    unitsPerCarton: pieces,
    ...(stone && { variant: "stone" }),
    assumed: pair === null,
    basis: [
      pair ? because("tile_cm", pair.join("x")) : because("tile_default", "60x60"),
      because("tile_box", pieces),
    ],
  });
}

/** Returns a cube of the same volume for a stack that is too high, since a carton of mosaic isn't piled up tile on tile. */
function packed(stack: Sides): Sides {
  const [length, width, height] = stack;
  if (height <= TALLEST_STACK_CM) return stack;
  // Stone mosaic of 5 × 5 comes to 400 pieces of 2 cm, a stack of 7 × 7 × 802 cm, which turns into
  // a cube of about 34 cm.
  const side = Math.cbrt(length * width * height);
  return [side, side, side];
}

export function wallpaperFacts({ specs }: TypeInput): SizeFacts {
  const width = widthInName(specs, 40, 140);
  return piece({
    weightKg: 1.5,
    dims: [(width ?? 55) + 2, 12, 12],
    shape: "roll",
    basis: sidesBasis(width ? [width] : null),
  });
}
