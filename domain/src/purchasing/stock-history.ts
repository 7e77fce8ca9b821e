/** A day's stock comes from that day's import, or was rebuilt later from the files that were kept. */
export const STOCK_SNAPSHOT_SOURCES = ["import", "stored_files"] as const;
export type StockSnapshotSource = (typeof STOCK_SNAPSHOT_SOURCES)[number];

export const STOCK_SNAPSHOT_COST_BASES = ["cost_on_the_day", "cost_when_rebuilt"] as const;
export type StockSnapshotCostBasis = (typeof STOCK_SNAPSHOT_COST_BASES)[number];

export const STOCK_HISTORY_MAX_DAYS = 100;
export const STOCK_HISTORY_DEFAULT_DAYS = 31;
export const STOCK_HISTORY_TOP_ITEMS = 15;
/** The most missing days that one run rebuilds. */
export const STOCK_HISTORY_BACKFILL_DAYS_PER_RUN = 12;
