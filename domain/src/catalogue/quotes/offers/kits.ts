import { type QuoteToken } from "../names/quote-tokens.ts";

/**
 * How many companions a kit needs: `value` for each unit asked, one for each way of each board, or one per `value`
 * units.
 */
export type KitRatio = { kind: "each"; value: number } | { kind: "ways" } | { kind: "per"; value: number };

export interface KitRule {
  id: string;
  /** The items that need the companion, by canonical words; one of the words is enough. */
  trigger: readonly string[];
  /**
   * Words of goods that only share a word with the trigger, as a «سبوت غاطس» does with a pump and a «حوض غسيل» with a
   * cleaner. Plurals stand here as `canonicalWord` leaves them.
   */
  unless?: readonly string[];
  companion: readonly string[];
  ratio: KitRatio;
}

export const KIT_RULES = [
  {
    id: "pump_float",
    trigger: ["غطاس"],
    unless: ["سبوت", "كشاف", "كشافه", "لمبه"],
    companion: ["عوامه"],
    ratio: { kind: "each", value: 1 },
  },
  {
    id: "glue_cleaner",
    trigger: ["غراء"],
    unless: ["غراء_بلاط", "بلاط", "tile", "سيراميك", "خشب", "اخشاب", "wood", "بلوك", "شريط"],
    companion: ["منظف"],
    ratio: { kind: "each", value: 1 },
  },
  {
    id: "cleaner_glue",
    trigger: ["منظف"],
    unless: ["حوض", "احواض"],
    companion: ["غراء"],
    ratio: { kind: "each", value: 1 },
  },
  { id: "board_breakers", trigger: ["طبلون"], companion: ["قاطع"], ratio: { kind: "ways" } },
  {
    id: "angle_valve_hose",
    trigger: ["محبس_زاويه"],
    companion: ["لي_مرن"],
    ratio: { kind: "each", value: 1 },
  },
  { id: "rubber_lubricant", trigger: ["ربر"], companion: ["شحم"], ratio: { kind: "per", value: 200 } },
] as const satisfies readonly KitRule[];
export type KitRuleId = (typeof KIT_RULES)[number]["id"];
export const KIT_RULE_IDS = KIT_RULES.map(({ id }) => id);

export interface KitLine {
  tokens: readonly QuoteToken[];
  qty: number;
  /**
   * The ways of a distribution board, without which it needs no breakers. They stand in the `specs` of a request's line
   * and, for an item of a quotation, in those of `prepareEntry(item)`.
   */
  ways: number | null;
}

export interface KitNeed {
  rule: KitRuleId;
  qty: number;
  /** Places of the lines that need the companion. */
  from: number[];
  /** Canonical words, one of which is among the `tokens` of what `prepareEntry` makes of a fitting item. */
  companion: readonly string[];
}

/** What the asked items can't do without and the customer hasn't asked enough of. */
export function kitNeeds(lines: readonly KitLine[]): KitNeed[] {
  return KIT_RULES.flatMap((rule: KitRule & { id: KitRuleId }) => {
    const { id, trigger, unless = [], companion, ratio } = rule;
    const from = lines.flatMap((line, place) =>
      holds(line, trigger) && !holds(line, unless) && !holds(line, companion) ? [place] : [],
    );
    const triggers = from.map((place) => lines[place]!);
    const companions = lines.filter((line) => holds(line, companion));
    const needed = neededFor(triggers, ratio);
    // A customer who asks for some grease at all needs no reminder of it.
    const qty = ratio.kind === "per" && companions.length > 0 ? 0 : needed - total(companions);
    return qty > 0 ? [{ rule: id, qty, from, companion }] : [];
  });
}

const holds = ({ tokens }: KitLine, canons: readonly string[]) =>
  tokens.some(({ canon }) => canons.includes(canon));

const total = (lines: readonly KitLine[]) => lines.reduce((sum, { qty }) => sum + qty, 0);

function neededFor(lines: readonly KitLine[], ratio: KitRatio): number {
  if (ratio.kind === "ways") return lines.reduce((sum, { qty, ways }) => sum + qty * (ways ?? 0), 0);
  return Math.ceil(ratio.kind === "each" ? total(lines) * ratio.value : total(lines) / ratio.value);
}

/** How many companions go with a line; at least one. `ratio` is how many go with one, not a pair's `confidence`. */
export function companionQty(qty: number | null, ratio: number): number {
  // A product such as 3 × 1.1 may lie a hair above the number that it means, which must not be rounded up.
  return qty !== null && qty > 0 ? Math.max(1, Math.ceil(qty * ratio - 1e-9)) : 1;
}
