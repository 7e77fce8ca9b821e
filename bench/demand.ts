import { runDemandEngine } from "../domain/src/purchasing/demand/engine.ts";
import { type DemandEngineInput } from "../domain/src/purchasing/demand/input.ts";
import { generateSyntheticDemand } from "../domain/src/purchasing/demand/synthetic.ts";
import { type Measure, medianMs } from "./measure";

const ITEMS = 2000;
/** The limit for these items: a whole catalogue has ten times as many, and may take 20 s. */
const MOST_MS = 2000;
const CATEGORIES = 60;
const MONTHS_REPLAYED = 7;

export function benchDemand(): Measure[] {
  const input = catalogue();
  return [
    {
      name: "demand of 2,000 items",
      ms: medianMs(() => runDemandEngine(input)),
      limitMs: MOST_MS,
      baseline: "adding up their rows and lines for each month replayed",
      baselineMs: medianMs(() => addUp(input)),
    },
  ];
}

/** The generator's items in more categories than it knows, since each category is tested for seasons. */
function catalogue(): DemandEngineInput {
  const { items, ...rest } = generateSyntheticDemand({ itemsPerCategory: Math.ceil(ITEMS / 6) });
  const spread = items
    .slice(0, ITEMS)
    .map((item, position) => ({ ...item, category: `${item.category} ${position % (CATEGORIES / 6)}` }));
  return { ...rest, items: spread };
}

function addUp({ items }: DemandEngineInput): number {
  let total = 0;
  for (let month = 0; month < MONTHS_REPLAYED; month += 1) {
    for (const { months, customerMonths } of items) {
      for (const { sales } of months) total += sales;
      for (const { qty } of customerMonths) total += qty;
    }
  }
  return total;
}
