import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { because, largest, says } from "./size-readers.ts";

/** The sides of a usual carton in cm. */
export const USUAL_CARTON = [45, 35, 30] as const;

/** Words beside which a weight tells a strength or a density, not what the goods weigh: «مفصلة 40 كجم». */
const isOfStrength = says(
  [
    "ميزان|موازين|scale",
    "مفصله|مفصلات|دفاش|سحاب|سكه|سكك|hinge|closer|slide",
    "عجل|كفر|wheel|castor|caster",
    "حبل|حبال|سلسله|جنزير|حزام|rope|chain|strap|sling",
    "خطاف|علاقه|علاقات|شنكل|مغناطيس|hook|hanger|magnet",
    "رافعه|رافعات|ونش|بلنك|بكره|بكرات|جك|hoist|winch|crane|pulley|jack",
    "رف|رفوف|ارفف|حامل|حوامل|حموله|يتحمل|تحميل|shelf|shelves|bracket|load|capacity",
    "كثافه|density",
    "ضغط|هيدروليك|هيدروليكي|ماسوره|مواسير|بايب|خرطوم|محبس|محابس|بلف|pressure|hydraulic|pipe|hose|valve",
  ].join("|"),
);

/** Whether a carton holds many of the goods. Light profiles are too long for one. */
export const isSmall = ({ weightKg, per }: SizeFacts) => weightKg <= 1.5 && per.kind !== "length";

/** Goods whose size is only assumed weigh what their name says: «كربونات كالسيوم 25 كجم». */
export function withNamedWeight(facts: SizeFacts, input: TypeInput): SizeFacts {
  const kg = facts.assumed ? largest(input.specs, "kg", 5, 50) : null;
  if (kg === null || isOfStrength(input)) return facts;
  return {
    ...facts,
    weightKg: kg,
    // Small goods don't weigh so much, so the weight is that of a whole carton.
    dims: isSmall(facts) ? USUAL_CARTON : facts.dims,
    per: facts.per.kind === "box" ? { kind: "piece" } : facts.per,
    assumed: false,
    basis: [because("kg_in_name", kg)],
  };
}
