import { memoized } from "../../../memo.ts";
import { SIMILAR_WORDS } from "./customers-words.ts";
import { canonicalWord } from "./vocabulary.ts";

/** Plurals that change the vowels within a word, each with what its singular may be: «مغاسل» is «مغسل» or «مغسله». */
const BROKEN_PLURALS: readonly (readonly [plural: RegExp, singulars: readonly string[]])[] = [
  // «قواعد», «ابواب», «اقفال», «سلالم», «مغاسل», «صناديق».
  [/^(.)وا(.)(.)$/, ["$1ا$2$3", "$1ا$2$3ه"]],
  [/^ا(.)وا(.)$/, ["$1ا$2"]],
  [/^ا(.)(.)ا(.)$/, ["$1$2$3", "$1$2$3ه"]],
  [/^(.)(.)ا\2(.)$/, ["$1$2$3"]],
  [/^(.)(.)ا(.)(.)$/, ["$1$2$3$4", "$1$2$3$4ه"]],
  [/^(.)(.)ا(.)ي(.)$/, ["$1$2$3ا$4", "$1$2$3و$4", "$1$2$3ي$4"]],
];

const singularsOf = (word: string): string[] =>
  BROKEN_PLURALS.flatMap(([plural, singulars]) =>
    plural.test(word) ? singulars.map((singular) => canonicalWord(word.replace(plural, singular))) : [],
  );

const rows = SIMILAR_WORDS.map((row) => row.map(canonicalWord));
const meaningsOf = memoized((canon): ReadonlySet<string> => {
  // The canonical form of «شفاطات» is «شفاطه».
  const forms = [canon, canon.replace(/ه$/, "")];
  const similar = rows.filter((row) => forms.some((form) => row.includes(form)));
  return new Set([...singularsOf(canon), ...similar.flat()]);
});

/** Whether two canonical words may be one thing, so that a person is asked. */
export const mayMeanSame = (a: string, b: string): boolean => meaningsOf(a).has(b) || meaningsOf(b).has(a);
