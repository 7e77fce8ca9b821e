import * as z from "zod";
import { count, trimmedText } from "../../fields.ts";
import { paginated, PaginationQuerySchema } from "../../foundation/session-records.ts";

/** Somebody who pays at the counter and is known by mobile number alone. */
export const CashCustomerSchema = z.object({
  mobile: z.string(),
  branch: z.string().nullable(),
  isActive: z.boolean(),
});
export type CashCustomer = z.infer<typeof CashCustomerSchema>;

export const CashCustomersQuerySchema = PaginationQuerySchema.extend({
  branch: trimmedText(0, 8).optional(),
  status: z.enum(["active", "inactive"]).optional(),
});
export type CashCustomersQuery = z.infer<typeof CashCustomersQuerySchema>;

export const CashCustomersSchema = paginated(CashCustomerSchema, "customers").extend({
  summary: z.object({
    total: count,
    active: count,
    byBranch: z.array(z.object({ branch: z.string().nullable(), customers: count })),
    lastImportedAt: z.string().nullable(),
  }),
  /** Whether the viewer gets whole mobile numbers instead of masked ones. */
  fullMobiles: z.boolean(),
});
export type CashCustomers = z.infer<typeof CashCustomersSchema>;
