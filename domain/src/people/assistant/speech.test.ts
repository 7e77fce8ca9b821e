/*
 * Tests the way of an answer to the voice: guessing its language, turning Markdown into sentences,
 * hiding numbers and addresses, and cutting the result into parts. Each stage is called directly
 * with small texts, and the last test runs the whole chain on an empty one.
 */
import { redactForSpeech } from "./redaction.ts";
import { speakableText } from "./speakable.ts";
import { answerSpeech, speechParts } from "./speech-parts.ts";
import { speechLanguageOf } from "./speech-phrases.ts";

test.each([
  ["", "ar"],
  ["123 !", "ar"],
  [`${"ا".repeat(10)}${"a".repeat(20)}`, "ar"],
  [`${"ا".repeat(10)}${"a".repeat(21)}`, "en"],
])("%j is read in %s", (text, language) => {
  expect(speechLanguageOf(text)).toBe(language);
});

// In "[[a](b) c](d)" the first "]" closes the link, so its text is "[a" and the outer target
// stays. "<b and " is no tag, as a blank stands before the next "<".
test.each([
  ["## Stock", "Stock."],
  ["> quoted", "quoted."],
  ["1) [x] Count *all* **pipes**:", "Count all pipes:"],
  ["* * *", ""],
  ["![photo](x.png) see [the list](https://x.sa/a) ~~now~~", "see the list now."],
  ["[[a](b) c](d)", "[a c](d)."],
  ["a <b>x</b>", "a x."],
  ["Stock < 5 but sales > 30", "Stock < 5 but sales > 30."],
  ["Price <SAR 50 or >SAR 200", "Price <SAR 50 or >SAR 200."],
  ["below <b and <i>x</i>", "below <b and x."],
  ["`code` and __bold__ a_b_c", "code and bold a_b_c."],
  ["**__Total__**", "Total."],
  ["```\n| a | b |\n```", "| a | b |."],
  ["| Item | Qty |\n|:-|-|\n| Pipe | 4 |", "Item: Pipe, Qty: 4."],
])("%j is spoken as %j", (markdown, spoken) => {
  expect(speakableText(markdown, "en")).toBe(spoken);
});

test("a table is spoken row by row, with its column names", () => {
  const rows = Array.from({ length: 10 }, (_, i) => `| ${i} | - | Pipe |`);
  const table = ["| Qty | Size | Item |", "|---|:--:|---|", ...rows].join("\r\n");
  const spoken = speakableText(table, "en").split("\n");
  // Eight rows and the hint make nine lines. The dash under Size is left out together with its
  // name.
  expect([spoken.length, spoken[0], spoken[8]]).toEqual([
    9,
    "Qty: 0, Item: Pipe.",
    "And 2 more rows on the screen.",
  ]);
  expect(speakableText("| a | b |\n| c | d |", "ur")).toBe("a، b۔\nc، d۔");
  // Without column names all ten rows count as data, so two remain beyond the eight.
  expect(speakableText([...rows.slice(1), rows[0]].join("\n"), "ar")).toMatch(/و2 صفوف أخرى على الشاشة\.$/);
});

// Nine digits are the limit, so "12345678" stays. "2025-13-40" is no date for want of a month 13,
// and its digits join the 1234 behind it to make twelve. A plus sign starts a new run, which keeps
// the 5000 apart from the phone.
test.each([
  ["call 0501234567", "call NUMBER"],
  ["٠٥٠ ١٢٣ ٤٥٦٧", "NUMBER"],
  ["12345678 bags", "12345678 bags"],
  ["SA4420000001234567891234", "NUMBER"],
  ["123 456 789 5kg", "NUMBER 5kg"],
  ["a.b@x.sa,c@y.com.sa", "EMAIL,EMAIL"],
  ["www.x.sa/y) ok", "LINK) ok"],
  ["2025-06-18 10:30", "2025-06-18 10:30"],
  ["2025-01-31 250 bags", "2025-01-31 250 bags"],
  ["0501234567 2025-06-18", "NUMBER 2025-06-18"],
  ["2025-13-40 1234", "NUMBER"],
  ["(050) 123 4567, 050.123.4567, 050\u2011123\u20114567", "(NUMBER, NUMBER, NUMBER"],
  ["Invoice 2025-01234 1,250.00 SAR", "Invoice NUMBER 1,250.00 SAR"],
  ["Invoice 0000012345 12.50 SAR", "Invoice NUMBER 12.50 SAR"],
  ["500 011 234 5678", "NUMBER"],
  ["Ahmed owes 5000 +966501234567", "Ahmed owes 5000 NUMBER"],
  ["1.0501234567", "1.NUMBER"],
])("%j is read aloud as %j", (text, spoken) => {
  // The English phrases are written out here, so a change to them must be made in both places.
  const words = {
    NUMBER: "the number on the screen",
    EMAIL: "the email on the screen",
    LINK: "the link on the screen",
  };
  expect(redactForSpeech(text, "en")).toBe(
    spoken.replace(/NUMBER|EMAIL|LINK/g, (word) => words[word as keyof typeof words]),
  );
});

test("a phone behind an account number is hidden as well", () => {
  const text = "IBAN SA44 2000 0001 2345 6789 1234, mobile 0501234567, 12 5kg";
  // The hints follow the language passed in, although the text itself is in Latin letters.
  expect(redactForSpeech(text, "ar")).toBe("IBAN الرقم على الشاشة, mobile الرقم على الشاشة, 12 5kg");
});

// In the first case the sentence of 22 characters is cut at its last space within 20, and
// "riyals." then shares a part with the short sentences behind it. The comma in "12,400" is no
// place to cut. An emoji takes two units and stays whole even at a limit of one.
test.each([
  ["It costs 12.50 riyals. Done.Next", 20, ["It costs 12.50", "riyals. Done. Next"]],
  ["Wait...5 bags", 200, ["Wait... 5 bags"]],
  ["بسعر 5 ر.س للحبة", 200, ["بسعر 5 ر.س للحبة"]],
  [".5 inch", 200, [".5 inch"]],
  ["x".repeat(450), 200, ["x".repeat(200), "x".repeat(200), "x".repeat(50)]],
  ["sold for 12,400 to Ali", 12, ["sold for", "12,400 to", "Ali"]],
  ["first of all, the rest", 16, ["first of all,", "the rest"]],
  ["😀😀", 3, ["😀", "😀"]],
  ["😀a", 1, ["😀", "a"]],
])("%j is cut at %d", (text, length, parts) => {
  expect(speechParts(text, "en", { first: length, part: length })).toEqual(parts);
});

test("the first part is short, and what doesn't fit is said to be on the screen", () => {
  // Eighty lines come to over 4000 characters, beyond the limit of 3000, so the closing hint must
  // appear.
  const text = Array.from({ length: 80 }, () => "A sentence of exactly fifty units stands right here.").join(
    "\n",
  );
  const parts = speechParts(text, "en");
  expect(parts[0]!.length).toBeLessThanOrEqual(200);
  expect(parts.length).toBeLessThanOrEqual(8);
  expect(parts.at(-1)).toMatch(/The rest of the answer is on the screen\.$/);
  expect(answerSpeech("")).toEqual({ language: "ar", parts: [] });
});
