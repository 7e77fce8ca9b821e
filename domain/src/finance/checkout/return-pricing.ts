import { divRoundHalfUp, formatDecimal, parseDecimal } from "../../foundation/decimal.ts";
import {
  allocateLargestRemainder,
  documentTotals,
  fromHalalas,
  lineNetHalalas,
  QTY_SCALE,
  RATE_SCALE,
  sumHalalas,
  toHalalas,
  VAT_RATE_DECIMAL,
  vatHalalas,
  type DocumentTotals,
} from "../../foundation/money.ts";
import { type ReturnableInvoice, type ReturnableLine, type ReturnLineWrite } from "./returns.ts";

export type ReturnPrice = {
  /** Lines of the credit note, at the invoice's prices; their discounts bring them to what is credited. */
  lines: { lineNo: number; qty: string; unitPrice: string; discount: string }[];
  totals: DocumentTotals;
  /** Numbers of the lines of which more is asked than is left. */
  overLeft: number[];
  /** Whether this return and the earlier ones come to more than the invoice. */
  overInvoice: boolean;
};

/** An invoice line in halalas and thousandths of its unit. */
type Line = {
  source: ReturnableLine;
  net: bigint;
  sold: bigint;
  /** How much was taken back before, in the ERP and on the platform. */
  inErp: bigint;
  onPlatform: bigint;
  asked: bigint;
};

type InvoiceSums = { net: bigint; total: bigint; rate: string };

/** How much of a line may still come back. */
export function returnQtyLeft(line: Pick<ReturnableLine, "qty" | "onyxReturnedQty" | "returnedQty">): string {
  const sold = quantity(line.qty);
  const left = sold - takenInErp(line.onyxReturnedQty, sold) - quantity(line.returnedQty);
  return formatDecimal(atLeastZero(left), QTY_SCALE);
}

/**
 * Prices the goods that a customer brings back: each line is credited its share of what was paid for it, less
 * what was credited before, and all lines together at most what the invoice has left, VAT included. Asking for
 * too much is priced as well and reported, for a manager to decide.
 */
export function priceReturn(
  invoice: Pick<ReturnableInvoice, "system" | "totals" | "returnedTotal" | "lines">,
  asked: readonly Pick<ReturnLineWrite, "lineNo" | "qty">[],
): ReturnPrice {
  const lines = readLines(invoice);
  const returned = takeAsked(lines, asked);
  const sums: InvoiceSums = {
    net: sumHalalas(lines.map((line) => line.net)),
    total: toHalalas(invoice.totals.total),
    rate: invoice.totals.vatRate || VAT_RATE_DECIMAL,
  };
  const creditedBefore =
    withVat(sumHalalas(lines.map((line) => netOf(line, line.inErp))), sums) +
    toHalalas(invoice.returnedTotal);
  const creditedAfter = withVat(sumHalalas(lines.map((line) => netOf(line, takenBack(line)))), sums);

  const gross = returned.map(
    ({ source: { unitPrice } }, position) => lineNetHalalas({ qty: asked[position]!.qty, unitPrice }).gross,
  );
  const credits = cutToRoom(
    returned.map((line, position) => smaller(creditOf(line), gross[position]!)),
    creditedAfter - creditedBefore,
    sums.rate,
  );
  const creditLines = returned.map(({ source }, position) => ({
    lineNo: source.lineNo,
    qty: asked[position]!.qty,
    unitPrice: source.unitPrice,
    discount: fromHalalas(gross[position]! - credits[position]!),
  }));
  const totals = documentTotals(creditLines, sums.rate);
  return {
    lines: creditLines,
    totals,
    overLeft: returned.filter(asksTooMuch).map(({ source }) => source.lineNo),
    overInvoice: creditedBefore + toHalalas(totals.total) > sums.total,
  };
}

function readLines(invoice: Pick<ReturnableInvoice, "system" | "totals" | "lines">): Line[] {
  const nets = netsAfterDiscounts(invoice);
  return invoice.lines.map((source, position) => {
    const sold = atLeastZero(quantity(source.qty));
    return {
      source,
      net: nets[position]!,
      sold,
      inErp: takenInErp(source.onyxReturnedQty, sold),
      onPlatform: atLeastZero(quantity(source.returnedQty)),
      asked: 0n,
    };
  });
}

/**
 * What each line cost after all discounts, without VAT. The ERP takes a discount on the whole invoice off its total
 * only, so here each line still has to bear its share.
 */
function netsAfterDiscounts({
  system,
  totals,
  lines,
}: Pick<ReturnableInvoice, "system" | "totals" | "lines">): bigint[] {
  const nets = lines.map((line) => atLeastZero(toHalalas(line.net)));
  if (system !== "onyx") return nets;
  const ownDiscounts = sumHalalas(lines.map((line) => toHalalas(line.discount)));
  const onInvoice = atLeastZero(toHalalas(totals.discount) - ownDiscounts);
  const shares = allocateLargestRemainder(smaller(onInvoice, sumHalalas(nets)), nets);
  return nets.map((net, position) => net - shares[position]!);
}

/** Notes on each invoice line how much of it comes back now, and returns these lines in the order of the request. */
function takeAsked(
  lines: readonly Line[],
  asked: readonly Pick<ReturnLineWrite, "lineNo" | "qty">[],
): Line[] {
  const byNumber = new Map(lines.map((line) => [line.source.lineNo, line]));
  return asked.map(({ lineNo, qty }) => {
    const line = byNumber.get(lineNo);
    if (!line) throw new Error(`The invoice has no line ${lineNo}`);
    if (line.asked > 0n) throw new Error(`Line ${lineNo} appears twice`);
    line.asked = quantity(qty);
    if (line.asked <= 0n) throw new Error(`A returned quantity must be positive: ${qty}`);
    return line;
  });
}

const takenBack = (line: Line): bigint => line.inErp + line.onPlatform + line.asked;

const asksTooMuch = (line: Line): boolean =>
  line.asked > atLeastZero(line.sold - line.inErp - line.onPlatform);

/** What was paid, without VAT, for a quantity of a line. */
const netOf = (line: Line, qty: bigint): bigint =>
  line.sold === 0n ? 0n : divRoundHalfUp(line.net * qty, line.sold);

/**
 * What a line is credited now: the price of all that has come back, less what was credited before. So the last piece
 * also gets what rounding kept from the others.
 */
const creditOf = (line: Line): bigint =>
  atLeastZero(netOf(line, takenBack(line)) - netOf(line, line.inErp) - toHalalas(line.source.creditedNet));

/**
 * A net amount with its VAT. A part of the invoice never comes to more than the whole, though rounding its VAT could
 * add a little.
 */
function withVat(net: bigint, { net: invoiceNet, total, rate }: InvoiceSums): bigint {
  const gross = net + vatHalalas(net, rate);
  return net <= invoiceNet ? smaller(gross, total) : gross;
}

/** Lowers the credits so that, with their VAT, they come to no more than the room that the invoice has left. */
function cutToRoom(credits: readonly bigint[], room: bigint, rate: string): readonly bigint[] {
  const whole = sumHalalas(credits);
  const fits = (net: bigint) => net + vatHalalas(net, rate) <= room;
  if (fits(whole)) return credits;
  const cuts = allocateLargestRemainder(whole - largestNet(whole, room, rate, fits), credits);
  return credits.map((credit, position) => credit - cuts[position]!);
}

/**
 * The largest net amount that fits into the room with its VAT. The search starts just above the quotient, since rounded
 * VAT may let a little more through.
 */
function largestNet(most: bigint, room: bigint, rate: string, fits: (net: bigint) => boolean): bigint {
  if (room <= 0n) return 0n;
  const one = 10n ** BigInt(RATE_SCALE);
  let net = smaller((room * one) / (one + parseDecimal(rate, RATE_SCALE)) + 2n, most);
  while (net > 0n && !fits(net)) net -= 1n;
  return net;
}

const quantity = (text: string): bigint => parseDecimal(text, QTY_SCALE);

const takenInErp = (text: string, sold: bigint): bigint =>
  smaller(atLeastZero(quantity(text)), atLeastZero(sold));

const atLeastZero = (value: bigint): bigint => (value > 0n ? value : 0n);

const smaller = (a: bigint, b: bigint): bigint => (a < b ? a : b);
