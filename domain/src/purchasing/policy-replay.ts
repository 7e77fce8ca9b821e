export type ReplayOptions = {
  /** Stock before the first day. */
  opening: number;
  /** At least 1. */
  reviewDays: number;
  leadTimeDays: number;
  /** The level to order up to on a day, counted from 0. */
  target: (day: number) => number;
  /** Days played but not measured. */
  warmupDays?: number;
};

export type ReplayResult = {
  /** The share of the demand that was served. */
  fillRate: number;
  /** The share of review cycles without a stock-out. */
  cycleService: number;
  averageStock: number;
  cycles: number;
};

/** How an order-up-to policy would have served a history of daily demand. */
export function replayPolicy(demand: readonly number[], options: ReplayOptions): ReplayResult {
  const { opening, reviewDays, leadTimeDays, target, warmupDays = 0 } = options;
  const arrivals = new Map<number, number>();
  let stock = opening;
  let ordered = 0;
  let ranOut = false;
  const measured = { days: 0, demanded: 0, served: 0, stock: 0, cycles: 0, servedCycles: 0 };

  demand.forEach((wanted, day) => {
    const arrived = arrivals.get(day) ?? 0;
    stock += arrived;
    ordered -= arrived;

    if (day % reviewDays === 0) {
      if (day >= warmupDays + reviewDays) {
        measured.cycles += 1;
        if (!ranOut) measured.servedCycles += 1;
      }
      ranOut = false;
      const order = Math.max(0, Math.ceil(target(day) - stock - ordered));
      if (leadTimeDays === 0) {
        stock += order;
      } else {
        ordered += order;
        arrivals.set(day + leadTimeDays, order);
      }
    }

    const asked = Math.max(0, wanted);
    const served = Math.min(asked, Math.max(0, stock));
    stock -= served;
    if (served < asked) ranOut = true;

    if (day >= warmupDays) {
      measured.days += 1;
      measured.demanded += asked;
      measured.served += served;
      measured.stock += stock;
    }
  });

  return {
    fillRate: measured.demanded > 0 ? measured.served / measured.demanded : 1,
    cycleService: measured.cycles > 0 ? measured.servedCycles / measured.cycles : 1,
    averageStock: measured.days > 0 ? measured.stock / measured.days : 0,
    cycles: measured.cycles,
  };
}
