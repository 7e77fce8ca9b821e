/*
 * Checks the input schemas for big quotes: which companion field each logged action needs, and
 * which amounts can be a threshold.
 */
import { BigQuoteLogInputSchema, BigQuoteThresholdSchema } from "./big-quotes.ts";

const clientId = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
const required = "Required for this action";
const foreign = "Does not apply to this action";

// No expected issues means the entry is accepted. A wrong companion doesn't hide a missing one:
// both are reported at once.
test.each<[object, Record<string, string>]>([
  [{ action: "lost", reason: "Too dear" }, {}],
  [{ action: "won", invoiceNumber: "1-20931" }, {}],
  [{ action: "called", nextFollowUp: "2026-03-05" }, {}],
  [{ action: "lost" }, { reason: required }],
  [{ action: "lost", reason: "Too dear", nextFollowUp: "2026-03-05" }, { nextFollowUp: foreign }],
  [
    { action: "won", nextFollowUp: "2026-03-05" },
    { invoiceNumber: required, nextFollowUp: foreign },
  ],
  [
    { action: "visited", reason: "Busy" },
    { reason: foreign, nextFollowUp: required },
  ],
])("each action brings its one companion: %j", (entry, issues) => {
  const { error } = BigQuoteLogInputSchema.safeParse({ clientId, ...entry });
  expect(Object.fromEntries(error?.issues.map(({ path, message }) => [path[0], message]) ?? [])).toEqual(
    issues,
  );
});

test("a threshold is an amount in whole halalas", () => {
  const accepts = (threshold: number) => BigQuoteThresholdSchema.safeParse({ threshold }).success;
  // 0.07 and 1.1 times 100 aren't whole numbers in floating point, so a check by plain
  // multiplication would refuse them.
  expect([0, 0.07, 1.1, 1500.55, 999_999_999_999.99].every(accepts)).toBe(true);
  // 99,999,999,999.995 is below the largest accepted amount, so its third decimal is what rules it
  // out.
  expect([-1, 1500.555, 99_999_999_999.995, 1_000_000_000_000].some(accepts)).toBe(false);
});
