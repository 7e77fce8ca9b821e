/*
 * Each row puts one text through an amount schema and compares the whole list of complaints, so an
 * extra message fails a row just as a missing one does.
 */
import type * as z from "zod";
import { complaints } from "../../testing/complaints.ts";
import { MoneySchema, QtySchema, SignedMoneySchema, TaxRateSchema, UnitPriceSchema } from "./amounts.ts";

const money = ": An amount is a decimal string with at most two decimals";
const qtyForm = ": A quantity is a decimal string with at most three decimals";
const qtyZero = ": A quantity must be more than zero";
const rate = ": A tax rate is a fraction such as 0.15";

// A zero quantity such as "0.000" has the right form and breaks one rule, while "-0" breaks both,
// because the second pattern runs even after the first has failed. The Arabic "١٢" is refused
// since \d matches only ASCII digits, and "1234567890123" has one digit more than the twelve
// allowed.
test.each<[string, string, z.ZodType, string[]]>([
  ["0.00", "money", MoneySchema, []],
  ["12.345", "money", MoneySchema, [money]],
  ["-12.34", "money", MoneySchema, [money]],
  [" 12", "money", MoneySchema, [money]],
  ["12.", "money", MoneySchema, [money]],
  ["١٢", "money", MoneySchema, [money]],
  ["-12.34", "signed money", SignedMoneySchema, []],
  ["+12", "signed money", SignedMoneySchema, [money]],
  ["1234567890123", "signed money", SignedMoneySchema, [money]],
  ["0.001", "a quantity", QtySchema, []],
  ["0.000", "a quantity", QtySchema, [qtyZero]],
  ["1.2345", "a quantity", QtySchema, [qtyForm]],
  ["-0", "a quantity", QtySchema, [qtyForm, qtyZero]],
  ["0", "a unit price", UnitPriceSchema, []],
  ["12.3456", "a unit price", UnitPriceSchema, []],
  ["1.0000", "a tax rate", TaxRateSchema, []],
  ["1.5", "a tax rate", TaxRateSchema, [rate]],
  [".15", "a tax rate", TaxRateSchema, [rate]],
])("%p as %s", (text, _, schema, expected) => {
  expect(complaints(schema, text)).toEqual(expected);
});
