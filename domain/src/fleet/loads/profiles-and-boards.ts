import { profileFacts } from "./profile-size.ts";
import { meshFacts } from "./size-by-kind.ts";
import { boardFacts } from "./size-by-thickness.ts";
import { type TypeInput } from "./size-facts.ts";
import { largest } from "./size-readers.ts";
import { ELECTRICAL, type SizeRule } from "./size-types.ts";

/** Whether a «تيوب» is a tube of metal, since silicone, glue and lamps come in tubes, too. */
const isMetalTube = ({ text, specs }: TypeInput) =>
  /(?<=^| )(?:تيوب|تيوبات) (?:حديد|المنيوم|ستانلس|استانلس|مربع|مستطيل|مدور|مجلفن|\d)/u.test(text) &&
  !specs.has("watt");

/** Goods of steel and whatever else comes as bars, sheets and mesh. */
export const PROFILES_AND_BOARDS: readonly SizeRule[] = [
  {
    pattern:
      "شبك|حديد شبك|steel mesh|welded mesh|wire mesh|brc|سلك شبك|chain link|chicken wire|chicken mesh|plaster mesh|fibreglass mesh|fiberglass mesh|metal lath",
    facts: meshFacts,
  },
  { key: "profile", pattern: "تيوب", notGroups: ELECTRICAL, when: isMetalTube, facts: profileFacts },
  {
    key: "profile",
    pattern:
      "خوص|مبسط|بيرلن|بيرلين|بيرلنج|purlin|مربع حديد|مربع المنيوم|ماسوره مربعه|مواسير مربعه|ماسوره حديد مربعه|مواسير حديد مربعه|square tube|rectangular tube|square pipe|hollow section|shs|rhs|flat bar|كمره حديد|كمرات حديد|كمر حديد|جسر حديد|مجري حديد|شانل حديد|ipe|hea|heb|upn|steel beam|i beam|h beam|steel channel|قضيب حديد|قضبان حديد|steel bar|steel rod|iron rod|deformed bar|reinforcing bar|reinforcement bar|tmt|قوايم جبس|قوائم جبس|اومقا|اوميجا|اوميغا|كارير|تي بار|مين تي|كروس تي|furring|t bar|main tee|corner bead",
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
    when: ({ specs }) => !largest(specs, "inch") && !largest(specs, "len", 10, 400),
    facts: profileFacts,
  },
  { key: "profile", pattern: "حديد", opens: true, facts: profileFacts },
  {
    key: "board",
    pattern:
      "صاج|زنك|زينك|زينكو|شينكو|صفيح|checkered plate|chequered plate|steel plate|ms plate|ساندوتش بانل|ساندويتش بانل|ساندوش بانل|سندوتش بانل|سندويتش بانل|sandwich panel|كلادينج|كلادنج|كلادينق|كلادنق|الكوبوند|composite panel|cladding|سقف بي في سي|سقف pvc|اسقف بي في سي|اسقف pvc",
    facts: boardFacts,
  },
  { key: "board", pattern: "بديل|زجاج|glass panel", opens: true, facts: boardFacts },
];
