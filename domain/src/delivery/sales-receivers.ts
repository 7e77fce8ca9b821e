import { z } from "zod";
import { uuid } from "../forms.ts";

/** A person who may receive deliveries, as sales records name them. */
export const SalesReceiverSchema = z.object({
  id: uuid,
  siteId: uuid,
  name: z.string(),
  nameEn: z.string().nullish(),
  mobile: z.string(),
});
export type SalesReceiver = z.infer<typeof SalesReceiverSchema>;

/** Sales records add these fields to a customer. */
export const SalesContactFields = {
  mobile: z.string().nullish(),
  receivers: z.array(SalesReceiverSchema).optional(),
};
