/*
 * Ties words in the name and category of goods to a size type and to the function that works out
 * their size. The matching itself is left to callers: they take a TypeInput, look for a rule whose
 * pattern and conditions fit it, and hand the same input to that rule's facts. What differs from
 * kind to kind lies in the size-by-* modules, so a row here only picks a function, or sets one up
 * with numbers of its own. The rules are constant data without state, but their order counts,
 * since two rows may hold the same phrase.
 */
import { cableFacts } from "./cable-size.ts";
import { lightProfileFacts, profileFacts } from "./profile-size.ts";
import {
  bathtubFacts,
  byWeight,
  doorFacts,
  fanFacts,
  fixed,
  powerToolFacts,
  wcFacts,
} from "./size-by-kind.ts";
import {
  channelFacts,
  CONDUIT,
  fittingFacts,
  hoseFacts,
  ladderFacts,
  PIPE,
  pipeFacts,
  trayFacts,
} from "./size-by-length.ts";
import { breakerFacts, floodlightFacts, panelFacts, pumpFacts } from "./size-by-power.ts";
import {
  basinFacts,
  coverFacts,
  floorDrainFacts,
  headFacts,
  tileFacts,
  wallpaperFacts,
} from "./size-by-sides.ts";
import { boardFacts, insulationFacts } from "./size-by-thickness.ts";
import { bucketFacts, heaterFacts, inBucketOr, sackFacts, tankFacts } from "./size-by-volume.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { type SizeTypeKey } from "./vocabulary.ts";

/**
 * One way to recognise goods and size them. The pattern finds candidates, and groups, notGroups
 * and when narrow them down; a rule without these rests on its words alone. Keys needn't be
 * unique: «مفك» is a hand_tool in whatever category, while «مفتاح» is one only where the category
 * holds «عدد» and a switch_socket where it holds «كهرب», so hand_tool has two rows. Looking up a
 * rule by its key would therefore miss some. The key is optional here for goods of no type, but
 * the type of SIZE_TYPES demands it of each row.
 */
export interface SizeRule {
  /** Goods of no type lack it. */
  key?: SizeTypeKey;
  /**
   * Words and phrases in small letters and without signs, between vertical bars. A word that people also write without
   * its ending stands without it: «لمب» finds «لمبة» and «لمبات», too.
   */
  pattern: string;
  /** The category must hold one of these words. */
  groups?: readonly string[];
  /** The category may hold none of these words. */
  notGroups?: readonly string[];
  /**
   * Only up to the first Arabic word, and not behind "for": further on it tells of what the goods are made, or with
   * what they go.
   */
  opens?: true;
  /** What else must hold: «لاصق» is a sack beside «بلوك», and a tape beside «ورقي». */
  when?: (input: TypeInput) => boolean;
  /**
   * Called with the goods once the rule is chosen, so it may read their name and numbers again.
   * Some rows name such a reader directly, like tankFacts. Others call a maker, like fixed,
   * byWeight or inBucketOr, which runs once while this module loads and returns the function kept
   * here. That one function then serves all goods of the row, so it must not carry anything over
   * from one call to the next.
   */
  facts: (input: TypeInput) => SizeFacts;
}

/**
 * A stem rather than a whole word, so that it covers «كهرباء» as well as «كهربائي». Rows use it in
 * both directions: as groups, where a common word means something electrical only in such a
 * category («جداري» as a wall light), and as notGroups, where it must not mean the plumbing or
 * building goods («خزان» as a water tank). Adding a word here thus opens the first rows and closes
 * the second ones for the same categories at once.
 */
export const ELECTRICAL = ["كهرب"];
/**
 * Shared as one string, so that callers outside and the pipe row below go by the same words. Like
 * the other patterns it is spelled with «ه» for «ة», and with a bare «ا» where a hamza could
 * stand, as in «انبوب». A name must be brought to that spelling before it is compared, and a new
 * phrase written with «ة» would break with the rest of the list. Longer phrases that begin with
 * these words, such as «ماسوره دش», belong to rows of their own.
 */
export const PIPES = "ماسوره|مواسير|مسوره|ماصوره|بيب|انبوب|انابيب|بايب|pipe|steel tube";

/**
 * How the names of goods show what they are. Of rules with the same phrase the earlier one holds. Callers outside know
 * this list, so new rows go into `other-goods.ts`.
 */
export const SIZE_TYPES: readonly (SizeRule & { key: SizeTypeKey })[] = [
  {
    key: "seat_cover",
    pattern: "غطاء كرسي|غطا كرسي|غطاء مرحاض|مقعد|toilet seat|seat cover",
    facts: fixed(2.5, [50, 42, 10], "box"),
  },
  {
    key: "cistern",
    pattern: "خزان طرد|خزان الطرد|سيفون|صندوق طرد|cistern|flush tank",
    facts: fixed(6, [55, 22, 45], "box"),
  },
  {
    key: "water_tank",
    pattern: "خزان|بالون ضغط|تانكي|تانك|تنك ماء|tank",
    notGroups: ELECTRICAL,
    facts: tankFacts,
  },
  {
    key: "water_heater",
    pattern: "سخان|heater|boiler",
    facts: heaterFacts,
  },
  {
    key: "wc",
    pattern: "كرسي|كراسي|مرحاض|طقم حمام|توليت|تواليت|toilet|wc",
    groups: ["سباك"],
    facts: wcFacts,
  },
  {
    key: "bathtub",
    pattern: "بانيو|بانيوهات|حوض استحمام|جاكوزي|bathtub|bath tub|jacuzzi",
    facts: bathtubFacts,
  },
  {
    key: "shower_cabin",
    pattern: "كابين|كبين|شاور زجاج|شاور بوكس|shower cabin|enclosure",
    facts: fixed(60, [200, 100, 25], "flat", { fragile: true, stackable: false }),
  },
  {
    key: "shower_tray",
    pattern: "قاعده دش|صينيه دش|shower tray|shower base",
    facts: fixed(20, [95, 95, 15], "flat", { fragile: true, stackable: false }),
  },
  {
    key: "waste",
    pattern: "هراب|سيفون مغسله|سيفون مغاسل|سيفون حوض|سيفون مجلي|سيفون مطبخ|waste|siphon|pop up|trap pipe",
    facts: fixed(0.5, [25, 12, 10], "box"),
  },
  {
    key: "flush_part",
    pattern: "ماكينه سيفون|ماكينه طرد|كبسه|flush valve|flush plate",
    facts: fixed(1, [35, 15, 10], "box"),
  },
  {
    key: "basin",
    pattern: "مغسل|مغاسل|مجلي|مجالي|حوض|احواض|basin|washbasin|sink",
    facts: basinFacts,
  },
  {
    key: "shower_set",
    pattern: "مسطره دش|عمود دش|طقم دش|shower set|shower column|shower system",
    facts: fixed(6, [110, 30, 12], "long"),
  },
  {
    key: "shower_head",
    pattern: "صباب|طاسه|راس دش|shower head|rain shower",
    facts: headFacts,
  },
  {
    key: "mixer",
    pattern: "خلاط|حنفيه|حنفيات|صنبور|شطاف|mixer|faucet|tap|bidet spray",
    facts: fixed(1.6, [30, 20, 10], "box"),
  },
  {
    key: "pump",
    pattern:
      "غطاس|غاطس|مضخه|مضخات|طرمبه|ترمبه|طلمبه|طلمبات|موتور رفع|موتور مياه|دينامو|دينمو|ماطور|موتور ماء|pump",
    facts: pumpFacts,
  },
  {
    key: "flex_hose",
    pattern: "لي سخان|لي خلاط|لي مرن|لي شطاف|لي دش|flexible hose|flex hose|connector pipe|connection pipe",
    facts: fixed(0.25, [40, 10, 5], "box"),
  },
  {
    key: "flex_conduit",
    pattern: "لي صبه|لي حنجور|لي كهرباء|flexible conduit",
    facts: hoseFacts,
  },
  {
    key: "led_string",
    pattern: "لي زينه|ليد زينه|اناره زينه|حبل اضاءه|string light|fairy",
    facts: fixed(0.8, [25, 20, 10], "box"),
  },
  {
    key: "hose",
    pattern: "لي|خرطوم|خراطيم|hose|hose pipe",
    notGroups: ELECTRICAL,
    facts: hoseFacts,
  },
  {
    key: "led_profile",
    pattern: "مجري ليد|مجري كشاف|بروفايل ليد|led profile",
    facts: lightProfileFacts,
  },
  {
    key: "drain_channel",
    pattern: "صفايه مجري|صفايه مروش|صفايه طوليه|مجري|قناه تصريف|channel drain|linear drain",
    facts: channelFacts,
  },
  {
    key: "manhole_cover",
    pattern: "غطاء غرف|غطاء غرفه|غطاء تفتيش|غطاء صرف|غطاء بياره|غطاء خزان|منهول|manhole",
    facts: coverFacts,
  },
  {
    key: "shower_arm",
    pattern: "ماسوره جداري|ماسوره نازل|ماسوره سقفي|ماسوره سقف|ماسوره دش|ماسوره عمود جداري|ذراع دش|shower arm",
    facts: fixed(0.6, [40, 8, 6], "box"),
  },
  {
    key: "plumbing_part",
    pattern: "فلتر|شبكه خزان|بزبوز|كرنك|filter",
    notGroups: ELECTRICAL,
    facts: fixed(1.2, [30, 15, 12], "box"),
  },
  {
    key: "chemical_small",
    pattern: "ملمع|منظف|سبراي|بخاخ|فوم بخاخ|فوم رش|فوم سبراي|polish|cleaner|spray",
    facts: inBucketOr(fixed(1, [25, 12, 8], "box")),
  },
  {
    key: "conduit",
    pattern: "ماسوره كهرباء|ماسوره كهربا|مواسير كهرباء|انبوب كهرباء|انابيب كهرباء|conduit|conduit pipe",
    // These phrases name the electrical use themselves, so the row asks nothing of the category:
    // «ماسوره كهرباء» is a conduit even among plumbing goods. The arrow function is needed because
    // pipeFacts takes the kind of pipe as a second argument, while facts is given the input alone.
    facts: (input) => pipeFacts(input, CONDUIT),
  },
  {
    key: "conduit",
    pattern: "ماسوره|مواسير|انبوب|انابيب",
    groups: ELECTRICAL,
    // The bare words for a pipe say nothing of its use, so here the category decides. All four
    // stand in PIPES, too, and of equal phrases the earlier row holds, so this row must stay above
    // the pipe row: below it, «ماسوره» in an electrical category would be sized with PIPE instead
    // of CONDUIT.
    facts: (input) => pipeFacts(input, CONDUIT),
  },
  {
    key: "pipe",
    pattern: PIPES,
    // Takes the pipes that the conduit rows leave. It sets no condition on the category, so
    // spellings that the electrical row above lacks, such as «بايب», are sized as PIPE wherever
    // they are sold.
    facts: (input) => pipeFacts(input, PIPE),
  },
  {
    key: "valve",
    pattern: "محبس|محابس|بلف|بلوف|صمام|valve",
    // Valves go through the same reader as fittings and differ from them in the second argument
    // alone, 4 here against 1 there. A change to fittingFacts therefore touches both rows.
    facts: (input) => fittingFacts(input, 4),
  },
  {
    key: "fitting",
    pattern:
      "كوع|اكواع|تيه|كبلنج|كوبلنج|جلبه|جلب|نقاص|شد وصل|يونيون|نبل|نيبل|كاب|سداد|سده|طبه|بيبه|وصله|تحويل|قفيز|ادابتر|مسلوب|كلبس|جلده كرسي|جلده مرحاض|شمع كرسي|مثبت كرسي|طقم تثبيت كرسي|elbow|bend|tee|coupling|coupler|reducer|adapter|union|nipple|plug|cap|clamp",
    notGroups: ELECTRICAL,
    // «كوع», «جلبه» and «كلبس» also stand in the electrical_small row further down, which demands
    // the electrical category that this row shuts out. The two conditions are exact opposites, so
    // the category settles which row a bare «كوع» belongs to. Without notGroups this row, being
    // the earlier one, would take the electrical parts as well.
    facts: (input) => fittingFacts(input, 1),
  },
  {
    key: "floor_drain",
    pattern: "صفايه|صفايات|بالوعه|فلور تراب|بي تراب|جلي تراب|بوتل تراب|floor drain|trap|عوامه|float",
    facts: floorDrainFacts,
  },
  {
    key: "cable_lug",
    pattern:
      "جلاند|جلندات|كوس|راس كيبل|روس كيبل|رووس كيبل|لحام كيبل|كونكتر|كونيكتر|connector|cable gland|cable clip|terminal|lug",
    facts: fixed(0.05, [8, 4, 3], "box"),
  },
  {
    key: "cable_tray",
    pattern: "كيبل تراي|كابل تراي|تراي|ترنك|ترانك|مجري كهرباء|trunking|tray",
    facts: trayFacts,
  },
  {
    key: "cable",
    pattern: "سلك|اسلاك|واير|كيبل|كابل|كيابل|wire|cable|extension cable",
    facts: cableFacts,
  },
  {
    key: "breaker",
    pattern: "قاطع|قواطع|breaker|mcb|rccb|mccb|elcb",
    facts: breakerFacts,
  },
  {
    key: "panel",
    pattern: "طبلون|طبالين|لوحه توزيع|لوحات توزيع|لوحه كهرباء|لوحات كهرباء|distribution board|consumer unit",
    facts: panelFacts,
  },
  {
    key: "switch_socket",
    pattern: "مفتاح|مفاتيح|بريزه|اطار|بلاكه|دمر|ديمر|socket|switch|outlet|dimmer|frame|plate",
    groups: ELECTRICAL,
    facts: fixed(0.12, [12, 10, 5], "box"),
  },
  {
    key: "floodlight",
    pattern: "كشاف|بروجكتور|بروجيكتور|بلجكتور|floodlight|flood light|projector",
    facts: floodlightFacts,
  },
  {
    key: "chandelier",
    pattern: "نجف|ثريا|ثريات|chandelier",
    facts: fixed(8, [65, 65, 50], "bulky", { fragile: true, stackable: false }),
  },
  {
    key: "linear_light",
    pattern: "مسطره|انبوب ليد|tube|batten|linear",
    groups: ELECTRICAL,
    facts: fixed(1, [125, 10, 8], "long", { fragile: true }),
  },
  {
    key: "wall_light",
    pattern: "ابليك|جداري|اباجوره|wall light|wall lamp|sconce",
    groups: ELECTRICAL,
    facts: fixed(1, [30, 16, 14], "box", { fragile: true }),
  },
  {
    key: "spotlight",
    pattern: "سبوت|كوب|كشاف سبوت|كشاف سقفي|downlight|spot|panel light",
    groups: ELECTRICAL,
    facts: fixed(0.25, [14, 14, 9], "box"),
  },
  {
    key: "bulb",
    pattern: "لمب|بلب|bulb|lamp",
    facts: fixed(0.08, [12, 8, 8], "box", { fragile: true }),
  },
  {
    key: "fan",
    pattern: "مروحه|مراوح|شفاط|fan|exhaust",
    facts: fanFacts,
  },
  {
    key: "electrical_small",
    pattern:
      "علب|بوكس|جلبه|كوع|شريط|لاصق|مشترك|توصيله|قسام|شطرطون|كلبس|box|clip|tape|extension|adaptor|splitter",
    groups: ELECTRICAL,
    facts: fixed(0.08, [10, 8, 5], "box"),
  },
  {
    key: "tile",
    pattern:
      "بلاط|سيراميك|سقف مستعار|حجر الرياض|حجر طبيعي|بورسلين|بورسلان|بورسلاني|بورسيلان|برسلان|سراميك|سيرامك|قيشاني|جرانيت|غرانيت|قرانيت|رخام|موزاييك|موزايك|tile|porcelain|ceramic|granite|marble|mosaic",
    facts: tileFacts,
  },
  {
    key: "membrane_roll",
    pattern:
      "ميمبرين|ممبرين|ممبران|ميمبران|بيتومين|بيتوميني|صوف صخري|صوف زجاجي|membrane|bitumen|rockwool|rock wool|glass wool|فوم|بولسترين|بوليسترين",
    facts: inBucketOr(insulationFacts),
  },
  {
    key: "sack",
    pattern:
      "اسمنت|سمنت|اسمنتي|رمل|تراب|جبس|لياس|مونه|بحص|حصي|حصمه|صلبوخ|كنكري|زلط|بطحاء|دفان|جص|جير|روبه|غراء بلاط|غراء تيل|غراء سيراميك|غراء بورسلان|لاصق بلاط|ترويب|كيس|اكياس|شكاره|بلاستر|سقف جاهز|cement|sand|gravel|aggregate|gypsum|plaster|grout|tile grout|tile adhesive|mortar",
    notGroups: ELECTRICAL,
    facts: sackFacts,
  },
  {
    key: "bucket",
    pattern:
      "دهان|طلاء|صبغ|بويه|عازل|عوازل|برايمر|معجون|ورنيش|سيلر|سطل|جالون|بستله|برميل|غراء|بوند|ايبوكسي|ابوكسي|paint|primer|putty|sealer|varnish|emulsion|epoxy|bucket|pail|gallon|drum|adhesive",
    notGroups: ELECTRICAL,
    facts: bucketFacts,
  },
  {
    key: "wallpaper",
    pattern: "ورق حائط|ورق جدران|wallpaper",
    facts: wallpaperFacts,
  },
  {
    key: "door",
    pattern: "باب|ابواب|door",
    facts: doorFacts,
  },
  {
    key: "board",
    pattern:
      "لوح|الواح|جبس بورد|ابلكاش|بلاكاش|ابلاكاش|بليوود|بليوت|خشب|طوبار|بلايوود|بلاي وود|بلاي ود|بلايود|ام دي اف|كونتر|اسمنت بورد|white wood|timber|sheet|sheet metal|board|xps|chipboard|blockboard|osb|gypsum board|cement board|plywood|mdf",
    facts: boardFacts,
  },
  {
    key: "hardware_small",
    pattern:
      "زاويه رف|حامل|مفصل|قفل|اقفال|كيلون|كالون|كوالين|سلندر|مقبض|ترباس|جلده باب|مسكه|ايادي|يد باب|ذراع باب|دفاش|كوبجه|جرس|hinge|lock|handle|bracket|doorbell|door closer|stopper|cover block",
    facts: fixed(0.3, [15, 10, 5], "box"),
  },
  {
    key: "profile",
    pattern:
      "زاويه|زوايا|ركنيه|ستاد|استاد|ستد|رنر|رانر|مجري جبس|مين شانل|فرنق شانل|فيرنق شانل|main channel|بروفايل|بروفيل|قطاع|تسليح|سيخ|سيخان|اسياخ|profile|angle|rebar|stud|track|trim",
    facts: profileFacts,
  },
  {
    key: "ladder",
    pattern: "سلم|سلالم|ladder",
    facts: ladderFacts,
  },
  {
    key: "wheelbarrow",
    pattern: "عربيه|عربه|عربانه|wheelbarrow|trolley",
    facts: fixed(18, [140, 65, 60], "bulky", { stackable: false }),
  },
  {
    key: "power_tool",
    pattern:
      "دريل|شنيور|صاروخ|منشار كهربائي|مكينه|ماكينه|كمبروسر|كمبريسور|ضاغط|مولد|لحام|جلاخ|هيلتي|drill|grinder|rotary hammer|demolition hammer|compressor|generator|welding|welder|machine|hilti|jigsaw",
    notGroups: ELECTRICAL,
    facts: powerToolFacts,
  },
  {
    key: "fastener",
    pattern:
      "مسمار|مسامير|براغي|برغي|بلك|خابور|خوابير|بولت|صامول|سكرو|فواصل|فاصل بلاط|صليب بلاط|صلبان بلاط|كلبس بلاط|فيشر|screw|bolt|nut|anchor|dowel|nail|tile spacer",
    facts: byWeight(0.5, [10, 8, 5], "box"),
  },
  {
    key: "hand_tool",
    pattern:
      "مفك|زرديه|زراديه|كماشه|شاكوش|مطرقه|مشرط|متر قياس|ميزان|مسطرين|مالج|فرشاه|منشار|مقص|ريش|لقم|صنفره|دسك|نظاره|كاوي|سسته|مساحه|شفر|هولسو|عتله|مسدس|hole saw|holesaw|screwdriver|plier|hammer|cutter|trowel|brush|drill bit|sandpaper|sand paper|sand paper sheet|disc|goggles|tape measure",
    facts: fixed(0.6, [30, 12, 6], "box"),
  },
  {
    key: "hand_tool",
    pattern: "مفتاح|مفاتيح|spanner|wrench|level",
    groups: ["عدد"],
    facts: fixed(0.6, [30, 12, 6], "box"),
  },
];
