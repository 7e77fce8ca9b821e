import * as z from "zod";
import { SalesReceiverSchema } from "../../delivery/sites.ts";
import { offsetDateTime } from "../../fields.ts";
import { customerFields, nearbyCustomerFields } from "./customer-fields.ts";

/** What a representative reads before a visit. Phones refuse an answer with any further field. */
export const VisitPreparationSchema = z.strictObject({
  customer: z.strictObject({
    ...customerFields,
    mobile: z.string().nullable(),
    receivers: z.array(SalesReceiverSchema).optional(),
  }),
  visits: z.array(z.strictObject({ at: offsetDateTime, notes: z.string().nullable() })).max(5),
  nearby: z.array(z.strictObject(nearbyCustomerFields)).max(8),
});
export type VisitPreparation = z.infer<typeof VisitPreparationSchema>;
