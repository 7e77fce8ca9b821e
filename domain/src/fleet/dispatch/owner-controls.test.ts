/*
 * Checks which paths are hidden from which role, and that the controls refuse messages without a
 * well-formed number to send them from.
 */
import { complaints } from "../../testing/complaints.ts";
import { DispatchControlsSchema, financePathHidden } from "./owner-controls.ts";

// "/bookshelf" stays visible because only a slash, "?", "#" or the end may follow the name, and
// "/v2/finance" because "v1" is the one prefix allowed for.
test.each([
  ["cashier", "/checkout", true],
  ["cashier", "/v1/books/ledger", true],
  ["cashier", "/finance?tab=1", true],
  ["cashier", "/bookshelf", false],
  ["cashier", "/v2/finance", false],
  ["owner", "/finance", false],
  ["finance_manager", "/v1/finance/payroll", false],
  ["finance_manager", "/checkout", true],
] as const)("while they are the owner's alone, %s at %s: hidden %s", (role, path, hidden) => {
  expect(financePathHidden(role, true, path)).toBe(hidden);
  expect(financePathHidden(role, false, path)).toBe(false);
});

// The last argument does nothing by itself: with `hidePosFinance` off, the page stays visible.
test("finance managers can lose their pages too", () => {
  expect(financePathHidden("finance_manager", true, "/finance", true)).toBe(true);
  expect(financePathHidden("finance_manager", false, "/finance", true)).toBe(false);
});

test("messages need a number to come from", () => {
  const controls = { hidePosFinance: true, whatsappEnabled: true, officialNumber: "+966500000000" };
  expect(DispatchControlsSchema.parse(controls)).toEqual({ ...controls, hideFinanceManagers: false });
  // The marks are removed before the pattern is tested, so a number pasted with them still passes.
  const copied = { ...controls, officialNumber: `\u202A${controls.officialNumber}\u202C` };
  expect(DispatchControlsSchema.parse(copied).officialNumber).toBe(controls.officialNumber);
  expect(complaints(DispatchControlsSchema, { ...controls, officialNumber: null })).toEqual([
    "officialNumber: Enter the official WhatsApp number first",
  ]);
  // No plus, a leading zero, too few digits, too many.
  for (const officialNumber of ["966500000000", "+0966500000", "+9665000", "+9665000000000000"]) {
    expect(complaints(DispatchControlsSchema, { ...controls, officialNumber })).toHaveLength(1);
  }
});
