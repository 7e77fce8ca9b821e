/*
 * Leads from words in the name of goods to a function that gives their weight, sides and shape.
 * `pattern` holds the words, `groups` and `notGroups` tie them to categories or keep them out, and
 * `when` asks for a further word beside them. So one word can stand in several rows: «لاصق» beside
 * «سيراميك» gets the facts of a sack, but beside «دهان» those of a tape. A row with a `key` also
 * names the type of the goods, while one without gives facts alone. The pattern for cables is put
 * together on import, from five core counts in four spellings each.
 */
import { cableFacts } from "./cable-size.ts";
import {
  byWeight,
  emptyContainerFacts,
  fixed,
  inspectionChamberFacts,
  powerToolFacts,
  safetyWearFacts,
  tapeFacts,
  wcFacts,
} from "./size-by-kind.ts";
import { chainFacts, fittingFacts, ropeFacts } from "./size-by-length.ts";
import { floorDrainFacts, tileFacts } from "./size-by-sides.ts";
import { blockFacts, insulationFacts, kerbFacts, pavingFacts } from "./size-by-thickness.ts";
import { bucketFacts, sackFacts } from "./size-by-volume.ts";
import { says } from "./size-readers.ts";
import { ELECTRICAL, type SizeRule } from "./size-types.ts";

/** Cables are often named by their cores alone: "4C x 16 mm²". */
const CORES = [1, 2, 3, 4, 5]
  .flatMap((cores) => [`${cores}c`, `${cores} core`, `${cores} كور`, `${cores} قلب`])
  .join("|");

/**
 * One set of facts for two rows, 200 g and 28 × 10 × 6 cm, so a change here moves both of them.
 * The first row has everyday words such as «رول» or «سكين», which count only beside a word for
 * paint or putty; the second has words that need no such company, such as cutting discs. Shovels
 * have the same key, `hand_tool`, but not these facts: at 1.8 kg and 145 cm they are nine times as
 * heavy and have the shape "long".
 */
const LIGHT_TOOL = fixed(0.2, [28, 10, 6], "box");

/**
 * Goods that are unlike the others of their type, or of no type at all. A new kind of goods gets its row here, without a
 * type, since types are stored and an older copy of this library refuses those that it doesn't know.
 */
export const OTHER_GOODS: readonly SizeRule[] = [
  {
    pattern:
      "بلك 15|بلك 20|بلك 25|بلك 30|بلك 100|بلك 150|بلك 200|بلك عادي|بلك اسمنتي|بلك اسود|بلك احمر|بلك ابيض|بلك معزول|بلك عازل|بلك بركاني|بلك خرساني|بلك فخاري|بلك فخار|بلك مصمت|بلك مفرغ|بلك هوردي|بلك خفيف|بلك سيبوركس|بلك 10 سم|هوردي|بلكه|بلكات|بلوك|طوب|طابوق|block|cement block|brick",
    notGroups: ELECTRICAL,
    facts: blockFacts,
  },
  {
    pattern: "طوب زجاجي|بلوك زجاجي|بلك زجاجي|طوب زجاج|بلوك زجاج|glass block|glass brick",
    facts: fixed(2.4, [19, 19, 8], "box", { fragile: true, per: { kind: "piece", m2: 0.036 } }),
  },
  // In other categories a «بلك» is a plug for screws.
  { pattern: "بلك", groups: ["بناء", "بلك", "بلوك"], facts: blockFacts },
  {
    pattern:
      "انترلوك|انترلك|انتر لوك|بلاط انترلوك|بلاط انترلك|بلاط متداخل|بلاط رصيف|بلاط ارصفه|بلاط خرساني|بلاط حوش|بلاط احواش|interlock|interlocking|paver|paving|interlock tile|interlocking tile|paving tile",
    facts: pavingFacts,
  },
  {
    pattern:
      "بردور|حجر رصيف|حجر ارصفه|عتبه خرسانيه|عتبات خرسانيه|lintel|كربستون|كرب ستون|كيربستون|كيرب ستون|kerb|kerbstone|curb|curbstone",
    facts: kerbFacts,
  },
  {
    pattern: "حبل|حبال|واير ستيل|واير رفع|كابل ستيل|كيبل ستيل|rope",
    facts: ropeFacts,
  },
  {
    pattern: "سلسله|سلاسل|جنزير|steel chain|link chain",
    facts: chainFacts,
  },
  {
    pattern:
      "سلك تربيط|سلك رباط|سلك ربط|سلك مجلفن|سلك شائك|سلك حديد|binding wire|tie wire|barbed wire|gi wire|galvanized wire",
    facts: byWeight(20, [40, 40, 12], "roll", { kind: "roll", metres: 300 }),
  },
  {
    pattern: "سيخ لحام|اسياخ لحام|سلك لحام|اسلاك لحام|welding rod|welding electrode|welding wire",
    facts: byWeight(3, [36, 8, 5], "box"),
  },
  {
    pattern: "كيبل تاي|كابل تاي|ربط كيبل|رباط كيبل|مربط كيبل|مرابط كيبل|حزام كيبل|cable tie|zip tie|tie wrap",
    facts: fixed(0.15, [25, 8, 4], "box"),
  },
  { key: "cable", pattern: CORES, facts: cableFacts },
  {
    pattern: "مكيف|سبليت|سبلت|air conditioner|split ac",
    opens: true,
    facts: fixed(45, [100, 70, 40], "bulky"),
  },
  {
    pattern: "شباك|شبابيك|نافذه|نوافذ|window",
    opens: true,
    facts: fixed(25, [125, 125, 12], "flat", { fragile: true }),
  },
  {
    pattern: "مراه|مرايه|مرايا|مرايات|mirror",
    opens: true,
    facts: fixed(6, [85, 65, 5], "flat", { fragile: true }),
  },
  {
    pattern: "خلاطه اسمنت|خلاط اسمنت|خلاطه خرسانه|خلاط خرسانه|cement mixer|concrete mixer",
    facts: fixed(150, [150, 100, 140], "bulky", { stackable: false }),
  },
  {
    key: "wc",
    pattern:
      "كرسي افرنجي|كرسي عربي|كرسي حمام|كرسي معلق|كرسي مرحاض|مرحاض افرنجي|مرحاض عربي|حمام افرنجي|حمام عربي|one piece toilet|two piece toilet|wall hung toilet|wall hung wc|squat toilet|toilet bowl|water closet",
    facts: wcFacts,
  },
  {
    pattern: "مبولة|مباول|urinal",
    facts: fixed(15, [65, 40, 38], "box", { fragile: true, stackable: false }),
  },
  {
    key: "fitting",
    pattern: "تي|واي|بوش|socket",
    notGroups: ["عدد", ...ELECTRICAL],
    opens: true,
    // The arrow is there to hand over the second argument; naming `fittingFacts` alone, as other
    // rows do with their functions, would drop the 1 from this row. The words are short and have
    // other meanings, so the categories in `notGroups` matter: a "socket" is also an electrical
    // outlet and a tool for turning nuts. «تي» is also the first word of «تي بار», which
    // `PROFILES_AND_BOARDS` lists as a profile, so try such names too when you change this
    // pattern.
    facts: (input) => fittingFacts(input, 1),
  },
  {
    key: "wc",
    pattern: "كرسي|كراسي|مرحاض|مراحيض|توليت|تواليت|toilet|wc",
    groups: ["صحي"],
    facts: wcFacts,
  },
  { key: "tile", pattern: "حجر", notGroups: ["عدد", ...ELECTRICAL], opens: true, facts: tileFacts },
  { key: "floor_drain", pattern: "تراب", groups: ["سباك", "صحي"], facts: floorDrainFacts },
  {
    key: "chemical_small",
    pattern:
      "سيلكون|سيليكون|سليكون|سلكون|انبوب سيلكون|انبوب سيليكون|انبوب سليكون|انبوب سلكون|بويه رش|بويه بخاخ|بويه سبراي|دهان رش|دهان بخاخ|دهان سبراي|سبراي بويه|سبراي دهان|silicone|sealant|spray paint|غراء pvc|غراء upvc|غراء cpvc|غراء بي في سي|غراء مواسير|لاصق pvc|لاصق upvc|لاصق بي في سي|لاصق مواسير|pvc glue|upvc glue|cpvc glue|pvc cement|solvent|solvent cement|pvc adhesive",
    // Shares `bucketFacts` with the thinners below, but passes 0.25 where they pass 4, a
    // sixteenth, and has a key of its own. Keep the two rows apart, or silicone and spray paint
    // would be reckoned with the figure for thinners. Glue for pipes belongs here although «لاصق»
    // also opens two later rows: those want a word such as «سيراميك» or «دهان» beside it, and
    // «لاصق مواسير» alone has neither.
    facts: (input) => bucketFacts(input, 0.25),
  },
  {
    key: "bucket",
    pattern: "تنر|ثنر|كيروسين|تربنتين|اسيتون|thinner|kerosene|turpentine|acetone",
    // These liquids are known by their names alone, since the row sets no `groups`, `notGroups` or
    // `when`; a word added here therefore counts in whatever category it turns up. Don't add words
    // for the vessel itself, such as «سطل» or «برميل»: further down they lead to
    // `emptyContainerFacts`, beside a word such as «فارغ» or in a phrase such as «برميل بلاستيك»,
    // and those rows have no key.
    facts: (input) => bucketFacts(input, 4),
  },
  {
    key: "sack",
    pattern: "لاصق",
    notGroups: ELECTRICAL,
    when: says("سيراميك|بورسلان|بورسلين|رخام|بلوك|بلك|جبس"),
    facts: sackFacts,
  },
  {
    pattern: "لاصق",
    notGroups: ELECTRICAL,
    when: says("دهان|بويه|ورقي|شفاف|وجهين|دبل|المنيوم|كريب"),
    facts: tapeFacts,
  },
  { pattern: "شريط|اشرطه|تيب|شطرطون|تفلون|tape", notGroups: ELECTRICAL, facts: tapeFacts },
  {
    key: "hand_tool",
    pattern: "رول|روله|فرشاه|صينيه|عصا|عصايه|سكينه|سكين|مشحاف|سباكل|مضرب|مكشط|كاشطه|نايلون",
    when: says("دهان|بويه|بويات|معجون"),
    facts: LIGHT_TOOL,
  },
  {
    key: "hand_tool",
    pattern:
      "فرش|paint roller|paint brush|paintbrush|paint tray|paint scraper|putty knife|sanding sheet|emery|dust sheet|drop sheet|قرص قطع|اقراص قطع|قرص قص|اقراص قص|قرص جلخ|اقراص جلخ|ديسك|حجر جلخ|حجر قطع|حجر قص|حجر صاروخ|cutting disc",
    facts: LIGHT_TOOL,
  },
  {
    pattern:
      "خوذ|قفاز|كمام|سديري|ستره|سترات|كفوف|نظاره سلامه|نظارات سلامه|حذاء|احذيه|جزم|سيفتي شوز|helmet|glove|vest|dust mask|safety shoe|safety boot",
    facts: safetyWearFacts,
  },
  {
    pattern: "عازل انابيب|عازل مواسير|عازل ماسوره|ارمافلكس|pipe insulation|armaflex",
    facts: fixed(0.2, [200, 6, 6], "long", { per: { kind: "length", metres: 2 } }),
  },
  {
    key: "membrane_roll",
    pattern: "عازل|عزل",
    when: says("بولسترين|بوليسترين|فوم|فلين|صوف|رول|لفه|ممبرين|ميمبرين|ممبران|ميمبران"),
    facts: insulationFacts,
  },
  {
    pattern: "كيس|اكياس|سطل|برميل|جالون|bag|bucket|drum",
    when: says("فارغ|نفايات|زباله|خيش|empty|garbage|trash"),
    facts: emptyContainerFacts,
  },
  {
    pattern:
      "دلو|سطل بناء|سطل ماء|سطل بلاستيك|برميل ماء|برميل مياه|برميل بلاستيك|plastic bucket|plastic drum",
    notGroups: ["دهان", "بوي"],
    facts: emptyContainerFacts,
  },
  {
    pattern: "موكيت|فينيل|فنيل|عشب صناعي|vinyl flooring|carpet|artificial grass",
    facts: fixed(50, [200, 25, 25], "roll", { per: { kind: "piece", m2: 25 } }),
  },
  {
    pattern: "غرف تفتيش|inspection chamber",
    facts: inspectionChamberFacts,
  },
  {
    pattern:
      "سقاله|سقالات|قائم سقاله|جك سقاله|دعامه حديد|دعامات حديد|scaffold|scaffolding|steel prop|acrow prop",
    opens: true,
    facts: fixed(20, [180, 130, 10], "flat"),
  },
  {
    pattern: "كلبس سقاله|كلبس سقالات|scaffold clamp|scaffolding clamp|scaffold coupler|scaffolding coupler",
    facts: fixed(1, [15, 10, 8], "box"),
  },
  {
    pattern: "ليد بانل|بانل ليد|led panel",
    facts: fixed(2, [62, 62, 5], "flat", { fragile: true }),
  },
  {
    pattern: "عمود اناره|اعمده اناره|light pole",
    facts: fixed(60, [600, 15, 15], "long"),
  },
  { key: "power_tool", pattern: "رشاش دهان|رشاش بويه|هزاز|vibrator", facts: powerToolFacts },
  {
    pattern:
      "نايلون|جيوتكستايل|لباد|بولي ايثلين شيت|شيت بولي ايثلين|polythene|polyethylene sheet|plastic sheet|geotextile",
    opens: true,
    facts: fixed(25, [200, 20, 20], "roll", { per: { kind: "roll", metres: 50 } }),
  },
  {
    pattern: "وزر|نعل|skirting",
    facts: fixed(2, [60, 10, 1], "flat", { fragile: true, per: { kind: "length", metres: 0.6 } }),
  },
  {
    key: "switch_socket",
    pattern: "فيش|افياش|مفتاح اناره|مفتاح كهرباء|مفتاح سخان|مفتاح مكيف",
    facts: fixed(0.12, [12, 10, 5], "box"),
  },
  {
    key: "hand_tool",
    pattern: "جاروف|كريك|كوريك|مجرفه|مسحاه|فاس|معول|shovel|spade|pickaxe",
    facts: fixed(1.8, [145, 25, 12], "long"),
  },
];
