/*
 * Leads from names of mesh, profiles and boards to `meshFacts`, `profileFacts` or `boardFacts`.
 * Many of the words are ambiguous, so rows add a category or a `when`, which may look at the sizes
 * in the name as well as at its words: a «تيوب» with a wattage is no metal tube. The rows needn't
 * tell steel from aluminium, since `profileFacts` does that itself and picks the weights to match.
 */
import { profileFacts } from "./profile-size.ts";
import { fixed, meshFacts } from "./size-by-kind.ts";
import { isPipeWithSides } from "./size-by-length.ts";
import { boardFacts } from "./size-by-thickness.ts";
import { type TypeInput } from "./size-facts.ts";
import { largest, says } from "./size-readers.ts";
import { ELECTRICAL, PIPES, type SizeRule } from "./size-types.ts";

/** Whether a «تيوب» is a tube of metal, since silicone, glue and lamps come in tubes, too. */
const isMetalTube = ({ text, specs }: TypeInput) =>
  /(?<=^| )(?:تيوب|تيوبات) (?:حديد|المنيوم|ستانلس|استانلس|مربع|مستطيل|مدور|مجلفن|\d)/u.test(text) &&
  !specs.has("watt");

/** Elsewhere a «شبك» covers a drain or a fan, and boxes and shelves are made of «صاج». */
const SELLS_STEEL = ["حديد", "بناء"];
/**
 * Two board rows use these words, so a spelling added here reaches both: one joins them to the
 * words for glass and sets `opens`, the other takes them alone but only in the categories of
 * `SELLS_STEEL`. Keep it a bare list without a bar at either end, since the first row puts it
 * straight after "glass panel|".
 */
const SHEET_METAL = "صاج|زنك|زينك|زينكو|شينكو|صفيح";

/** Goods of steel and whatever else comes as bars, sheets and mesh. */
export const PROFILES_AND_BOARDS: readonly SizeRule[] = [
  {
    pattern:
      "شبك حديد|شبك تسليح|شبك صبه|حديد شبك|steel mesh|welded mesh|wire mesh|brc|سلك شبك|chain link|chicken wire|chicken mesh|plaster mesh|fibreglass mesh|fiberglass mesh|metal lath",
    facts: meshFacts,
  },
  {
    pattern: "شبك",
    when: says(
      "لياسه|بلاستر|فايبر|بلوك|بلك|دجاج|ناموس|حشرات|تظليل|سلامه|بلاستيك|سياج|زراعي|تسوير|شينلنك|شينلينك|سلك|مجلفن",
    ),
    facts: meshFacts,
  },
  { pattern: "شبك", groups: SELLS_STEEL, facts: meshFacts },
  {
    pattern: "شبك زاويه|شبك زوايا",
    facts: fixed(0.7, [300, 5, 5], "long", { per: { kind: "length", metres: 3 } }),
  },
  { key: "profile", pattern: "تيوب", notGroups: ELECTRICAL, when: isMetalTube, facts: profileFacts },
  {
    key: "profile",
    pattern: PIPES,
    notGroups: ["سباك", "صحي", ...ELECTRICAL],
    when: isPipeWithSides,
    facts: profileFacts,
  },
  {
    key: "profile",
    pattern:
      "خوص|مبسط|بيرلن|بيرلين|بيرلنج|purlin|مربع حديد|مربع المنيوم|ماسوره مربعه|مواسير مربعه|ماسوره حديد مربعه|مواسير حديد مربعه|square tube|rectangular tube|square pipe|hollow section|shs|rhs|flat bar|كمره حديد|كمرات حديد|كمر حديد|جسر حديد|مجري حديد|شانل حديد|شنل حديد|ipe|hea|heb|upn|steel beam|universal beam|i beam|h beam|steel channel|قضيب حديد|قضبان حديد|steel bar|round bar|steel rod|iron rod|deformed bar|reinforcing bar|reinforcement bar|tmt|قوايم جبس|قوائم جبس|اومقا|اوميجا|اوميغا|كارير|تي بار|مين تي|كروس تي|furring|t bar|main tee|corner bead",
    facts: profileFacts,
  },
  // In other categories a «كمره» takes pictures.
  { key: "profile", pattern: "كمره|كمرات|كمر|مربع|مربعات|مستطيل", groups: ["حديد"], facts: profileFacts },
  {
    key: "profile",
    pattern: "سي شانل|يو شانل|c channel|u channel",
    notGroups: ["جبس", "gypsum"],
    facts: profileFacts,
  },
  // One with a diameter joins pipes.
  {
    key: "profile",
    pattern: "cross tee",
    notGroups: ["سباك"],
    // Either figure is enough to turn the name away: "cross tee 2 inch" gives 2 for `inch`, so the
    // row doesn't take it. A `len` counts only from 10 to 400, so one of 600 doesn't stand in the
    // way. «كروس تي» is in the long pattern above and skips this test.
    when: ({ specs }) => !largest(specs, "inch") && !largest(specs, "len", 10, 400),
    facts: profileFacts,
  },
  { key: "profile", pattern: "حديد", opens: true, facts: profileFacts },
  {
    key: "board",
    pattern:
      "checkered plate|chequered plate|steel plate|ms plate|ساندوتش بانل|ساندويتش بانل|ساندوش بانل|سندوتش بانل|سندويتش بانل|sandwich panel|كلادينج|كلادنج|كلادينق|كلادنق|الكوبوند|composite panel|cladding|سقف بي في سي|سقف pvc|اسقف بي في سي|اسقف pvc",
    facts: boardFacts,
  },
  { key: "board", pattern: `بديل|مربوع|زجاج|glass panel|${SHEET_METAL}`, opens: true, facts: boardFacts },
  { key: "board", pattern: SHEET_METAL, groups: SELLS_STEEL, facts: boardFacts },
];
