import { fromHalalas } from "../../foundation/money.ts";

export { shiftYearMonth as addMonths } from "../../foundation/months.ts";

/** How much of a monthly wage one instalment may take. */
export const INSTALMENT_WAGE_SHARE = 0.1;
export const MAX_INSTALMENTS = 24;

const RIYAL = 100;

/**
 * An amount in riyals as halalas. Further decimals are cut off, and nothing given is nothing owed. What is no plain
 * amount, such as "1,500.00", is NaN, which the functions below refuse.
 */
export function sarToHalalas(riyals: string | null | undefined): number {
  const [whole = "", fraction = ""] = (riyals ?? "").replace(/^-/, "").split(".");
  const halalas = Number(whole) * RIYAL + Number(fraction.slice(0, 2).padEnd(2, "0"));
  return riyals?.startsWith("-") ? 0 - halalas : halalas;
}

export function halalasToSar(halalas: number): string {
  return fromHalalas(BigInt(checkedHalalas(halalas)));
}

function checkedHalalas(halalas: number): number {
  if (!Number.isInteger(halalas)) throw new Error(`Not a whole number of halalas: ${halalas}`);
  return halalas;
}

/** Equal parts in whole riyals, of which the last takes what is left; rounding up can save a month. */
export function splitInstalments(halalas: number, months: number): number[] {
  const each = Math.ceil(checkedHalalas(halalas) / (withinLimit(Math.trunc(months)) * RIYAL)) * RIYAL;
  const instalments: number[] = [];
  for (let left = halalas; left > 0; left -= each) instalments.push(Math.min(each, left));
  return instalments;
}

/** The fewest months in which no instalment takes more of the wage than it may. */
export function suggestInstalmentMonths(halalas: number, wageHalalas: number | null | undefined): number {
  const wage = checkedHalalas(wageHalalas ?? 0);
  if (checkedHalalas(halalas) <= 0 || wage <= 0) return 1;
  const most = Math.floor((wage * INSTALMENT_WAGE_SHARE) / RIYAL) * RIYAL;
  return withinLimit(Math.ceil(halalas / most));
}

const withinLimit = (months: number) => Math.min(MAX_INSTALMENTS, Math.max(1, months));
