import * as z from "zod";
import { trimmedText } from "../../fields.ts";
import { SHOP_BRANCHES_MAX, SHOP_RATING_MAX, SHOP_SELLS } from "./visit-vocabulary.ts";

const sells = z.enum(SHOP_SELLS);
const branches = z.int().min(1).max(SHOP_BRANCHES_MAX);
const rating = z.int().min(1).max(SHOP_RATING_MAX);

/** What is known of a shop; null while a question is unanswered. */
export const ShopKnownSchema = z.object({
  sells: sells.nullable(),
  branches: branches.nullable(),
  rating: rating.nullable(),
});
export type ShopKnown = z.infer<typeof ShopKnownSchema>;

/** Answers given during one visit; an unanswered question is absent. */
export const ShopAnswersSchema = z.strictObject({
  sells: sells.optional(),
  branches: branches.optional(),
  rating: rating.optional(),
  ratingNote: trimmedText(0, 200).optional(),
});
export type ShopAnswers = z.infer<typeof ShopAnswersSchema>;
