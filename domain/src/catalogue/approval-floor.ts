/**
 * The price below which a sale needs approval: the cost floor, or the list price where that is lower.
 * Amounts may be numbers or scaled integers.
 */
export function approvalFloor<Amount extends number | bigint>(
  floor: Amount | null,
  listPrice: Amount | null,
): Amount | null {
  if (floor === null || listPrice === null) return floor;
  return listPrice > 0 && listPrice < floor ? listPrice : floor;
}
