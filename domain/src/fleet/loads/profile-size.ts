import { barFacts } from "./size-by-length.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { lengthInName, says } from "./size-readers.ts";
import {
  formByName,
  isIron,
  isRustFree,
  isSteelTrade,
  type ProfileForm,
  sectionSides,
  sectionSidesCm,
  steelForm,
} from "./steel-form.ts";
import { sectionCm2, steelFacts } from "./steel-size.ts";

/** Bars, angles, tubes, beams and studs. */
export function profileFacts(input: TypeInput): SizeFacts {
  const isSteel = isOfSteel(input);
  const form = isSteel ? steelForm(input) : formByName(input);
  const facts = isSteel ? steelFacts(input) : lightProfileFacts(input);
  return { ...facts, variant: [isSteel && "steel", form].filter(Boolean).join(" ") };
}

/** Words for what is no bar for concrete: earthing rods, threaded ones, and what goes with such bars, as caps do. */
const isOtherRod = says(
  "تاريض|ارضي|نحاس|مسنن|مقلوظ|قلاووظ|شبك|بسكوت|غطاء|اغطيه|كرسي|كراسي|earth|earthing|copper|ground|threaded|mesh|spacer|coupler|cap|chair",
);
const isAluminiumOrPlastic = says("المنيوم|الومنيوم|المونيوم|بلاستيك|aluminium|aluminum|[uc]?pvc");
/** Words for thin profiles, which hold gypsum boards, plaster, tiles and shelves. */
const isForCladding = says(
  "جبس|جبسيه|لياسه|بلاستر|بلاط|سيراميك|رف|رفوف|ارفف|تثبيت|ربط|gypsum|plaster|tile|trim|bracket",
);
/** Beside gypsum boards galvanised profiles are thin. */
const isGypsumProfile = (input: TypeInput) => isRustFree(input) && /جبس|gypsum/u.test(input.group);
const isPlainIron = (input: TypeInput) => isIron(input) && !isForCladding(input) && !isGypsumProfile(input);

const ALWAYS_STEEL: readonly (ProfileForm | null)[] = ["HEA", "HEB", "beam", "flat bar", "tube"];

/** Whether the profile is one that mills sell by the ton. */
export function isOfSteel(input: TypeInput): boolean {
  const form = formByName(input);
  if (isAluminiumOrPlastic(input) || form === "stud") return false;
  if (form === "bar") return !isOtherRod(input);
  if (form === "angle") return isSteelAngle(input);
  return ALWAYS_STEEL.includes(form) || isPlainIron(input);
}

/** Angles wider than 10 cm hold shelves. A wall of 2 mm and more is of solid steel, galvanised or not. */
function isSteelAngle(input: TypeInput): boolean {
  const { a = 0, wall } = sectionSides(input) ?? {};
  const isSolid = a >= 2 && wall && wall >= 0.2;
  return a <= 10 && (isSolid || isPlainIron(input) || (isSteelTrade(input) && !isForCladding(input)));
}

const isEdgeTrim = says(
  "لياسه|بلاط|سيراميك|تي بار|مين تي|كروس تي|plaster|tile|t bar|main tee|cross tee|corner bead",
);

const ALUMINIUM_KG_PER_M_AND_CM2 = 0.27;

/** What a metre of an aluminium tube, angle or flat bar weighs if its name tells both sides. Plastic counts the same. */
function aluminiumKgPerMetre(input: TypeInput): number | null {
  const form = formByName(input);
  const hasWall = form === "tube" || form === "angle" || form === "flat bar";
  const sides = isAluminiumOrPlastic(input) && sectionSidesCm(input.specs) ? sectionSides(input) : null;
  if (!hasWall || !sides) return null;
  return sectionCm2(form, { ...sides, wall: sides.wall ?? 0.2 }) * ALUMINIUM_KG_PER_M_AND_CM2;
}

/** Profiles of aluminium and thin sheet, and rods. */
export function lightProfileFacts(input: TypeInput): SizeFacts {
  const usualKg =
    formByName(input) === "bar" ? 0.9 : isAluminiumOrPlastic(input) || isEdgeTrim(input) ? 0.3 : 0.7;
  return barFacts(
    lengthInName(input.specs),
    isOtherRod(input) ? 1 : 3,
    aluminiumKgPerMetre(input) ?? usualKg,
  );
}
