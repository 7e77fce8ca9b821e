/*
 * Makes sure that the default settings pass their own schema, and that updates outside the limits
 * are refused at the right field.
 */
import { complaints } from "../testing/complaints.ts";
import { DEFAULT_POLICY_SETTINGS } from "./order-up-to.ts";
import {
  isServiceLevel,
  PurchasingSettingsUpdateSchema,
  PurchasingSettingsValuesSchema,
} from "./purchasing-settings.ts";

test("the settings that apply by default are settings one may save", () => {
  expect(complaints(PurchasingSettingsValuesSchema, DEFAULT_POLICY_SETTINGS)).toEqual([]);
});

test.each([
  [{ leadTimeDays: 0 }, []],
  [{ leadTimeDays: 181 }, ["leadTimeDays"]],
  [{ serviceLevels: { A: 0.975, B: 0.9, C: 0.96 } }, ["serviceLevels.C"]],
  [{ other: 1 }, [""]],
])("an update with %j is refused at %j", (update, fields) => {
  // Keeps only the path before the colon. The unknown key is dropped, which leaves nothing to
  // update, and that complaint has an empty path.
  expect(complaints(PurchasingSettingsUpdateSchema, update).map((text) => text.split(":")[0])).toEqual(
    fields,
  );
});

test("only the listed service levels are any", () => {
  expect([0.975, 0.96, "0.9", null].map(isServiceLevel)).toEqual([true, false, false, false]);
});
