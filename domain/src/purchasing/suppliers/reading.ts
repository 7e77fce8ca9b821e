import type * as z from "zod";
import { normalizeDigits } from "../../foundation/text.ts";

/** The fields of an answer that may be anything; null when it is no record. */
export function fieldsOf(answer: unknown): Record<string, unknown> | null {
  return typeof answer === "object" && answer !== null && !Array.isArray(answer)
    ? (answer as Record<string, unknown>)
    : null;
}

export const foldDigits = (value: unknown) => (typeof value === "string" ? normalizeDigits(value) : value);

/**
 * Takes a model's answer field by field. What breaks its rule becomes null and leaves the reading unclear; what
 * the model left out is no fault.
 */
export function createFieldReader(clear: boolean) {
  return {
    get clear() {
      return clear;
    },
    doubt() {
      clear = false;
    },
    read<Value>(rule: z.ZodType<Value>, value: unknown): Value | null {
      if (value === null || value === undefined) return null;
      const checked = rule.safeParse(value);
      if (checked.success) return checked.data;
      clear = false;
      return null;
    },
  };
}

/** For the JSON Schemas that tell a model what to return: it must name every property and may add none. */
export const closedObject = <Properties extends object>(properties: Properties) => ({
  type: "object" as const,
  additionalProperties: false as const,
  required: Object.keys(properties),
  properties,
});

export const textOrNull = { type: ["string", "null"] } as const;
