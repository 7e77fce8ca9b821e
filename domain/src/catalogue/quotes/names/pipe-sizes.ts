import { rounded } from "../../../foundation/statistics.ts";
import { extractSpecs, type GrowingSpecMap } from "./specs.ts";
import { wordsForUnit } from "./written-sizes.ts";

const LENGTH_LABELS = ["بطول", "الطول", "طولها", "طوله", "طول", "length(?: of)?"];
const DIAMETER_LABELS = ["بقطر", "القطر", "قطرها", "قطره", "قطر", "diameter", "dia", "ø"];
const wordsOf = (cls: string, ...factors: number[]) => factors.flatMap((factor) => wordsForUnit(cls, factor));
const LONG_UNITS = wordsOf("len", 1000, 304.8);
const SHORT_UNITS = [...wordsOf("len", 1, 10), ...wordsOf("inch", 1)];

const PIPE_SIZE = new RegExp(
  String.raw`(?<![\p{L}\d./])(?:(?<before>${[...LENGTH_LABELS, ...DIAMETER_LABELS].join("|")})\s*[:=]?\s*)?` +
    String.raw`(?<number>\d+(?:\s+\d+\/\d+|\/\d+|\.\d+)?)\s*-?\s*` +
    String.raw`(?<unit>${[...SHORT_UNITS, ...LONG_UNITS].join("|")})(?![\p{L}\d])` +
    String.raw`(?:\s+(?<after>long|length|diameter)(?![\p{L}\d]|\s*[:=]?\s*\d))?`,
  "giu",
);
const DIAMETER_LABEL = new RegExp(`^(?:${DIAMETER_LABELS.join("|")})$`, "iu");
const LONG_UNIT = new RegExp(`^(?:${LONG_UNITS.join("|")})$`, "iu");

interface PipeSize {
  before?: string;
  number: string;
  unit: string;
  after?: string;
}

function replaceSizes(prepared: string, write: (size: PipeSize) => string): string {
  return prepared.replace(PIPE_SIZE, (...match) => write(match.at(-1) as PipeSize));
}

/** Writes «بطول 6 م» as «6 م», since the words that only say which side a size measures are no part of a name. */
export const withoutSizeLabels = (prepared: string): string =>
  replaceSizes(prepared, ({ number, unit }) => `${number} ${unit}`);

/**
 * The specs of a pipe, with its length apart from its diameter. Without a label, metres and feet are the length and
 * smaller units the diameter.
 */
export function pipeSpecs(prepared: string): GrowingSpecMap {
  const lengths = new Set<string>();
  const rest = replaceSizes(prepared, (size) => {
    const text = `${size.number} ${size.unit}`;
    if (!isLength(size)) return `قطر ${text}`;
    const specs = extractSpecs(text);
    for (const millimetres of specs.get("len") ?? []) lengths.add(millimetres);
    for (const inches of specs.get("inch") ?? []) lengths.add(String(rounded(Number(inches) * 25.4, 4)));
    return " ";
  });
  const specs = extractSpecs(rest);
  if (lengths.size > 0) specs.set("pipe_length", lengths);
  return specs;
}

function isLength({ before, after, unit }: PipeSize): boolean {
  const label = before ?? after;
  return label === undefined ? LONG_UNIT.test(unit) : !DIAMETER_LABEL.test(label);
}
