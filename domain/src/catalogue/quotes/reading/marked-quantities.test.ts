/*
 * Runs whole messages through parseRequest and checks when a number behind a mark, as in «كوع -
 * 10», becomes the line's quantity. One line alone can't settle that, so the cases are lists whose
 * lines affect one another. The reader flattens each parsed line to its quantity, unit and phrase,
 * with "?" for a null quantity. The first table holds lists that are counted, and later cases add
 * or change a line to show what stops one number or the whole list from counting.
 */
import { parseRequest } from "./request.ts";

/** Each line as its quantity, unit and phrase. */
const read = (texts: readonly string[], known?: (text: string) => boolean) =>
  parseRequest(texts.join("\n"), Infinity, known).lines.map(({ qty, unit, phrase }) =>
    [qty ?? "?", unit, phrase].filter((part) => part !== null).join(" "),
  );
/**
 * Fits only lines whose phrase comes out exactly as it was typed; where reading changes the
 * spacing, a case has to give its phrases itself.
 */
const unread = (texts: readonly string[]) => texts.map((text) => `? ${text}`);

// Each list has at least three lines with the same mark, the fewest that tellQuantities accepts.
// Of several marks the last one before the number decides, so «محبس : ( 12 )» and «نبل :- (15)»
// both count under "(".
test.each([
  [
    "a dash",
    ["Elbow 4 inch - 10", "كوع ٤ بوصة – ٦", "Glue — 2"],
    ["10 Elbow 4 inch", "6 كوع 4 بوصه", "2 Glue"],
  ],
  [
    "the dash of an Arabic keyboard",
    ["كوع 2 بوصة ـ 10", "تي ـ 5", "غراء ـ 2"],
    ["10 كوع 2 بوصه", "5 تي", "2 غراء"],
  ],
  ["a dash without blanks", ["كوع-10", "تي-5", "Elbow- 3", "Tee -4"], ["10 كوع", "5 تي", "3 Elbow", "4 Tee"]],
  ["an equals sign", ["WC = 3", "Basin = 03", "Bidet = 1,500"], ["3 WC", "3 Basin", "1500 Bidet"]],
  ["a colon", ["خلاط: 4", "شطاف: 2", "سيفون: 7"], ["4 خلاط", "2 شطاف", "7 سيفون"]],
  ["several marks", ["محبس : ( 12 )", "جلبة:(8)", "نبل :- (15)"], ["12 محبس", "8 جلبه", "15 نبل"]],
  ["a bracket", ["محبس (12)", "جلبة (20)", "نبل (15)."], ["12 محبس", "20 جلبه", "15 نبل"]],
  [
    "a dash behind connectors",
    ["كوع - 5", "توصيلات مرنة - 10", "تي - 3"],
    ["5 كوع", "10 توصيلات مرنه", "3 تي"],
  ],
  [
    "a dash in a numbered list",
    ["1. Valve - 5", "2. Tee - 8", "3. Cap - 10"],
    ["5 Valve", "8 Tee", "10 Cap"],
  ],
  ["a dash amid asking", ["ابغى كوع - 10", "تي - 5", "غراء - 2 لو سمحت"], ["10 كوع", "5 تي", "2 غراء"]],
  [
    "a dash before prices",
    ["كوع - 10 - 5 ريال", "تي - 6 - 7 ريال", "غراء - 3"],
    ["10 كوع", "6 تي", "3 غراء"],
  ],
  [
    "a dash behind packs",
    ["كيس اسمنت - 60", "لفة سلك - 4", "غراء - 3"],
    ["60 bag اسمنت", "4 roll سلك", "3 غراء"],
  ],
  [
    "a dash behind colours",
    ["خلاط", "احمر - 4", "ابيض - 6", "تي - 5"],
    ["4 خلاط احمر", "6 خلاط ابيض", "5 تي"],
  ],
  ["a colon that was understood before", ["كوع 110: 6", "تي: 5", "Cap: 4"], ["6 كوع 110", "5 تي", "4 Cap"]],
  ["a dash behind models", ["GBH 2-26 - 1", "Cat-6 - 3", "Drill - 2"], ["1 GBH 2 -26", "3 Cat6", "2 Drill"]],
  [
    "a dash behind sizes",
    ["Pipe - 4 inch - 10", "Tee - 1/2 - 6", "Cement (50 kg) - 8", "Nails 14 no - 2"],
    ["10 Pipe - 4 inch", "6 Tee - 1/2", "8 Cement (50 kg)", "2 Nails 14 no"],
  ],
  [
    "a dash on each floor",
    ["خلاط - 4", "الدور الثاني:", "خلاط - 3", "شطاف - 3"],
    ["4 خلاط", "3 خلاط", "3 شطاف"],
  ],
  [
    "a dash above their total",
    ["كوع - 10", "تي - 5", "غراء - 3", "Total - 18"],
    ["10 كوع", "5 تي", "3 غراء"],
  ],
])("in a list the quantity may stand behind %s", (_, texts, lines) => {
  expect(read(texts)).toEqual(lines);
});

/**
 * Exactly three open lines under the dash, and none of 10, 5 and 3 is a common size, so a fourth
 * line isn't needed to make them quantities but can still spoil them.
 */
const items = ["كوع - 10", "تي - 5", "غراء - 3"];
const quantities = ["10 كوع", "5 تي", "3 غراء"];

// These lines mostly drop out before the dashes are counted: 2015 looks like a code, and «العرض»
// names a side. "2 model plate - 5" does take part, but one such line to three open ones is just
// within the limit, and it loses its own quantity.
test.each([
  ["a telephone", "جوال - 0551234560"],
  ["a telephone in parts", "جوال - 055 123 4560"],
  ["a year", "فلتر كامري - 2015"],
  ["a size by its name", "مفتاح مقاس - 8"],
  ["a side", "خزان العرض - 3"],
  ["a model", "Bosch GBH 2-26", "Bosch GBH 2 -26"],
  ["a count and a sum", "محبس - 10 = 50"],
  ["a count of pieces and a sum", "elbow 10 pcs - 50"],
  ["two items", "elbow - 10, tee - 5", "elbow - 10 , tee - 5"],
  ["a number in front", "2 model plate - 5"],
  ["another mark", "محبس = 4"],
])("a line with %s is a question and leaves the list as it is", (_, text, phrase = text) => {
  expect(read([...items, text])).toEqual([...quantities, `? ${phrase}`]);
});

test("where one number can only be a size, the other common sizes are questions, too", () => {
  const texts = ["PVC pipe - 110", "PVC elbow - 75", "Pipe 4 inch - 50"];
  // 110 behind a name without digits can only be a size, which makes 75 and 50 sizes as well; 2
  // and 3 are no common sizes and still count.
  expect(read([...texts, "Glue - 2", "Tape - 3"])).toEqual([...unread(texts), "2 Glue", "3 Tape"]);
  // The 4 in the name already tells the size, so 110 may be a quantity here.
  expect(read(["Pipe 4 inch - 110", "Glue - 2", "Tape - 3"])).toEqual([
    "110 Pipe 4 inch",
    "2 Glue",
    "3 Tape",
  ]);
});

// A single number of another kind, such as 2.5 or "6 mm", stops all lines with its mark. Other
// lists fail since no mark has three lines, since all numbers are common sizes (160, 75, 50), or
// since neighbours share a name, as the sandpapers do.
test.each([
  ["in two lines", ["كوع - 10", "تي - 5", "غراء = 3"]],
  ["that are common sizes", ["PVC pipe - 160", "PVC elbow - 75", "PVC tee - 50"]],
  ["that tell one item's sizes", ["Sandpaper - 120", "sandpaper - 240", "Glue - 3"]],
  ["beside a part of one", [...items, "سلك - 2.5"]],
  ["beside half an inch", ["Elbow - 1/2", "Tee - 2", "Cap - 3", "Union - 4"]],
  ["beside inches", ["Pipe - 4 inch", "Elbow - 3", "Tee - 2", "Cap - 5"]],
  ["beside millimetres", ["Bit - 6 mm", "Anchor - 8", "Screw - 5", "Nail - 7"]],
  ["beside watts", ["Lamp - 12 W", "Spot - 7", "Panel - 48", "Strip - 9"]],
  ["beside amperes", ["Breaker - 10 A", "Socket - 13", "Switch - 6", "Fuse - 5"]],
  [
    "of models",
    ["Drill (2475)", "Grinder (9557)", "Saw (4329)"],
    ["Drill (2475 )", "Grinder (9557 )", "Saw (4329 )"],
  ],
  [
    "behind a cross",
    ["Pipe 19 mm x 10", "Rod 12 mm x 4", "Bolt M8 x 60"],
    ["Pipe 19 mm x 10", "Rod 12 mm x 4", "Bolt M8x60"],
  ],
  ["in a corrected message", [...items, "لا خليها 4"]],
  ["where an item is taken back", [...items, "ما نبي تي"]],
])("numbers %s are no quantities", (_, texts, phrases = texts) => {
  expect(read(texts)).toEqual(unread(phrases));
});

test("a price or a quantity in front shows that the numbers behind the mark are something else", () => {
  const others = ["تي - 3", "محبس - 2", "نبل - 4"];
  expect(read(["حديد - 2300 ريال", ...others])).toEqual(["? حديد", ...unread(others)]);
  expect(read(["10 حبات كوع - 6", ...others])).toEqual(["10 pc كوع - 6", ...unread(others)]);
  // Two lines that begin with a number would need six open ones beside them, and there are only
  // three.
  expect(read(["10 كوع - 6", "5 جلبه - 6", ...others])).toEqual([
    "10 كوع - 6",
    "5 جلبه - 6",
    ...unread(others),
  ]);
});

test("what a table or the caller tells of a text holds", () => {
  // The known name keeps its "- 4" even behind a word of asking, though the dashes around it are
  // read as quantities.
  expect(read([...items, "ابغى محبس - 4"], (text) => text === "محبس - 4")).toEqual([
    ...quantities,
    "? محبس - 4",
  ]);
  // The blank cell under the quantity heading counts as an answer, so the 4 stays in the name.
  expect(read([...items, "| الصنف | الكمية |", "| محبس - 4 | |"])).toEqual([...quantities, "? محبس - 4"]);
});
