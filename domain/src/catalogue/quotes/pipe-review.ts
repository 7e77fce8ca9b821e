import { normalizeArabic } from "../../foundation/text.ts";
import { memoized } from "../../memo.ts";

/** A row of a plumbing quote. */
export interface PipeQuoteRow<Row = number | string> {
  /** The caller's name for the row, by which findings speak of it. */
  row: Row;
  itemCode: string | null;
  nameAr: string;
  nameEn: string | null;
  unit: string | null;
  qty: number;
  available: number;
}

type Named = Pick<PipeQuoteRow, "nameAr" | "nameEn">;

/** Pipes and fittings fit together only within a system. The first whose word a name holds is meant. */
export const PIPE_SYSTEMS = {
  ppr: ["حراري", "ppr"],
  upvc: ["ضغط", "upvc", "pvc"],
  cpvc: ["حار", "cpvc"],
  silent: ["عازل", "silent"],
} as const satisfies Record<string, readonly string[]>;
export type PipeSystem = keyof typeof PIPE_SYSTEMS;

export const PIPE_BRANDS = [
  { brand: "تحويل", words: ["تحويل", "tahweel"] },
  { brand: "خليج", words: ["خليج", "الخليج", "khaleej"] },
  { brand: "نبرو", words: ["نبرو", "nebro", "nepro"] },
  { brand: "يونايتد", words: ["يونايتد", "united"] },
  { brand: "المنى", words: ["المنى", "almuna"] },
  { brand: "المنيف", words: ["المنيف", "almunif"] },
  { brand: "ابلكو", words: ["ابلكو", "aplaco"] },
  { brand: "كوزمو", words: ["كوزمو", "cosmo"] },
  { brand: "سابرو", words: ["سابرو"] },
  { brand: "سابكو", words: ["سابكو", "sapco"] },
  { brand: "KTP", words: ["ktp"] },
] as const;
export type PipeBrand = (typeof PIPE_BRANDS)[number]["brand"];

/** Remembers the words of a name, since each name is asked for every brand, system and kind of part. */
const wordsOf = memoized((names) => normalizeArabic(names).split(" "));

/** Tells whether a name holds one of the words whole. */
function holdsAny(words: readonly string[]): (named: Named) => boolean {
  const wanted = new Set(words.map(normalizeArabic));
  return ({ nameAr, nameEn }) => wordsOf(`${nameAr} ${nameEn ?? ""}`).some((word) => wanted.has(word));
}

export const isPipe = holdsAny(["ماسوره", "مواسير", "pipe", "pipes"]);

const FITTINGS = ["كوع", "اكواع", "تيه", "جلبه", "نقاص", "سده", "وصله"];
const ENGLISH_FITTINGS = ["elbow", "tee", "socket", "coupling", "reducer", "cap"];
const namesFitting = holdsAny([...FITTINGS, ...ENGLISH_FITTINGS]);
export const isFitting = (row: Named): boolean => !isPipe(row) && namesFitting(row);

const systems = (Object.keys(PIPE_SYSTEMS) as PipeSystem[]).map((system) => ({
  system,
  isNamedBy: holdsAny(PIPE_SYSTEMS[system]),
}));
export const pipeSystemOf = (row: Named): PipeSystem | null =>
  systems.find(({ isNamedBy }) => isNamedBy(row))?.system ?? null;

const brands = PIPE_BRANDS.map(({ brand, words }) => ({ brand, isNamedBy: holdsAny(words) }));
export const pipeBrandOf = (row: Named): PipeBrand | null =>
  brands.find(({ isNamedBy }) => isNamedBy(row))?.brand ?? null;

const METRES: ReadonlySet<string> = new Set(["متر", "م", "m", "meter", "metre", "mtr"]);

export interface PipeReview<Row = number | string> {
  pipesByMetre: Row[];
  /** The brands of the parts, if there is more than one. */
  brands: { brand: PipeBrand; rows: Row[] }[];
  /** Fittings of a system of which the quote has no pipe. */
  fittingsWithoutPipe: { system: PipeSystem; rows: Row[] }[];
  repeated: { itemCode: string; rows: Row[] }[];
  unavailable: Row[];
}

/** What a person should look at before a plumbing quote goes out. */
export function reviewQuote<Row>(rows: readonly PipeQuoteRow<Row>[]): PipeReview<Row> {
  const parts = rows.filter((row) => isPipe(row) || isFitting(row));
  const pipes = parts.filter(isPipe);
  const byBrand = groupRows(parts, pipeBrandOf);
  const systemsOfPipes = new Set(pipes.map(pipeSystemOf));
  const knowsSystem = [...systemsOfPipes].some((system) => system !== null);
  return {
    pipesByMetre: pipes.filter(({ unit }) => METRES.has(normalizeArabic(unit ?? ""))).map(({ row }) => row),
    brands: byBrand.length > 1 ? byBrand.map(([brand, found]) => ({ brand, rows: found })) : [],
    fittingsWithoutPipe: groupRows(parts.filter(isFitting), pipeSystemOf)
      .filter(([system]) => knowsSystem && !systemsOfPipes.has(system))
      .map(([system, found]) => ({ system, rows: found })),
    repeated: groupRows(rows, ({ itemCode }) => itemCode)
      .filter(([, found]) => found.length > 1)
      .map(([itemCode, found]) => ({ itemCode, rows: found })),
    unavailable: rows.filter(({ available, qty }) => available < qty).map(({ row }) => row),
  };
}

export const reviewHasFindings = (review: PipeReview<unknown>): boolean =>
  Object.values(review).some((findings) => findings.length > 0);

/** Groups rows by what they share, in the order in which it first appears. A row whose key is null is in no group. */
function groupRows<Row, Key>(
  rows: readonly PipeQuoteRow<Row>[],
  keyOf: (row: PipeQuoteRow<Row>) => Key | null,
): [Key, Row[]][] {
  const groups = new Map<Key, Row[]>();
  for (const row of rows) {
    const key = keyOf(row);
    if (key === null) continue;
    const group = groups.get(key);
    if (group) group.push(row.row);
    else groups.set(key, [row.row]);
  }
  return [...groups];
}
