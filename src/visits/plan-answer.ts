import { VisitPlanSchema } from "@tarvo/domain/sales/visits/visit-plan";
import { type z } from "zod";
import { readableRows } from "../services/platform/read-answer";

const Item = VisitPlanSchema.shape.items.element;
const Known = Item.shape.known;

/**
 * A day's visits, as the server sends them and the phone saves them. The platform may know words that came after this
 * build, and one of them must not cost the representative the day: the visit stays, without its reason.
 */
export const PlanAnswerSchema = VisitPlanSchema.extend({
  items: readableRows(
    Item.extend({
      reason: Item.shape.reason.nullable().catch(null),
      // An unknown word is dropped here, since no page shows what a shop sells.
      known: Known.extend({ sells: Known.shape.sells.catch(null) }),
    }),
  ),
});
export type PlanAnswer = z.infer<typeof PlanAnswerSchema>;
export type PlannedVisit = PlanAnswer["items"][number];
