/*
 * Feeds order texts in Arabic and English through parseRequest and compares the lines, and
 * sometimes the skipped pieces, that come back. A small helper joins its arguments with line ends,
 * so each argument is one line of the request, and flattens each result to quantity, unit and
 * phrase. Parts that are null drop out of that string, so a bare phrase means that neither a
 * quantity nor a unit was found, while a number in front may also belong to the phrase. Tests that
 * care about source, group, index, notes, specs or skipped call parseRequest themselves. Two table
 * tests also run quoteTableProducts, which goes by headings alone.
 */
import { normalizeArabic } from "../../../foundation/text.ts";
import { countedUnit } from "../names/quote-units.ts";
import { ASKING_PHRASES } from "./asking-words.ts";
import { quoteTableProducts } from "./request-table.ts";
import { parseRequest } from "./request.ts";

/** Each line as its quantity, unit and phrase. */
const read = (...lines: string[]) =>
  parseRequest(lines.join("\n")).lines.map(({ qty, unit, phrase }) =>
    [qty, unit, phrase].filter((part) => part !== null).join(" "),
  );

// The sender is taken off before a line is cut at its commas, because a name such as «فرع الرياض،
// أحمد» holds an Arabic comma itself and would otherwise leave half a name as a piece. In the last
// case the sender fills a whole line; what remains of it is empty and is filtered out before
// pieces are numbered.
test.each([
  "12/03/2025, 10:15 pm - Customer: 10 كوع، 5 تي",
  "[12/03/2025, 10:15:07] Customer: 10 كوع، 5 تي",
  "\u200F[\u200E١٢/٣/٢٠٢٥، ١٠:١٥:٠٧ م] أحمد علي: 10 كوع، 5 تي",
  "١٢/٣/٢٠٢٥، ١٠:١٥ م - أحمد علي: ١٠ كوع؛ 5 تي",
  "12/03/2025, 10:15 - فرع الرياض، أحمد: 10 كوع; 5 تي",
  "[12/03/2025, 10:15:07] فرع الرياض، أحمد: 10 كوع، 5 تي",
  "2025-03-12, 10:15 - Customer: 10 كوع، 5 تي",
  "12/03/2025, 10:15 pm - Customer:\n10 كوع، 5 تي",
])("time and sender are no part of the order: %p", (text) => {
  // One expectation serves all rows, so «،», «؛» and ";" must cut alike, and ١٠ must give the same
  // quantity as 10.
  expect(read(text)).toEqual(["10 كوع", "5 تي"]);
});

test("goods in brackets are no sender", () => {
  // Only 10 and its unit leave the phrase. The blanks around "]" and ":" come from joining the
  // phrase's tokens again, so a change in how tokens are split shows up here.
  expect(read("[PVC 110] كوع 45: 10 حبة")).toEqual(["10 pc [PVC 110 ] كوع 45 :"]);
});

test("letters of an Urdu keyboard and marks of direction change nothing", () => {
  // The heading has to be recognised as the one for quantities although its letters have other
  // code points than on an Arabic keyboard; otherwise 12 would not be read from under it.
  expect(read("| الصنف | الکمیۃ |", "| کوع | 12 کرتون |")).toEqual(["12 carton كوع"]);
  // Marks of direction are removed before list numbers are looked for, so 1 and 2 count as
  // standing at the start of their lines.
  expect(read("\u200F1- \u202B10 کوع", "\u200F2- 5 تي")).toEqual(["10 كوع", "5 تي"]);
});

test("numbers of a list are told from quantities by the numbers around them", () => {
  // The thanks between the first two numbers doesn't break the list: 1, 2, 3 are still dropped and
  // 10, 5, 2 are the quantities.
  expect(read("1- 10 ماسوره", "شكرا", "2- 5 كوع", "3- 2 غراء")).toEqual(["10 ماسوره", "5 كوع", "2 غراء"]);
  // Three marked numbers in a row are enough for a list even if no line tells a quantity.
  expect(read("1) كوع", "2) تي", "3) غراء")).toEqual(["كوع", "تي", "غراء"]);
  // A list may go on from an earlier message, so it needn't begin at 1.
  expect(read("4- 10 كوع", "5- تي", "6- غراء")).toEqual(["10 كوع", "تي", "غراء"]);
  // Two marked numbers without any quantity beside them are too little for a list, so they are
  // read as quantities, unlike the three above.
  expect(read("1) كوع", "2) تي")).toEqual(["1 كوع", "2 تي"]);
  expect(read("5. ماسوره")).toEqual(["5 ماسوره"]);
});

// Each row holds a name, the lines sent and the lines expected. Many rows are pairs that differ in
// one detail. Four unmarked numbers from 1 to 4 are a list, but three are quantities, and four in
// front of "inch" are sizes. In "1-1/2" elbow" the 1 belongs to the size, while a blank after the
// dash, as in "1- 1/2 inch valve", makes it a list number. A count may also start again at 1 below
// a line such as «كهرباء».
test.each([
  [
    "copied from a PDF",
    ["1 كوع حبة 40", "2 تي", "3 كابل مط 150", "4 غراء"],
    ["40 pc كوع", "تي", "150 m كابل", "غراء"],
  ],
  ["of three lines", ["1 كوع", "2 تي", "3 غراء"], ["1 كوع", "2 تي", "3 غراء"]],
  [
    "of sizes",
    ["1 inch tee", "2 inch tee", "3 inch tee", "4 inch tee"],
    ["1 inch tee", "2 inch tee", "3 inch tee", "4 inch tee"],
  ],
  [
    "in sections",
    ["1- كوع", "2- تي", "3- غراء", "4- محبس", "كهرباء", "1- قاطع"],
    ["كوع", "تي", "غراء", "محبس", "كهرباء", "قاطع"],
  ],
  [
    "that may be sizes",
    ['1-1/2" elbow 10 pcs', '2-1/2" elbow 5 pcs'],
    ["10 pc 1 1/2 inch elbow", "5 pc 2 1/2 inch elbow"],
  ],
  [
    "that may be sizes before a dash of its own",
    ["need 1 - 1/2 inch valve 10 pcs", "2 - 1/2 inch valve 5 pcs"],
    ["1 - 1/2 inch valve 10 pcs", "2 - 1/2 inch valve 5 pcs"],
  ],
  [
    "that may be sizes before a long dash",
    ["need 1 – 1/2 inch valve 10 pcs", "2 – 1/2 inch valve 5 pcs"],
    ["1 – 1/2 inch valve 10 pcs", "2 – 1/2 inch valve 5 pcs"],
  ],
  [
    "with a blank between mark and size",
    ["1- 1/2 inch valve 10 pcs", "2- 1/2 inch tee 5 pcs"],
    ["10 pc 1/2 inch valve", "5 pc 1/2 inch tee"],
  ],
  ["that are a size before a dash of its own", ["1 - inch valve 10 pcs"], ["10 pc 1 inch valve"]],
  ["of fractions", ["1-1/2 محبس 10 حبات", "2-3/4 محبس 5 حبات"], ["10 pc 1/2 محبس", "5 pc 3/4 محبس"]],
  ["beside a fraction", ["1-خلاط 3 حبات", "2-1/2 محبس 10 حبات"], ["3 pc خلاط", "10 pc 1/2 محبس"]],
  ["in a chat", ["1️⃣ كوع 5 حبات", "2️⃣ تي"], ["5 pc كوع", "تي"]],
  ["in brackets", ["(1) 5 كوع", "(2) 3 تي"], ["5 كوع", "3 تي"]],
  ["with one quantity", ["1- اسمنت 20 كيس", "2- رمل"], ["20 bag اسمنت", "رمل"]],
  ["with a length", ["1- ماسوره 6 متر", "2- رمل"], ["1 ماسوره 6 متر", "2 رمل"]],
  [
    "of few lines that may end in a quantity",
    ["1 كوع 110 - 20", "2 تي 50 - 7"],
    ["كوع 110 - 20", "تي 50 - 7"],
  ],
  ["of tools", ["1. core drill 5 pcs", "2. tap 3 pcs"], ["5 pc core drill", "3 pc tap"]],
  [
    "behind words of asking",
    ["ابغى 1. Door lock - 5", "2. Hammer - 3", "3. Tape - 10"],
    ["5 Door lock", "3 Hammer", "10 Tape"],
  ],
  ["behind a greeting", ["السلام عليكم ١) كوع 5 حبات", "٢) تي 3 حبات"], ["5 pc كوع", "3 pc تي"]],
  ["that tell no quantities", ["Hi 1. gloves", "2. hammer", "3. helmet"], ["gloves", "hammer", "helmet"]],
  ["in brackets, behind words of asking", ["ابغى (1) كوع 5 حبات", "(2) تي 3 حبات"], ["5 pc كوع", "3 pc تي"]],
  [
    "before a dash, behind words of asking",
    ["need 1 - elbow", "2 - tee", "3 - cap"],
    ["elbow", "tee", "cap"],
  ],
  ["behind «المطلوب:»", ["المطلوب: 1- 5 كوع", "2- 3 تي"], ["5 كوع", "3 تي"]],
  ["in a chat, behind words of asking", ["ابغى 1️⃣ كوع 5 حبات", "2️⃣ تي"], ["5 pc كوع", "تي"]],
  ["that are quantities", ["ابغى 5 - كوع", "6 - تي", "7 - غراء"], ["5 كوع", "6 تي", "7 غراء"]],
  [
    "that count goods",
    ["need 1 × tee", "2 × tap", "3 × valve", "4 × drain"],
    ["1 tee", "2 tap", "3 valve", "4 drain"],
  ],
  [
    "before an x",
    ["1 x tee", "2 x tap", "3 x valve", "4 x drain"],
    ["1 x tee", "2 x tap", "3 x valve", "4 x drain"],
  ],
  ["that are a range", ["need 1-5 elbows"], ["1 5 elbows"]],
  ["in a name", ["PPR pipe class 1 - 20 mm 10 pcs"], ["10 pc PPR pipe class 1 - 20 mm"]],
  ["beside a word for quantity", ["1 عدد 5 كوع", "2 عدد 10 تي", "3 غراء"], ["5 pc كوع", "10 pc تي", "غراء"]],
  [
    "before a word of size",
    ["1 tap", "2 disc", "3 pin insulator", "4 board"],
    ["tap", "disc", "pin insulator", "board"],
  ],
])("the numbers of a list %s", (_, texts, lines) => {
  // With «المطلوب: 1- 5 كوع» the reader first tries the text as «الكمية 1- 5 كوع». As this names
  // an item, it isn't a mere field, so the original wording goes on to the list numbers and 5
  // remains the quantity.
  expect(read(...texts)).toEqual(lines);
});

// Fields are joined to the item above before list numbers are read, so «1. خلاط» already has its 6
// beside it when the 1 is judged. Prices, totals and pure questions don't change which item is the
// one above, which is why «10 حبات» still reaches «كوع 110» across «كم السعر؟». If the first field
// has no item above it, as in «10 حبات، كوع، 5 حبات، تي», nothing is joined at all: 5 could belong
// to «كوع» or to «تي».
test.each([
  [
    "lines below the item",
    ["1. *خلاط*", "السعر: 35 ريال", "المقاس: 1/2", "🔢 الكمية: 6", "المجموع: 210 ريال"],
    ["6 خلاط المقاس: 1/2"],
  ],
  ["lines that name the item, too", ["Product: tee", "Quantity: 6", "Product: elbow"], ["6 tee", "elbow"]],
  ["lines above the item", ["مرحبا", "الكمية: 6", "كوع", "الكمية: 3", "تي"], ["كوع", "تي"]],
  ["a piece of its own", ["كوع 110، 10 حبات، تي"], ["10 pc كوع 110", "تي"]],
  [
    "lines of their own without a label",
    ["كوع 110", "10 حبات", "تي", "3 حبات"],
    ["10 pc كوع 110", "3 pc تي"],
  ],
  [
    "lines that ask for it, with others between",
    ["كوع 110", "كم السعر؟", "ابغى 10 حبات لو سمحت", "tee", "i need 3 pcs"],
    ["10 pc كوع 110", "3 pc tee"],
  ],
  [
    "lines beside its unit and prices",
    [
      "1. خلاط",
      "الوحدة: كرتون",
      "سعر الوحدة: 35",
      "المطلوب: 6",
      "اجمالي الكمية: 6",
      "ضريبة القيمة المضافة: 31",
    ],
    ["6 carton خلاط"],
  ],
  ["a line of tons", ["حديد 12 مم", "المطلوب: 2.5 طن"], ["2.5 ton حديد 12 مم"]],
  ["lines that end in a stop", ["خلاط.", "المطلوب: 6.", "كوع…", "Qty: 5 .."], ["6 خلاط", "5 كوع"]],
  ["parts of a line below", ["خلاط", "الوحدة: حبة | الكمية: 6 | السعر: 35 ريال"], ["6 pc خلاط"]],
  ["lines with their sums", ["Mixer", "SKU: AB-12", "Qty: 6 x SAR 35 = SAR 210"], ["6 Mixer"]],
  ["a piece that may belong to either side", ["10 حبات، كوع، 5 حبات، تي"], ["كوع", "تي"]],
])("an order tells the quantity in %s", (_, texts, lines) => {
  // Only the lines are compared, so these cases don't tell whether a price or a total ends up
  // among the skipped texts.
  expect(read(...texts)).toEqual(lines);
});

test("lines belong to the project above them", () => {
  const { lines, skipped } = parseRequest("مشروع: فيلا\n10 كوع\nProject\n5 تي");
  expect(lines.map(({ group, source }) => [group, source])).toEqual([
    ["فيلا", 2],
    [null, 4],
  ]);
  expect(skipped).toEqual([]);
  // The first heading merely ends in a number, which may be part of the project's name. The second
  // also seems to hold an item, 10 elbows of 4 inches.
  const headings = ["مشروع فيلا 10", "مشروع فيلا النخيل 10 كوع 4 بوصه"];
  // A heading that may hide an item is reported as skipped so that a person sees it; the plain one
  // vanishes silently. Neither becomes a line.
  expect(parseRequest(headings.join("\n"))).toEqual({ lines: [], skipped: [headings[1]] });
});

test("colours under an item share it, and replace it when they add up to it", () => {
  // 5 + 5 makes the 10 of the item, so the colours are its parts, and keeping the item as well
  // would order 20.
  expect(read("10 حبه كوع 4 بوصه", "5 احمر", "5 اسود")).toEqual([
    "5 pc كوع 4 بوصه احمر",
    "5 pc كوع 4 بوصه اسود",
  ]);
  // 3 is not 10, so the item stays and the colour is a further line that borrows its phrase.
  expect(read("10 كوع", "3 احمر")).toEqual(["10 كوع", "3 كوع احمر"]);
  // The 5 would add up here, but the item has a colour of its own, so red comes beside white and
  // doesn't replace it.
  expect(read("5 كوع ابيض", "5 احمر")).toEqual(["5 كوع ابيض", "5 كوع احمر"]);
  // A project heading between them cuts the tie: the colour borrows nothing from an item of
  // another project.
  expect(read("10 كوع", "مشروع ب", "10 احمر")).toEqual(["10 كوع", "10 احمر"]);
  // An item without a quantity gives way to its colours, which tell the quantities instead.
  expect(read("سلك 2.5 مم", "5 احمر لفة", "3 اسود")).toEqual([
    "5 سلك 2.5 مم2 احمر لفه",
    "3 سلك 2.5 مم2 اسود",
  ]);
  // The new colour takes the place of the old one in the phrase, and a line that names no unit,
  // such as «5 ازرق», takes over the roll.
  expect(read("سلك 2.5 احمر 3 لفات", "5 ازرق", "4 اسود لفات")).toEqual([
    ...["3 roll سلك 2.5 احمر", "5 roll سلك 2.5 ازرق", "4 roll سلك 2.5 اسود لفات"],
  ]);
  expect(read("مفتاح مفرد", "10 ابيض حبه", "5 رمادي حبه")).toEqual([
    "10 مفتاح مفرد ابيض حبه",
    "5 مفتاح مفرد رمادي حبه",
  ]);
  const { lines } = parseRequest("10 كوع 4 بوصه ابيض\n3 احمر");
  // Checked on the parsed line itself, since the helper shows none of these fields. Source and raw
  // stay those of the colour's own line, although its phrase is borrowed.
  expect(lines[1]).toMatchObject({ notes: ["variant"], source: 2, raw: "3 احمر" });
  // Equal sets mean that white is gone and not merely joined by red; the size of 4 inches is
  // inherited unchanged.
  expect(lines[1]!.specs.get("colour")).toEqual(new Set(["red"]));
  expect(lines[1]!.specs.get("inch")).toEqual(new Set(["4"]));
});

test("an addition is a line of its own with the number of its piece", () => {
  const { lines } = parseRequest("10 ماسوره مع إضافة 5 كوع");
  // The index counts pieces and not lines, so both lines that come from one piece share 1.
  expect(lines.map(({ index, phrase }) => [index, phrase])).toEqual([
    [1, "ماسوره"],
    [1, "كوع"],
  ]);
});

// A joining word alone is not enough to part a text: «خلاط حار و بارد 5 حبات» is one mixer, and
// the switches and sockets belong to their boards. Likewise «بابين» counts two doors after «ابغى»,
// but is part of the name in «دولاب بابين 5 حبات». Where two quantities stand with nothing between
// the items, as in «كوع 5 حبات تي 3 حبات», the text stays whole and no quantity is chosen.
test.each([
  ["5 كوع و 3 تي", ["5 كوع", "3 تي"]],
  ["5 كوع وثلاثة ونص طن حديد", ["5 كوع", "3.5 ton حديد"]],
  ["كوع 5 حبات وصلة 10 حبات", ["5 pc كوع", "10 pc وصله"]],
  ["elbow 5 pcs, tee 3 pcs", ["5 pc elbow", "3 pc tee"]],
  ["10 bags cement, 500 blocks 20 cm, 2 tons rebar", ["10 bag cement", "500 blocks 20 cm", "2 ton rebar"]],
  ["السلام عليكم ابي 10 كوع", ["10 كوع"]],
  ["السلام عليكم ورحمة الله وبركاته ابغى 5 كوع و 3 تي", ["5 كوع", "3 تي"]],
  ["السلام عليكم ابي خلاط", ["خلاط"]],
  ["الله يسعدك ابي خلاط واحد", ["خلاط واحد"]],
  ["هلا والله بكم خلاط", ["خلاط"]],
  ["Hello, price of 5 pcs elbow and 3 pcs tee", ["5 pc elbow", "3 pc tee"]],
  ["تكفى 15 كيس جبس و5 اكياس اسمنت", ["15 bag جبس", "5 bag اسمنت"]],
  ["كوع 5 حبات واي 3 حبات", ["5 pc كوع", "3 pc واي"]],
  ["3 حبات سخان 50 لتر و حبتين خلاط", ["3 pc سخان 50 لتر", "2 pc خلاط"]],
  ["كوع 5 حبات و مفتاح اتجاه واحد 3 حبات", ["5 pc كوع", "3 pc مفتاح اتجاه واحد"]],
  ["5 حبات كوع و 3 حبات وش بلاعة", ["5 pc كوع", "3 pc وش بلاعه"]],
  ["elbow 5 pcs and screw & nut 3 pcs", ["5 pc elbow", "3 pc screw & nut"]],
  ["ابغى كيس اسمنت وكيس جبس", ["bag اسمنت", "bag جبس"]],
  ["2 كرتون سلكون شفاف و كرتون سلكون ابيض", ["2 carton سلكون شفاف", "carton سلكون ابيض"]],
  ["elbow 5pcs and tee 3pcs", ["5 pc elbow", "3 pc tee"]],
  ["5 valves 2 in and 3 elbows", ["5 valves 2 inch", "3 elbows"]],
  ["طقم خلاط و 3 حبات محبس", ["set خلاط", "3 pc محبس"]],
  ["5 bags cement and two boxes screws", ["5 bag cement", "2 box screws"]],
  ["Plywood 10 sheets + tape 25 pcs", ["10 pc Plywood sheets", "25 pc tape"]],
  [
    "شاكوش عدد 5, وقفازات عدد 8، ووصلة عدد 3، وصلة عدد 2، وزن عدد 4، وليد",
    ["5 pc شاكوش", "8 pc قفازات", "3 pc وصله", "2 pc وصله", "4 pc وزن", "وليد"],
  ],
  ["5 hammers and 3 gloves how much?", ["5 hammers", "3 gloves"]],
  ["25 كوع و 32 كوع بكم", ["25 كوع", "32 كوع"]],
  ["10 elbows, white how much", ["10 elbows, white"]],
  ["hello bottle trap and I need 5 brass tees", ["bottle trap", "5 brass tees"]],
  ["hi do you have bottle trap need 5 brass tees", ["bottle trap", "5 brass tees"]],
  ["السلام عليكم باب خشب 90x210 ابغى 5 لفات سلك رباط", ["باب خشب 90x210", "5 roll سلك رباط"]],
  ["السلام عليكم قفازات و ابغى 5 كوع", ["قفازات", "5 كوع"]],
  ["اسمنت وابغى 5 حبات خشب", ["اسمنت", "5 pc خشب"]],
  ["ابغى بابين خشب ولمبتين", ["2 باب خشب", "2 لمبه"]],
  ["مقبضين باب وبلكين", ["2 مقبض باب", "2 بلك"]],
  ["دولاب بابين 5 حبات", ["5 pc دولاب بابين"]],
  ["كوع 5 حبات تي 3 حبات", ["كوع 5 حبات تي 3 حبات"]],
  ["5 AC\n3 units 1.5 ton split AC", ["5 AC", "3 pc 1.5 ton split AC"]],
  ["خلاط حار و بارد 5 حبات", ["5 pc خلاط حار و بارد"]],
  ["كشاف ليد 220 فولت و 60 هرتز", ["كشاف ليد 220 فولت و 60 هرتز"]],
  ["5 boards with 2 switches, 1 socket", ["5 boards with 2 switches, 1 socket"]],
  ["10 boards with 2 switches & 2 sockets", ["10 boards with 2 switches & 2 sockets"]],
])("%p asks for each of its items", (text, lines) => {
  // The row with "3 units 1.5 ton split AC" guards the label reader. "units" looks like a label
  // for a unit, but the text begins with an amount and the rest, "1.5 ton split AC", is more than
  // amounts. So it gets no label and isn't joined to "5 AC" above it.
  expect(read(text)).toEqual(lines);
});

// The «و» may be a joining word or the first letter of a name. «وكرتون» loses it, «وصلة» must keep
// it.
test.each([
  ["و5 كيس اسمنت", "5 bag اسمنت"],
  ["وعشرين كيس رمل", "20 bag رمل"],
  ["وكرتون مسامير", "carton مسامير"],
  ["وحديد 12 مم", "حديد 12 مم"],
  ["وسخانات", "سخانات"],
  ["ولمب", "لمب"],
  ["وفرش", "فرش"],
  // Here the «و» is a letter.
  ["وجه مغسلة عدد 1", "1 pc وجه مغسله"],
  ["وصلة 4 بوصة", "وصله 4 بوصه"],
  ["وحدتين انارة", "وحدتين اناره"],
  ["وحدات انارة", "وحدات اناره"],
])("the line %p below another item asks for %p", (text, line) => {
  // As a line of its own the text is the first piece of its line, which goes through
  // withoutFirstAnd.
  expect(read("5 كوع", text)).toEqual(["5 كوع", line]);
  // Behind an Arabic comma the same text is a later piece and goes through withoutAnd instead, so
  // both ways have to agree.
  expect(read(`5 كوع، ${text}`)).toEqual(["5 كوع", line]);
});

test("items are parted at any white space and at emoji", () => {
  // The greeting is followed by a no-break space, which must part words like a plain one.
  expect(read("السلام عليكم\u00A0باب خشب ابغى 5 لفات سلك")).toEqual(["باب خشب", "5 roll سلك"]);
  // An emoji between two items parts them, and one in front of a list number doesn't hide the
  // number.
  expect(read("✅كوع 5 حبات✨وتي 3 حبات", "👉1- غراء", "👉2- محبس", "👉3- جلبة")).toEqual([
    ...["5 pc كوع", "3 pc تي", "غراء", "محبس", "جلبه"],
  ]);
});

// Doubtful quantities are left out rather than guessed. After «لا خليها 5» the item above loses
// its 10, and the correction stays as a line to be seen. «خليها 3» touches only the nearest item,
// whereas «وما نبي كوع» reaches back to the item it names and leaves «5 تي» alone. "price each in
// SAR" turns the numbers behind the dashes into prices, so they stay in the phrase.
test.each([
  ["a correction", ["10 كوع", "لا خليها 5"], ["كوع", "لا خليها 5"]],
  ["an item that is taken back", ["10 كوع", "5 تي", "وما نبي كوع"], ["كوع", "5 تي", "وما نبي كوع"]],
  [
    "an English one",
    ["elbow - 10", "tee - 5", "cap - 8", "no sorry tee 7"],
    ["elbow - 10", "tee - 5", "cap - 8", "no sorry tee 7"],
  ],
  [
    "a price list",
    ["paint - 450", "primer - 210", "brush - 12", "price each in SAR"],
    ["paint - 450", "primer - 210", "brush - 12"],
  ],
  ["a polite one", ["10 كوع", "لا هنت خليها خمسة"], ["كوع", "لا هنت خليها خمسه"]],
  ["a «please»", ["10 كوع", "لا هنت ابي 5 تي", "خليها 3"], ["10 كوع", "تي", "خليها 3"]],
  ["a floor in front", ["الدور الاول 10 كوع"], ["الدور الاول 10 كوع"]],
  ["a cross", ["10 كوع ❌", "5 تي"], ["10 كوع ❌", "5 تي"]],
  ["another size", ["كوع 25 مم 10 حبات", "32 مم 5 حبات"], ["10 pc كوع 25 مم", "5 pc 32 مم"]],
  ["a size alone", ["علبة 7×14 عدد 5"], ["5 box 7x14"]],
  ["another size in one colour", ["سلك 2.5 احمر 3 لفات", "4 احمر"], ["3 roll سلك 2.5 احمر", "4 احمر"]],
  [
    "another size of 1 inch",
    ["ماسورة 1/2 بوصة ابيض 10 حبات", "1 ابيض"],
    ["10 pc ماسوره 1/2 بوصه ابيض", "1 ابيض"],
  ],
  ["another size of 1 mm", ["wire 2.5 red 3 rolls", "1 red"], ["3 roll wire 2.5 red", "1 red"]],
  [
    "another size by the roll",
    ["سلك 2.5 احمر لفة", "1 ازرق لفة", "4 احمر لفة", "10 اخضر لفة"],
    ["سلك 2.5 احمر لفه", "1 سلك 2.5 لفه ازرق لفه", "4 احمر لفه", "10 اخضر لفه"],
  ],
  ["two quantities", ["كوع 20 عدد 10 حبات و 25 عدد 7 حبات"], ["كوع 20 عدد 10 حبات و 25 عدد 7 حبات"]],
  ["a range in a list", ["1- 20-25 كيس اسمنت", "2- شاكوش"], ["20 -25 كيس اسمنت", "شاكوش"]],
  ["a range beside others", ["20-25 كيس اسمنت و 5 تي"], ["20 -25 كيس اسمنت", "5 تي"]],
])("a person tells what %s leaves of a line", (_, texts, lines) => {
  // «4 احمر» below a red wire of 2.5 may mean a wire of size 4, so it borrows nothing. A different
  // colour, as in «1 ازرق لفة», is still taken for a variant.
  expect(read(...texts)).toEqual(lines);
});

test("a known name is one item, whatever it joins", () => {
  const name = "2 كوع و 3 تي";
  // The third argument tells whether a text is a known name. Without it this text has the form of
  // «5 كوع و 3 تي», which is cut in two; with it even the leading 2 stays in the phrase. Infinity
  // lifts the limit on lines.
  expect(parseRequest(name, Infinity, (text) => text === name).lines).toMatchObject([{ phrase: name }]);
});

test("what names no item is skipped, and what was crossed out is gone", () => {
  // The crossed-out part runs over a line end. It is replaced by a single blank, which pulls «كوع»
  // and «ابيض» into one line and leaves no trace of «تي».
  const text = "@ahmad\n[contact details]\nالسلام عليكم\nHi dear sir\n10 كوع  [Crossed out 5\nتي] ابيض\n123";
  expect(parseRequest(text)).toMatchObject({
    lines: [{ phrase: "كوع ابيض" }],
    skipped: ["@ahmad", "[contact details]", "السلام عليكم", "Hi dear sir", "123"],
  });
  const link = "https://maps.app.goo.gl/AbC1";
  // Ornaments are removed before a piece is judged, so «شكرا» is skipped without its flower, and
  // the thumb alone leaves an empty text that isn't even reported.
  expect(parseRequest(`5 كوع\n${link}\nالموقع: ${link} 🙏\nشكرا 🌹\n👍`)).toMatchObject({
    lines: [{ phrase: "كوع" }],
    skipped: [link, `الموقع: ${link}`, "شكرا"],
  });
});

/** Every way to take one text of each list. */
const combined = (...lists: string[][]): string[] =>
  lists.reduce((texts, list) => texts.flatMap((text) => list.map((more) => `${text} ${more}`)), [""]);

test("each word that doesn't only ask stands in a line or among what was skipped", () => {
  // The lists multiply to 945 English and 648 Arabic texts. The empty strings leave a part out, so
  // each part is also tried without the others that may be absent.
  const texts = [
    ...combined(
      ["", "hello", "Dear Khalid,", "hi do you have", "hi Ahmed Ali, price of"],
      ["", "gloves", "Gloves,", "bottle trap", "this is Ali from Noor company,", "door 90x210", "elbow"],
      ["need 5", "and I need 5 pcs", "10 pcs"],
      ["brass tees", "hammers", "tape and 3 gloves"],
      ["", "how much?", "thanks dear Omar"],
    ),
    ...combined(
      ["", "السلام عليكم", "هلا ابو فهد", "بكم"],
      ["", "محمد", "معك محمد من شركة النور", "باب خشب", "كوع", "دهان ابيض 18 لتر"],
      ["ابغى 5", "وابغى 5 حبات", "، 10 حبات"],
      ["كوع نحاس", "شاكوش", "تي، وقفازات عدد 8"],
      ["", "بكم", "يا ابو خالد"],
    ),
  ];
  // Phrases are broken into single words, because the check below goes word by word.
  const asking = new Set(Object.values(ASKING_PHRASES).flatMap((phrases) => phrases.join(" ").split(" ")));
  // Words that may vanish without being reported: those of asking, units, and whatever holds a
  // digit, since quantities and units move to fields of their own.
  const only = (word: string) => asking.has(word) || countedUnit(word) !== null || /\d/.test(word);
  const lost = texts.flatMap((text) => {
    const { lines, skipped } = parseRequest(text);
    // Both sides are normalised alike, or a mere change of spelling would look like a lost word.
    const told = normalizeArabic([...lines.map(({ phrase }) => phrase), ...skipped].join(" ")).split(" ");
    const words = normalizeArabic(text).split(" ");
    // A word also counts as found without its first «و», since parting two items removes it.
    return words.filter(
      (word) => ![word, word.replace(/^و/, "")].some((one) => only(one) || told.includes(one)),
    );
  });
  // Comparing the lost words themselves, not their number, makes a failure show which ones
  // disappeared.
  expect(lost).toEqual([]);
});

test("a form with zeros asks for nothing, and its numbers aren't taken for quantities", () => {
  // The skipped texts lack 1 and 2, which shows that both were taken for list numbers; a zero
  // beside them doesn't turn them into quantities.
  expect(parseRequest("1. 0 كوع\n2. 0 تي")).toEqual({ lines: [], skipped: ["0 كوع", "0 تي"] });
});

test("behind the limit nothing is read or skipped", () => {
  // The limit counts lines, not pieces. «كوع» is the first and «تي» the second, so the glue added
  // in the same piece is already cut off.
  const { lines, skipped } = parseRequest("مرحبا\n10 كوع\n5 تي مع اضافه 5 غراء\nشكرا\n4 محبس", 2);
  expect(lines).toHaveLength(2);
  // «شكرا» stands behind the place where reading stopped, so it must not be reported either.
  expect(skipped).toEqual(["مرحبا"]);
});

test("a table is read by its headings, up to the next line without one", () => {
  const table = [
    "| م | الصنف | المقاس | الكمية | الوحدة | السعر | ملاحظات |",
    "|---|---|---|---|---|---|---|",
    "| 1 | ماسوره | 4 بوصه | 1,500 | حبة | 12 | |",
    "| 2 | كوع | | 8 كرتون | | 3 | 5 احمر، 3 اسود |",
  ];
  // In the last row 5 red and 3 black add up to the 8 and replace it, with the carton from the
  // quantity's cell. The comma in the notes doesn't cut the row, because a row with a known
  // quantity is one piece.
  expect(read(...table)).toEqual(["1500 pc ماسوره 4 بوصه", "5 carton كوع احمر", "3 carton كوع اسود"]);
  // The heading is reported as skipped, but the line of dashes below it is not.
  expect(parseRequest(table.join("\n")).skipped).toEqual([table[0]]);
  // The last row has a number under the heading for quantities but no item, so it gives no
  // product.
  const others = ["", "| 3 | تي | | 7 | | | |", "| | | | 1515 | | | |"];
  // Keys are line numbers counted from 1, and the blank line counts, hence 6 after 4. Colours
  // aren't split here: «كوع» keeps its 8.
  expect(quoteTableProducts([...table, ...others].join("\n"))).toEqual(
    new Map([
      [3, { description: "ماسوره 4 بوصه", qty: 1500 }],
      [4, { description: "كوع", qty: 8 }],
      [6, { description: "تي", qty: 7 }],
    ]),
  );
});

/**
 * It has four columns, so the longer rows below test what happens to cells that no heading covers:
 * two more behind the total, or a row number in front that shifts the rest.
 */
const heading = "| الصنف | الكمية | السعر | الاجمالي |";
// Without headings, a product can tell quantity from price: 10 × 12.5 = 125, in either order, and
// the whole number is the quantity. In 150 × 2 = 300 both factors are whole, so neither is chosen.
// Two bare numbers without a total, 10 and 12.5, stay undecided too. Rows such as "Grand total |
// 10" are recognised as asides once their cells are joined, so their 10 is no order.
test.each([
  ["a quantity that can't be read", [heading, "| كوع | عشرة | 12 | 120 |"], ["كوع عشره"]],
  ["more cells than headings", [heading, "| كوع | 10 | 12 | 120 | ابيض | 7 |"], ["10 كوع ابيض"]],
  ["row numbers under no heading", [heading, "| 1 | كوع | 10 | 12 | 120 |"], ["10 كوع"]],
  [
    "row numbers behind the item",
    ["| الاجمالي | السعر | الكمية | الصنف | م |", "| 120 | 12 | 10 sheets | كوع 4 بوصة | 1 |"],
    ["10 sheets كوع 4 بوصه"],
  ],
  ["sizes", ["| Item | Size | Qty | Notes |", "| tee | 110 | 10 sheets | 5 |"], ["tee 110 10 sheets"]],
  ["an item called like a place", ["| Item | Qty |", "| Location map | 5 |"], ["5 Location map"]],
  ["no known quantity", ["| الصنف | المطلوب | السعر |", "| كوع | 10 | 12 |"], ["10 كوع"]],
  ["a quantity called a total", ["| Item | Unit price | Total Qty |", "| tee | 12 | 10 |"], ["10 tee"]],
  [
    "no headings",
    ["كوع | 10 | 12.5 | 125", "تي | 3 | 0.35 | 1.05", "سباكه | | |"],
    ["10 كوع", "3 تي", "سباكه"],
  ],
  [
    "tax in its headings",
    ["| الصنف | الكمية | السعر | الاجمالي شامل 15% |", "| كوع | 10 | 12 | 138 |"],
    ["10 كوع"],
  ],
  ["two quantities", ["| Item | Qty | Stock qty |", "| tee | 10 | 7 |"], ["tee"]],
  ["a quantity of two parts", ["| Item | Qty | | | Unit |", "| tee | 5 | 7 | 12 | pc |"], ["12 pc tee"]],
  ["units under no heading", ["| الصنف | الكمية | |", "| كوع | 10 | كرتون |"], ["10 carton كوع"]],
  ["units under another heading", ["| الصنف | القياس | الكمية |", "| كابل | متر | 100 |"], ["100 m كابل"]],
  ["sums below it", ["| tee | 10 |", "| Grand total | 10 |", "| اجمالي القطع | 10 |"], ["10 tee"]],
  ["a unit that is no selling unit", ["| Item | Unit | Qty |", "| cable | ft | 100 |"], ["cable"]],
  ["a unit that holds many", ["| الصنف | الوحدة | الكمية |", "| اسمنت | باليت | 10 |"], ["اسمنت"]],
  ["an unknown heading over the names", ["| Item | Scope | Qty |", "| 1 | tee | 10 |"], ["10 tee"]],
  ["the price in front", ["كوع | 12.5 | 10 | 125"], ["10 كوع"]],
  ["a price that may be the quantity", ["كوع | 150 | 2 | 300"], ["كوع 150 2"]],
  ["nothing but prices", ["كوع | 150.00", "تي | 12.50"], ["كوع 150.00", "تي 12.50"]],
  ["two bare numbers", ["كوع | 10 | 12.5", "تي | حبة | 7 | 12.5"], ["كوع 10 12.5", "7 pc تي"]],
  [
    "a quantity for each floor",
    ["1 | كوع | حبة | 5 | 7", "2 | تي | حبة | 3 | 4"],
    ["pc كوع 5 7", "pc تي 3 4"],
  ],
  ["quantities before their units", ["1 | حبة | كوع", "2 | حبة | تي"], ["1 pc كوع", "2 pc تي"]],
  ["a colour that nobody wants", ["| كوع | 8 | 5 احمر، 3 اسود، 0 ابيض |"], ["5 كوع احمر", "3 كوع اسود"]],
])("a price is no quantity in a table with %s", (_, table, lines) => {
  // An undecided number isn't lost when a table has no headings: it stays in the phrase, as in
  // «كوع 150 2», for a person to judge.
  expect(read(...table)).toEqual(lines);
});

test("a quantity in a table is never taken for the size of an item that begins with a unit", () => {
  const table = ["| الصنف | الكمية |", "| فولت ميتر | 5 |", "| inch elbow | 4 |", "| بوصة محبس | 7 |"];
  // If quantity and name were simply read as one text, 5 in front of «فولت» would look like a
  // voltage and 4 in front of "inch" like a size. A leading «بوصة» without a number is written as
  // 1 inch, apart from the quantity 7.
  expect(read(...table)).toEqual(["5 فولت ميتر", "4 inch elbow", "7 1 بوصه محبس"]);
});

test("row numbers under a heading for items belong to no name, and commas part no row", () => {
  const table = [
    "| Item | Size | Description | Unit | Qty |",
    "| 1.2 | 110 | tee; red، PVC | RMT | 30 |",
    "| 3 | | elbow 6 m | Nos. | |",
    "| 4 | | دهان مط | م2 | 9 |",
  ];
  // The 1.2 under "Item" is dropped as a row number, and the size goes behind the description.
  // Units come from their own column only: "6 m" and «مط» stay in the names, while "Nos." gives pc
  // even though that row has no quantity.
  expect(read(...table)).toEqual(["30 m tee; red، PVC 110", "pc elbow 6 m", "9 m دهان مط"]);
});

test("cells copied from a spreadsheet are parted by tabs, and may hold several lines", () => {
  // The quoted cell spans two lines, and its doubled quotation mark stands for a single one, the
  // inch sign behind 4.
  const table = ["م\tالصنف\tالكمية", "1\tكوع\t10", '2\t"تي 4""\r\nPVC"\t7', "\t\t", "3\tغراء\t5"].join("\n");
  const { lines, skipped } = parseRequest(table);
  expect(lines.map(({ source, qty, phrase }) => [source, qty, phrase])).toEqual([
    [2, 10, "كوع"],
    [3, 7, "تي 4 inch PVC"],
    [6, 5, "غراء"],
  ]);
  expect(skipped).toEqual(["م\tالصنف\tالكمية"]);
  // The reader of products has to number lines in the same way, or its quantities would be matched
  // to the wrong rows.
  expect([...quoteTableProducts(table).keys()]).toEqual([2, 3, 6]);
  // Here they only stand before a line or behind its mark.
  expect(read("1.\t10 كوع", "2.\t5 تي", "\t•\t3 غراء", "\t4 محبس")).toEqual([
    ...["10 كوع", "5 تي", "3 غراء", "4 محبس"],
  ]);
});

test("a table without headings is read by what its cells look like", () => {
  // The first cells count 1, 2, 3 without a gap, so they are row numbers, and «كوع» is left
  // without a quantity instead of getting 2.
  expect(read("| 1 | ماسوره 4 بوصه | 10 حبه |", "| 2 | كوع | ابيض |", "| 3 | تي | 7 |")).toEqual([
    "10 pc ماسوره 4 بوصه",
    "كوع ابيض",
    "7 تي",
  ]);
  // Without an unbroken count the first number is a quantity, unless another cell has one.
  expect(read("1 | كوع | ابيض", "2 | تي | 7", "4 | محبس")).toEqual(["1 كوع ابيض", "7 تي", "4 محبس"]);
  // A number with its unit in the same cell wins over bare ones: 10 cartons is the quantity,
  // although 45 has a unit in the next cell. The 45 stays in the phrase as a possible size.
  expect(read("كوع | 45 | حبه | 10 كرتون | 3")).toEqual(["10 carton كوع 45"]);
});
