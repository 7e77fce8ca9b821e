import { approvalFloor } from "../catalogue/approval-floor.ts";
import { divRoundHalfUp, formatDecimal, parseDecimal } from "./decimal.ts";

export const QTY_SCALE = 3;
export const PRICE_SCALE = 4;
export const MONEY_SCALE = 2;
export const RATE_SCALE = 4;
export const VAT_RATE_DECIMAL = "0.15";

/** From quantity times unit price, with 3 + 4 decimals, to money with 2. */
export const EXTENSION_DIVISOR = 10n ** BigInt(QTY_SCALE + PRICE_SCALE - MONEY_SCALE);
const RATE_DIVISOR = 10n ** BigInt(RATE_SCALE);

export type Line = {
  qty: string;
  unitPrice: string;
  /** An amount off the line, not a percentage. */
  discount?: string | null;
};
export type LineAmounts = { gross: bigint; discount: bigint; net: bigint };
/** `gross` is the amount before the discount, without VAT; only `total` includes VAT. */
export type MoneyTotals = { gross: string; discount: string; net: string; vat: string; total: string };
export type DocumentTotals = MoneyTotals & { vatRate: string; lines: MoneyTotals[] };

export function toHalalas(money: string): bigint {
  return parseDecimal(money, MONEY_SCALE);
}

export function fromHalalas(halalas: bigint): string {
  return formatDecimal(halalas, MONEY_SCALE);
}

/** For display and analytics only. */
export function halalasToNumber(halalas: bigint): number {
  return Number(halalas) / 100;
}

export function normalizeMoney(money: string): string {
  return fromHalalas(toHalalas(money));
}

export function addMoney(...amounts: string[]): string {
  return fromHalalas(sumHalalas(amounts.map(toHalalas)));
}

export function subtractMoney(a: string, b: string): string {
  return fromHalalas(toHalalas(a) - toHalalas(b));
}

export function compareMoney(a: string, b: string): -1 | 0 | 1 {
  return compare(toHalalas(a), toHalalas(b));
}

/** Quantity times unit price as money. */
export function extendAmount(qty: string, unitPrice: string): string {
  return fromHalalas(extendHalalas(parseDecimal(qty, QTY_SCALE), parseDecimal(unitPrice, PRICE_SCALE)));
}

/** A quantity of some unit in the item's base unit. */
export function baseQuantity(qty: string, factor: string): string {
  const product = parseDecimal(qty, QTY_SCALE) * parseDecimal(factor, QTY_SCALE);
  return formatDecimal(divRoundHalfUp(product, 10n ** BigInt(QTY_SCALE)), QTY_SCALE);
}

export function lineNetHalalas(line: Line): LineAmounts {
  const qty = parseDecimal(line.qty, QTY_SCALE);
  const unitPrice = parseDecimal(line.unitPrice, PRICE_SCALE);
  if (qty <= 0n) throw new Error(`A line quantity must be positive: ${line.qty}`);
  if (unitPrice < 0n) throw new Error(`A unit price cannot be negative: ${line.unitPrice}`);
  const gross = extendHalalas(qty, unitPrice);
  const discount = line.discount ? toHalalas(line.discount) : 0n;
  if (discount < 0n) throw new Error(`A discount cannot be negative: ${line.discount}`);
  if (discount > gross) {
    throw new Error(`A discount of ${line.discount} is more than the line (${fromHalalas(gross)})`);
  }
  return { gross, discount, net: gross - discount };
}

export function lineNet(line: Line): string {
  return fromHalalas(lineNetHalalas(line).net);
}

export function vatHalalas(net: bigint, rate: string = VAT_RATE_DECIMAL): bigint {
  const scaledRate = parseDecimal(rate, RATE_SCALE);
  if (scaledRate < 0n) throw new Error("A tax rate cannot be negative");
  return divRoundHalfUp(net * scaledRate, RATE_DIVISOR);
}

/** Shares an amount out by weight, to the last unit: what rounding leaves goes to the largest remainders. */
export function allocateLargestRemainder(amount: bigint, weights: readonly bigint[]): bigint[] {
  if (amount < 0n) throw new Error("Only a non-negative amount can be allocated");
  if (weights.some((weight) => weight < 0n)) throw new Error("Weights cannot be negative");
  if (weights.length === 0 && amount !== 0n) throw new Error("Nothing to allocate over");
  const whole = sumHalalas(weights);
  if (whole === 0n) return weights.map((_, position) => (position === 0 ? amount : 0n));

  const shares = weights.map((weight) => (amount * weight) / whole);
  const remainders = weights.map((weight) => (amount * weight) % whole);
  const left = Number(amount - sumHalalas(shares));
  const largestFirst = [...remainders.keys()].sort(
    (a, b) => compare(remainders[b]!, remainders[a]!) || a - b,
  );
  for (const position of largestFirst.slice(0, left)) shares[position]! += 1n;
  return shares;
}

/** VAT is computed once, on the document's net, and then shared out over the lines. */
export function documentTotals(lines: readonly Line[], rate: string = VAT_RATE_DECIMAL): DocumentTotals {
  const amounts = lines.map(lineNetHalalas);
  const nets = amounts.map((line) => line.net);
  const vat = vatHalalas(sumHalalas(nets), rate);
  const lineVats = allocateLargestRemainder(vat, nets);
  const document = {
    gross: sumHalalas(amounts.map((line) => line.gross)),
    discount: sumHalalas(amounts.map((line) => line.discount)),
    net: sumHalalas(nets),
  };
  return {
    ...moneyTotals(document, vat),
    vatRate: shortRate(rate),
    lines: amounts.map((line, position) => moneyTotals(line, lineVats[position]!)),
  };
}

/** A discount on the whole sale as one discount for each line. */
export function spreadDiscount(lineNets: readonly string[], discount: string): string[] {
  const nets = lineNets.map(toHalalas);
  if (nets.some((net) => net < 0n)) throw new Error("A line net cannot be negative");
  const amount = toHalalas(discount);
  if (amount < 0n) throw new Error("A discount cannot be negative");
  const sale = sumHalalas(nets);
  if (amount > sale) {
    throw new Error(`A discount of ${discount} is more than the sale (${fromHalalas(sale)})`);
  }
  return allocateLargestRemainder(amount, nets).map(fromHalalas);
}

/** The price below which a counter sale needs approval. */
export function checkoutApprovalFloor(floor: string | null, listPrice: string | null): string | null {
  const lowest = approvalFloor(priceOrNull(floor), priceOrNull(listPrice));
  return lowest === null ? null : formatDecimal(lowest, PRICE_SCALE);
}

/**
 * `floor` and `listPrice` are for one of the unit that `qty` counts: for a whole box where boxes are sold. `net` is the
 * line's after all discounts, its part of one on the whole sale included, or nobody is asked for an approval.
 */
export function isUnderFloor(check: {
  floor: string | null;
  listPrice?: string | null;
  qty: string;
  net: string;
}): boolean {
  const floor = checkoutApprovalFloor(check.floor, check.listPrice ?? null);
  return floor !== null && compareMoney(check.net, extendAmount(check.qty, floor)) < 0;
}

/** Quantity (3 decimals) times unit price (4 decimals) in halalas. */
export function extendHalalas(qty: bigint, unitPrice: bigint): bigint {
  return divRoundHalfUp(qty * unitPrice, EXTENSION_DIVISOR);
}

export function sumHalalas(amounts: readonly bigint[]): bigint {
  return amounts.reduce((total, amount) => total + amount, 0n);
}

function moneyTotals({ gross, discount, net }: LineAmounts, vat: bigint): MoneyTotals {
  return {
    gross: fromHalalas(gross),
    discount: fromHalalas(discount),
    net: fromHalalas(net),
    vat: fromHalalas(vat),
    total: fromHalalas(net + vat),
  };
}

/** "0.1500" as "0.15", "10.0000" as "10". */
function shortRate(rate: string): string {
  const [whole, decimals = ""] = formatDecimal(parseDecimal(rate, RATE_SCALE), RATE_SCALE).split(".");
  const kept = decimals.replace(/0+$/, "");
  return kept ? `${whole}.${kept}` : whole!;
}

function priceOrNull(price: string | null): bigint | null {
  return price === null ? null : parseDecimal(price, PRICE_SCALE);
}

function compare(a: bigint, b: bigint): -1 | 0 | 1 {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}
