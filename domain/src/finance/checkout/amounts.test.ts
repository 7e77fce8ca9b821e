import type * as z from "zod";
import { complaints } from "../../testing/complaints.ts";
import { MoneySchema, QtySchema, SignedMoneySchema, TaxRateSchema, UnitPriceSchema } from "./amounts.ts";

const money = ": An amount is a decimal string with at most two decimals";
const qtyForm = ": A quantity is a decimal string with at most three decimals";
const qtyZero = ": A quantity must be more than zero";
const rate = ": A tax rate is a fraction such as 0.15";

test.each<[string, z.ZodType, string, string[]]>([
  ["money", MoneySchema, "0.00", []],
  ["money", MoneySchema, "12.345", [money]],
  ["money", MoneySchema, "-12.34", [money]],
  ["money", MoneySchema, " 12", [money]],
  ["money", MoneySchema, "12.", [money]],
  ["money", MoneySchema, "١٢", [money]],
  ["signed money", SignedMoneySchema, "-12.34", []],
  ["signed money", SignedMoneySchema, "+12", [money]],
  ["signed money", SignedMoneySchema, "1234567890123", [money]],
  ["a quantity", QtySchema, "0.001", []],
  ["a quantity", QtySchema, "0.000", [qtyZero]],
  ["a quantity", QtySchema, "1.2345", [qtyForm]],
  ["a quantity", QtySchema, "-0", [qtyForm, qtyZero]],
  ["a unit price", UnitPriceSchema, "0", []],
  ["a unit price", UnitPriceSchema, "12.3456", []],
  ["a tax rate", TaxRateSchema, "1.0000", []],
  ["a tax rate", TaxRateSchema, "1.5", [rate]],
  ["a tax rate", TaxRateSchema, ".15", [rate]],
])("as %s, %2$s", (_, schema, text, expected) => {
  expect(complaints(schema, text)).toEqual(expected);
});
