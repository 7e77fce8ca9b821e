import * as z from "zod";
import { withoutDirectionMarks } from "../../direction-marks.ts";
import { afterFields, reportBroken } from "../../fields.ts";
import { type Role } from "../../foundation/roles.ts";

const controlFields = z.strictObject({
  /** Whether checkout, finance and books are for the owner alone. */
  hidePosFinance: z.boolean(),
  /** Whether finance managers lose their finance pages, too. */
  hideFinanceManagers: z.boolean().default(false),
  whatsappEnabled: z.boolean(),
  /** The number from which customers get their messages. */
  officialNumber: z
    .string()
    .overwrite(withoutDirectionMarks)
    .regex(/^\+[1-9]\d{7,14}$/)
    .nullable(),
});
export type DispatchControls = z.infer<typeof controlFields>;

/** What the owner switches on and off for everyone. */
export const DispatchControlsSchema = controlFields.superRefine(
  reportBroken<DispatchControls>([
    {
      field: "officialNumber",
      message: "Enter the official WhatsApp number first",
      broken: ({ whatsappEnabled, officialNumber }) => whatsappEnabled && officialNumber === null,
    },
  ]),
  afterFields,
);

const OWNER_ONLY_PATH = /^\/(?:v1\/)?(?:checkout|finance|books)(?:[/?#]|$)/;
const FINANCE_PATH = /^\/(?:v1\/)?finance(?:[/?#]|$)/;

/**
 * Whether a path, of a page or of the API, is for the owner alone. Give it as the router has decoded it: "/v1/%66inance"
 * leads there, too.
 */
export function ownerOnlyFinancePath(path: string): boolean {
  return OWNER_ONLY_PATH.test(path);
}

/**
 * Whether a path is hidden from a role. `hidePosFinance` hides the counter as well, so cashiers can't sell;
 * `hideFinanceManagers` counts only together with it. Give the path as the router compares it: in small letters where
 * "/v1/Finance" leads there, too.
 */
export function financePathHidden(
  role: Role,
  hidePosFinance: boolean,
  path: string,
  hideFinanceManagers = false,
): boolean {
  const keepsFinance = role === "finance_manager" && !hideFinanceManagers;
  if (keepsFinance && FINANCE_PATH.test(path)) return false;
  return hidePosFinance && role !== "owner" && ownerOnlyFinancePath(path);
}
