import { divRoundHalfUp, formatDecimal, parseDecimal } from "./decimal.ts";
import {
  allocateLargestRemainder,
  documentTotals,
  EXTENSION_DIVISOR,
  extendHalalas,
  fromHalalas,
  lineNetHalalas,
  PRICE_SCALE,
  QTY_SCALE,
  RATE_SCALE,
  sumHalalas,
  toHalalas,
  VAT_RATE_DECIMAL,
  vatHalalas,
  type DocumentTotals,
  type Line,
} from "./money.ts";

export type AgreedLine = Line & {
  /** The agreed price of the whole line with VAT; the line's own price and discount then don't count. */
  inclusive?: string | null;
};

export type Settlement = {
  lines: { qty: string; unitPrice: string; discount: string }[];
  totals: DocumentTotals;
  /** What the agreement asks for. Some totals can't be hit by a net and its VAT: then it falls just short. */
  target: string;
  exact: boolean;
  difference: string;
};

/**
 * Turns agreed prices that include VAT into unit prices whose document comes to the agreed total. Quotations have no
 * discounts: their unit price is a line's net in `totals` divided by its quantity, not rounded, or they miss the total.
 */
export function settleInclusive(lines: readonly AgreedLine[], rate: string = VAT_RATE_DECIMAL): Settlement {
  const agreed = lines.map(({ inclusive }) => (inclusive == null ? null : toHalalas(inclusive)));
  const prices = agreed.map((price) => price ?? 0n);
  if (prices.some((price) => price < 0n)) throw new Error("An agreed price cannot be negative");

  const ownNet = sumHalalas(lines.filter((_, position) => agreed[position] === null).map(netOf));
  const target = ownNet + vatHalalas(ownNet, rate) + sumHalalas(prices);
  const shares = allocateLargestRemainder(netForTotal(target, ownNet, rate), prices);

  const settled = lines.map((line, position) =>
    agreed[position] === null
      ? { qty: line.qty, unitPrice: line.unitPrice, discount: line.discount ?? "0.00" }
      : lineWithNet(line.qty, shares[position]!),
  );
  const totals = documentTotals(settled, rate);
  const difference = target - toHalalas(totals.total);
  return {
    lines: settled,
    totals,
    target: fromHalalas(target),
    exact: difference === 0n,
    difference: fromHalalas(difference),
  };
}

/** The same for lines that have an agreed price only. */
export function netsFromInclusive(
  lines: readonly Pick<AgreedLine, "qty" | "inclusive">[],
  rate: string = VAT_RATE_DECIMAL,
): Settlement {
  if (lines.length === 0) throw new Error("No lines");
  return settleInclusive(
    lines.map(({ qty, inclusive }) => ({ qty, unitPrice: "0", inclusive })),
    rate,
  );
}

function netOf(line: Line): bigint {
  return lineNetHalalas(line).net;
}

/** The net that, added to the rest of the document, comes to the target with VAT, or else just below it. */
function netForTotal(target: bigint, ownNet: bigint, rate: string): bigint {
  const one = 10n ** BigInt(RATE_SCALE);
  const estimate = divRoundHalfUp(target * one, one + parseDecimal(rate, RATE_SCALE)) - ownNet;
  const totalWith = (net: bigint) => ownNet + net + vatHalalas(ownNet + net, rate);

  for (let net = estimate - 3n; net <= estimate + 3n; net += 1n) {
    if (net >= 0n && totalWith(net) === target) return net;
  }
  let net = estimate + 3n;
  while (net > 0n && totalWith(net) >= target) net -= 1n;
  return net > 0n ? net : 0n;
}

/** A line of exactly this net; where no unit price comes to it, the next higher one with a small discount. */
function lineWithNet(qtyText: string, net: bigint) {
  const qty = parseDecimal(qtyText, QTY_SCALE);
  if (qty <= 0n) throw new Error(`A line quantity must be positive: ${qtyText}`);
  const scaledNet = net * EXTENSION_DIVISOR;
  const nearest = divRoundHalfUp(scaledNet, qty);
  const unitPrice = extendHalalas(qty, nearest) === net ? nearest : (scaledNet + qty - 1n) / qty;
  return {
    qty: qtyText,
    unitPrice: formatDecimal(unitPrice, PRICE_SCALE),
    discount: fromHalalas(extendHalalas(qty, unitPrice) - net),
  };
}
