/*
 * Gives weight, sides and shape to goods whose kind tells their size better than any measure in
 * the name. The tables are built once, at load: byKind takes rows of words with a function for
 * each, plus a usual one, and returns a single function of the same type. Called with an item's
 * input, that function tries the rows from the top, and the first match answers. Rows built by
 * fixed ignore the input from there on, while byWeight reads the kilograms and scales the sides.
 * Since the order of rows decides between overlapping words, moving one can change results.
 */
import { type Sides } from "./sides.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, largest, piece, says } from "./size-readers.ts";
import { type ItemShape } from "./vocabulary.ts";

type Facts = (input: TypeInput) => SizeFacts;

/** Goods that are all of about one size. */
export function fixed(
  weightKg: number,
  dims: Sides,
  shape: ItemShape,
  handling: Partial<Pick<SizeFacts, "fragile" | "stackable" | "per">> = {},
): Facts {
  return () => piece({ weightKg, dims, shape, ...handling });
}

/** Goods that are packed by weight, which their name often tells. */
export function byWeight(
  usualKg: number,
  [a, b, c]: Sides,
  shape: ItemShape,
  per: SizeFacts["per"] = { kind: "piece" },
): Facts {
  // The sides follow the weight at constant density: volume grows with weight, so each side grows
  // with its cube root. At 8 times the usual weight each side doubles, and at half of it each
  // shrinks to about 0.79. Without a weight in the name the ratio is 1 and the sides stay as
  // given.
  return ({ specs }) => {
    const inName = largest(specs, "kg", 0.1, 50);
    const weightKg = inName ?? usualKg;
    const grown = Math.cbrt(weightKg / usualKg);
    const basis = inName === null ? because("typical") : because("kg_in_name", inName);
    return piece({ weightKg, dims: [a * grown, b * grown, c * grown], shape, per, basis: [basis] });
  };
}

/**
 * Goods of a few kinds: the first whose words stand in the name, else the usual one. The kind's usual weight goes into
 * the key of similar goods, so that a drill doesn't learn from a generator.
 */
function byKind(kinds: readonly (readonly [words: string, facts: Facts])[], usual: Facts): Facts {
  const tests = kinds.map(([words, facts]) => ({ isNamed: says(words), facts }));
  return (input) => {
    const facts = tests.find(({ isNamed }) => isNamed(input))?.facts(input);
    // A match sets the variant from its own weight, so changing a row's weight changes the variant
    // as well, and two rows of equal weight would share one. The usual facts pass through without
    // a variant from here.
    return facts ? { ...facts, variant: `${facts.weightKg} kg` } : usual(input);
  };
}

const CERAMIC = { fragile: true, stackable: false };
const ALONE = { stackable: false };

export const wcFacts = byKind(
  [
    ["عربي|شرقي|squat", fixed(15, [70, 55, 28], "box", CERAMIC)],
    ["معلق|علاقي|wall hung", fixed(22, [60, 42, 45], "box", CERAMIC)],
  ],
  fixed(35, [75, 45, 80], "box", CERAMIC),
);

export const bathtubFacts = byKind(
  [["جاكوزي|jacuzzi", fixed(90, [185, 95, 70], "bulky", CERAMIC)]],
  fixed(35, [175, 80, 60], "bulky", CERAMIC),
);

export const fanFacts = byKind(
  [["سقف|عمود|ستاند|ceiling|stand", fixed(6, [70, 26, 26], "box")]],
  fixed(2, [32, 32, 16], "box"),
);

/**
 * Frames stand before steel doors because «حلق باب حديد» holds the words of both: it must come out
 * as a 10 kg frame, not a 60 kg door. In the steel row the metal has to stand right beside the
 * word for door, so a metal named elsewhere in the text leaves the usual 25 kg.
 */
export const doorFacts = byKind(
  [
    ["كراج|جراج|شتر|garage|shutter", fixed(120, [350, 40, 40], "long")],
    ["حلق باب|حلوق ابواب|door frame", fixed(10, [220, 15, 10], "long")],
    [
      "(?:باب|ابواب) (?:حديد|صاج|ستيل|مصفح|مصفحه|حريق|مقاوم للحريق|مقاومه للحريق)|(?:steel|metal|fire|fire rated) doors?",
      fixed(60, [215, 95, 8], "flat"),
    ],
  ],
  fixed(25, [215, 95, 6], "flat"),
);

/**
 * Also the fallback of insulationFacts, for whatever isn't foam of a told thickness. The m2 is
 * what one roll covers, so it has to change along with the roll's weight: 40 kg over 10 m2 is 4 kg
 * per m2.
 */
export const membraneFacts = byKind(
  [
    [
      "صوف|wool|rockwool|فوم|foam|بولسترين|polystyrene",
      fixed(12, [120, 60, 60], "roll", { per: { kind: "piece", m2: 7 } }),
    ],
  ],
  fixed(40, [105, 25, 25], "roll", { per: { kind: "piece", m2: 10 } }),
);

/** For concrete in sheets of 2.4 × 6 m, for plaster, blocks and fences in rolls. */
export const meshFacts = byKind(
  [
    [
      "لياسه|بلاستر|فايبر|بلوك|بلك|plaster|fibreglass|fiberglass|lath",
      fixed(5, [100, 18, 18], "roll", { per: { kind: "piece", m2: 15 } }),
    ],
    [
      "دجاج|ناموس|حشرات|تظليل|سلامه|بلاستيك|chicken|insect|shade|safety|plastic",
      fixed(6, [100, 20, 20], "roll", { per: { kind: "piece", m2: 25 } }),
    ],
    [
      "سياج|زراعي|تسوير|شينلنك|شينلينك|سلك|مجلفن|chain link",
      fixed(40, [200, 35, 35], "roll", { per: { kind: "piece", m2: 40 } }),
    ],
  ],
  fixed(38, [600, 240, 1], "flat", { per: { kind: "piece", m2: 14.4 } }),
);

export const safetyWearFacts = byKind(
  [["حذاء|احذيه|جزم|شوز|shoe|boot", fixed(1.4, [34, 22, 13], "box")]],
  fixed(0.2, [28, 20, 8], "box"),
);

export const emptyContainerFacts = byKind(
  [["برميل|drum|barrel", fixed(9, [95, 60, 60], "bulky")]],
  fixed(0.5, [35, 32, 32], "box"),
);

export const inspectionChamberFacts = byKind(
  [["خرسانه|خرساني|اسمنت|اسمنتيه|concrete", fixed(200, [80, 80, 80], "bulky", ALONE)]],
  fixed(6, [50, 50, 50], "bulky"),
);

const TAPE = { per: { kind: "roll", metres: 20 } } as const;

export const tapeFacts = byKind(
  [
    [
      "بيتومين|بيتوميني|بوتيل|نحاس|حديد|مجلفن|تاريض|bitumen|butyl|copper|earth",
      fixed(2, [20, 20, 10], "roll", TAPE),
    ],
  ],
  fixed(0.2, [12, 12, 5], "roll", TAPE),
);

/**
 * A welding generator, «مولد لحام», fits two rows and takes the generator's 45 kg, because that
 * row comes before welding.
 */
export const powerToolFacts = byKind(
  [
    ["كمبروسر|كمبريسور|ضاغط|compressor", fixed(30, [70, 35, 65], "box", ALONE)],
    ["هزاز|vibrator", fixed(12, [60, 30, 30], "box")],
    ["مولد|generator", fixed(45, [65, 50, 50], "box", ALONE)],
    ["لحام|welding|welder", fixed(9, [45, 25, 35], "box")],
  ],
  fixed(3, [40, 30, 14], "box"),
);
