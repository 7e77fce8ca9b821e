import * as z from "zod";
import { count } from "../../fields.ts";
import { lineNumber } from "./field-forms.ts";

/** Why a return can't go through as asked. */
export const RETURN_RULE_CODES = [
  "over_left",
  "over_invoice",
  "on_delivery_request",
  "too_old",
  "refund_way",
  "approval_used",
] as const;
export type ReturnRuleCode = (typeof RETURN_RULE_CODES)[number];

export const ReturnRuleSchema = z.discriminatedUnion("code", [
  z.object({ code: z.literal("over_left"), lineNo: lineNumber, onyxReturned: z.string().nullable() }),
  z.object({ code: z.literal("over_invoice") }),
  z.object({ code: z.literal("on_delivery_request"), lineNo: lineNumber }),
  z.object({ code: z.literal("too_old"), days: z.int(), limit: count }),
  z.object({ code: z.literal("refund_way"), method: z.string(), paidAs: z.string() }),
  z.object({ code: z.literal("approval_used") }),
]);
export type ReturnRule = z.infer<typeof ReturnRuleSchema>;

const TEXTS: { [Code in ReturnRuleCode]: (rule: Extract<ReturnRule, { code: Code }>) => string } = {
  over_left: ({ lineNo, onyxReturned }) =>
    onyxReturned === null
      ? `line ${lineNo}: more than was sold`
      : `line ${lineNo}: more than was sold less the ${onyxReturned} ONYX took back`,
  over_invoice: () => "more than the invoice total less earlier returns",
  on_delivery_request: ({ lineNo }) => `line ${lineNo}: on a delivery request already raised`,
  too_old: ({ days }) => `the invoice is ${days} days old`,
  refund_way: ({ method, paidAs }) => `refund by ${method}: the ONYX invoice was paid ${paidAs}`,
  approval_used: () => "the approval named is used, or covers another return",
};

/** Says in words what a rule forbids; undefined for a code that only newer servers know. */
export function returnRuleText(rule: ReturnRule): string | undefined {
  if (!Object.hasOwn(TEXTS, rule.code)) return undefined;
  return (TEXTS[rule.code] as (rule: ReturnRule) => string)(rule);
}

const withRules = z.object({ rules: z.array(z.unknown()) });

/** The rules that a refusal's details carry under `rules`; what can't be read is left out. */
export function returnRulesOf(value: unknown): ReturnRule[] {
  const rules = withRules.safeParse(value).data?.rules ?? [];
  return rules.flatMap((rule) => ReturnRuleSchema.safeParse(rule).data ?? []);
}

const WAYS: readonly [RegExp, "cash" | "transfer" | "account" | null][] = [
  [/مختلط|mixed/, null],
  [/^(?:نقد|cash)/, "cash"],
  [/تحويل|transfer|شبكة|مدى|mada|card|visa/, "transfer"],
  // «عاجل», which ends like «اجل», means urgent.
  [/(?<!ع)[اأآ]جل|credit|من حساب|account/, "account"],
];

/**
 * How an invoice was paid, read from the ERP's label, where a card counts as a transfer; null when the label names
 * several ways or none that is known.
 */
export function paidByLabel(label: string | null): "cash" | "transfer" | "account" | null {
  const text = (label ?? "").trim().toLowerCase();
  return WAYS.find(([words]) => words.test(text))?.[1] ?? null;
}
