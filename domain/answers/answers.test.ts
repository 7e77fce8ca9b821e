import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import {
  entryFinder,
  matchStatus,
  packCheck,
  parseRequest,
  prepareEntry,
  rankEntries,
  unitOf,
} from "@tarvo/domain/catalogue";
import { classifyAccount } from "@tarvo/domain/finance";
import { estimateItemSize } from "@tarvo/domain/fleet";

const pathOf = (name: string) => join(__dirname, `${name}.txt`);
const rowsOf = (name: string) => readFileSync(pathOf(name), "utf8").trimEnd().split("\n");

/** What the library says to an input. It is wrong where nobody is asked, so that nobody would notice. */
interface Said {
  answer: string;
  isRight: boolean;
  isWrong: boolean;
}

const shop = rowsOf("shop").map((row) => {
  const [itemCode = "", nameEn = "", nameAr = "", unit = ""] = row.split(" | ");
  return prepareEntry({ itemCode, nameEn, nameAr, unit });
});
const findEntries = entryFinder(shop);

/** "nail 3, tie ?": the item and the quantity of each line, with "?" for what a person is asked about. */
function readRequest(right: string, text: string): Said {
  const said = parseRequest(text.replaceAll("⏎", "\n")).lines.map((line) => {
    const candidates = rankEntries(line, findEntries(line));
    const entry = matchStatus(candidates) === "matched" ? candidates[0]?.entry : null;
    const { qty, note } = packCheck(line.qty ?? 0, line.unit, unitOf(entry?.unit ?? null));
    return [entry?.itemCode ?? "?", line.qty === null || (entry && note === "pack_unit") ? "?" : `${qty}`];
  });
  const asked = right === "nothing" ? [] : right.split(", ").map((item) => item.split(" "));
  const isAsked = (line: string[]) =>
    asked.some((item) => line.every((word, place) => word === "?" || word === item[place]));
  const settled = said.map(([code]) => code).filter((code) => code !== "?");
  const asksNothing = said.length > 0 && !said.flat().includes("?");
  const answer = said.map((line) => line.join(" ")).join(", ") || "nothing";
  return {
    answer,
    isRight: answer === right,
    isWrong:
      (asksNothing && said.length < asked.length) ||
      new Set(settled).size < settled.length ||
      said.some((line) => line.join("") !== "??" && !isAsked(line)),
  };
}

/** "0.3-0.8 kg": what one selling unit may weigh. */
function weigh(right: string, item: string): Said {
  const [nameAr = "", unit, category] = item.split(" | ");
  const { weightKg } = estimateItemSize({ itemCode: "", nameAr, unit, category });
  const [least = NaN, most = NaN] = right.replace(" kg", "").split("-").map(Number);
  return {
    answer: `${weightKg} kg`,
    isRight: weightKg >= least && weightKg <= most,
    isWrong: !(weightKg >= least / 2 && weightKg <= most * 2),
  };
}

/** "salaries or insurance": where a ledger account may stand in the profit and loss. */
function classify(right: string, account: string): Said {
  const [name, parentName, type] = account.split(" | ");
  const answer = classifyAccount({ name, parentName, type });
  const isRight = right.split(" or ").includes(answer);
  return { answer, isRight, isWrong: !isRight && answer !== "unclassified" };
}

// `npm run answers` writes the files anew.
test.each([
  ["requests", readRequest],
  ["weights", weigh],
  ["accounts", classify],
])("%s.txt holds what the library says", (name, ask) => {
  const rows = rowsOf(name).filter((row) => !row.startsWith(" "));
  const answered = rows.flatMap((row) => {
    const [right = "", ...input] = row.split(" | ");
    const { answer, isRight, isWrong } = ask(right, input.join(" | "));
    return isRight ? [row] : [row, `  ${isWrong ? "WRONG" : "says"} ${answer}`];
  });
  if (process.env.RECORD_ANSWERS) writeFileSync(pathOf(name), `${answered.join("\n")}\n`);
  expect(rowsOf(name)).toEqual(answered);
});
