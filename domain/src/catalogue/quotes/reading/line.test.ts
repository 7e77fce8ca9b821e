/*
 * Checks how one line of a request becomes an item, stage by stage. The first table pins the text
 * that prepareText makes of spellings, fractions, sizes and units. The large table and the tests
 * behind it pin what parseLine makes of a line: quantity, unit, phrase and notes, or null where
 * nothing is asked for. The phrases expected there are in prepared spelling, so a change to the
 * preparation can break rows in both tables. The last tests take a name apart into canonical
 * words, specs and bare numbers, and look at sizes that are alternatives.
 */
import { bareNumbers, canonicalTokens, specsOfText } from "../names/item-phrase.ts";
import { prepareText } from "../names/prepare-text.ts";
import { type SpecMap } from "../names/specs.ts";
import { parseLine } from "./line.ts";

/**
 * Turns the map of sets into a plain object of arrays, so that toEqual can compare it with a
 * literal in a row. The arrays keep the order in which values entered their set, so a class with
 * two values would have to list them in that order. A text without specs gives {}.
 */
const valuesOf = (specs: SpecMap) => Object.fromEntries([...specs].map(([cls, set]) => [cls, [...set]]));
/**
 * Leaves out the fifth argument, the predicate for known texts, so a text has to pass as an item
 * by its words alone. The test of known texts calls parseLine directly for that reason.
 */
const read = (text: string) => parseLine(text, 1, null);

// «ونص» adds a half to the number in front: «2 بوصه ونص» is 2 + 0.5 = 2.5, and «نص بوصه ونص» is
// 0.5 + 0.5 = 1. Without the «و» nothing is added, so «واحد نص بوصة» stays a one and 0.5 inch.
// Millimetres turn into square millimetres behind wire and cable, but not behind a pipe, nor where
// «امبير» follows. Cores join their cross-section when they stand in front of it: «4 كور 6 مم»
// becomes 4x6, while «6 مم 4 كور» stays in two parts. A «نص» that belongs to a finish, as in «دهان
// نص لامع», is no fraction.
test.each([
  ["2 بوصه ونص", "2.5 بوصه"],
  ["بوصتين محبس", "2 بوصه محبس"],
  ["كوع بوصتين ونص", "كوع 2.5 بوصه"],
  ["باب مترين", "باب مترين"],
  ["نص بوصه ونص", "1 بوصه"],
  ["ثلاث بوصة", "3 بوصه"],
  ["كوع واحد ونص بوصة", "كوع 1.5 بوصه"],
  ["كوع واحد نص بوصة", "كوع واحد 0.5 بوصه"],
  ["محبس بوصه", "محبس 1 بوصه"],
  ["محبس (بوصة) كوع 4 -بوصة", "محبس (1 بوصه) كوع 4 -بوصه"],
  ["محبس بوصة, ونص بوصة", "محبس بوصه, ونص 1 بوصه"],
  ["الصنف:كوع:10 4:30 م", "الصنف: كوع:10 4 :30 م"],
  ["3/4 بوصه", "3/4 بوصه"],
  ["1½ ١٠متر", "1 1/2 10 متر"],
  ["2 × 3", "2x3"],
  ["1,5 1,000", "1.5 1.000"],
  ['4" 4 in. 4-inches 4 inner', "4 inch 4 inch 4 inch 4 inner"],
  ['1-1/2"', "1 1/2 inch"],
  ["محبس نص (10) محبس ثلاثة ارباع بوصة", "محبس 1/2 (10 ) محبس 3/4 بوصه"],
  ["بلك كرتون نص", "بلك كرتون نص"],
  ["دهان نص لامع DN 50 cat-6", "دهان نص لامع DN50 cat6"],
  ["سلك 3x2.5 ملي مربع احمر", "سلك 3x2.5 مم2 احمر"],
  ["سلك 4 ملم؟ (2.5 MM)", "سلك 4 مم2؟ (2.5 مم2)"],
  ["(سلك 4 كور 6 مم)", "(سلك 4x6 مم2)"],
  ["كابل 4 كور 6 مم", "كابل 4x6 مم2"],
  ["كابل 6 مم 4 كور 100 متر", "كابل 6 مم2 4 كور 100 متر"],
  ["سلك 16 مم امبير", "سلك 16 مم امبير"],
  ["ماسوره 20 مم", "ماسوره 20 مم"],
  ["ماسورة110 محبس3\\4 م2 PN16", "ماسوره 110 محبس 3/4 م2 PN16"],
  ["سلك كھرباء", "سلك كهرباء"],
  ["كوع4 PPR20 LED12 PN16 6 متر2", "كوع 4 PPR 20 LED 12 PN16 6 متر2"],
  ["كوع نص انج سلك 4 ملي متر", "كوع 0.5 انج سلك 4 مم2"],
  ["محبس 1+1/2 بوصة", "محبس 1 1/2 بوصه"],
  ["مفصلة 4 بوصة x5", "مفصله 4 بوصه ×5"],
  ["pipe 2 inch X12 feet", "pipe 2 inch X12 feet"],
])("%p is prepared as %p", (text, prepared) => {
  // Compares whole strings, so blanks and marks are pinned, too: in «الصنف:كوع:10» a blank goes
  // behind the first colon and none behind the second.
  expect(prepareText(text)).toBe(prepared);
});

// Each row holds the text, then quantity, unit, phrase and notes. A null quantity comes with
// no_qty, though the unit may still be known, as in «خمسة وعشرين حبة كوع». Where two numbers
// compete, as in "2 cable ties 100 pcs", neither is taken and both stay in the phrase. A question
// makes a leading number doubtful: «10 كوع بكم» has no quantity, since 10 may be a size. In «ابغى
// 10 كوع بكم» the need in front keeps withoutAsking from calling it a question, and the quantity
// is 10.
test.each([
  // Where the quantity stands.
  ["10 كرتون مسامير", 10, "carton", "مسامير", []],
  ["خمس حبات مسامير", 5, "pc", "مسامير", ["number_word"]],
  ["ابغي عرض سعر 10 كوع", 10, null, "كوع", []],
  ["ماسوره 4 بوصه 6 متر", 6, "m", "ماسوره 4 بوصه", ["qty_at_end"]],
  ["ماسوره بطول 6 متر قطر 110 مم", 6, "m", "ماسوره قطر 110 مم", ["qty_at_end"]],
  ["اسمنت 50 كيلو", null, null, "اسمنت 50 كيلو", ["no_qty"]],
  // Metres may be the length of what is counted behind them.
  ["ماسورة ضغط 110 مم 3 متر 20 حبة", 20, "pc", "ماسوره ضغط 110 مم 3 متر", ["qty_at_end"]],
  ["سلك 2.5 مم 100 متر 5 لفات", 5, "roll", "سلك 2.5 مم2 100 متر", ["qty_at_end"]],
  ["مسامير 3 كرتون 10 حبة", 3, "carton", "مسامير 10 حبه", ["qty_at_end"]],
  // Words for more than ten.
  ["خمسة وعشرين حبة كوع", null, "pc", "كوع", ["no_qty"]],
  ["ثلاث مية و خمسين كوع", null, null, "كوع", ["no_qty"]],
  ["ستة عشر الف وخمسمية كوع", null, null, "كوع", ["no_qty"]],
  ["3 آلاف: بلوك", null, null, "بلوك", ["no_qty"]],
  ["خمسة وعشرين توصيلة", null, null, "توصيله", ["no_qty"]],
  ["خمس وصلات", 5, null, "وصلات", ["number_word"]],
  ["واحد ثلاث فاز قاطع", 1, null, "ثلاث فاز قاطع", ["number_word"]],
  ["ثلاثة ونص طن حديد", 3.5, "ton", "حديد", []],
  ["3 طن ونص حديد", 3.5, "ton", "حديد", []],
  ["3 أطنان ونص حديد", 3.5, "ton", "حديد", []],
  ["طنين ونص حديد", 2.5, "ton", "حديد", []],
  // Signs hide no word that they touch.
  ["-طنين ونص حديد", 2.5, "ton", "حديد", []],
  ["-3 طن ونص حديد 12", 3.5, "ton", "حديد 12", []],
  ["3 طن, ونص حديد", 3.5, "ton", "حديد", []],
  ["حديد الكمية:3 طن ونص", 3.5, "ton", "حديد", ["qty_at_end"]],
  ["محبس كرة (1 بوصة ونص) 10 حبات", 10, "pc", "محبس كره (1.5 بوصه)", ["qty_at_end"]],
  ["كوع 4 بوصة حبتين؟", 2, "pc", "كوع 4 بوصه", ["qty_at_end"]],
  ["لفتين وربع سلك", 2.25, "roll", "سلك", []],
  ["سلم مترين ونص", 2.5, "m", "سلم", ["qty_at_end"]],
  ["كوع 5 حبة ونص درزن تي", null, null, "كوع 5 حبه ونص درزن تي", ["no_qty"]],
  ["خمسة عشر ونص متر سلك", null, null, "ونص متر سلك", ["no_qty"]],
  ["سلك مية و خمسة وربع متر", null, null, "سلك ميه و خمسه وربع متر", ["no_qty"]],
  // Words for a quantity behind the name.
  ["اسمنت ابيض خمسة اكياس", 5, "bag", "اسمنت ابيض", ["qty_at_end"]],
  ["كوع 4 بوصة عدد ثلاثة", 3, "pc", "كوع 4 بوصه", ["qty_at_end"]],
  ["خزان 2000 لتر حبة واحدة", 1, "pc", "خزان 2000 لتر", ["qty_at_end"]],
  ["خزان 2000 لتر حبة وحدة", 1, "pc", "خزان 2000 لتر", ["qty_at_end"]],
  ["5 حبة وحدة انارة", 5, "pc", "وحده اناره", []],
  ["سلك 4 مم عشرين لفة", 20, "roll", "سلك 4 مم2", ["qty_at_end"]],
  ["كوع مية عشرين حبة", null, null, "كوع ميه عشرين حبه", ["no_qty"]],
  ["كوع خمسة عشر حبة", null, null, "كوع خمسه عشر حبه", ["no_qty"]],
  ["كوع عدد خمسة وعشرين", null, null, "كوع عدد خمسه وعشرين", ["no_qty"]],
  ["مفتاح اتجاه واحد كرتون", null, null, "مفتاح اتجاه واحد كرتون", ["no_qty"]],
  ["كرسي قطعة واحدة", null, null, "كرسي قطعه واحده", ["no_qty"]],
  ["طقم عدة خمس علب", null, "set", "عده خمس علب", ["no_qty"]],
  // Thousands.
  ["1,500 حبه كوع", 1500, "pc", "كوع", []],
  ["خزان 2,000 لتر", null, null, "خزان 2000 لتر", ["no_qty"]],
  // Marks of a list.
  ["10 - كرتون مسامير", 10, "carton", "مسامير", []],
  ["- 10 كوع", 10, null, "كوع", []],
  ["•10) كوع", 10, null, "كوع", []],
  // «عدد» counts.
  ["عدد 10 كوع", 10, "pc", "كوع", []],
  ["كوع 4 بوصه عدد 10", 10, "pc", "كوع 4 بوصه", ["qty_at_end"]],
  ["ماسوره 4 بوصه 6 متر عدد 10 حبه", 10, "pc", "ماسوره 4 بوصه 6 متر", ["qty_at_end"]],
  ["كيس اسمنت عدد 10", 10, "bag", "اسمنت", ["qty_at_end"]],
  // A size in front is no quantity.
  ["4 Inch elbow", null, null, "4 inch elbow", ["no_qty"]],
  ["بوصتين محبس", null, null, "2 بوصه محبس", ["no_qty"]],
  ["2 كيلو واط سخان", null, null, "2 كيلو واط سخان", ["no_qty"]],
  ["2 كيلو مسامير", 2, "kg", "مسامير", []],
  ["3 طبليات اسمنت", null, null, "3 طبليات اسمنت", ["no_qty"]],
  ["4 بوصه كوع 10 حبه", 10, "pc", "4 بوصه كوع", ["qty_at_end"]],
  ["4” elbow", null, null, "4 inch elbow", ["no_qty"]],
  ["2 way switch 10 pcs", 10, "pc", "2 way switch", ["qty_at_end"]],
  ["2.5 سلك", null, null, "2.5 سلك", ["no_qty"]],
  ["24-port switch", null, null, "24 -port switch", ["no_qty"]],
  ["90 deg elbow", null, null, "90 deg elbow", ["no_qty"]],
  ["10 AWG cable 100 m", 100, "m", "10 AWG cable", ["qty_at_end"]],
  // Such words also tell of a delivery.
  ["توصيلة كهرباء", null, null, "توصيله كهرباء", ["no_qty"]],
  ["علبة توصيل 10*10", null, "box", "توصيل 10x10", ["no_qty"]],
  // Either of two numbers may be the quantity.
  ["2 cable ties 100 pcs", null, null, "2 cable ties 100 pcs", ["no_qty"]],
  ["45 elbow 4 inch x6 pcs", null, null, "45 elbow 4 inch ×6 pcs", ["no_qty"]],
  ["1- كوع 4 بوصة (×6)", null, null, "1 - كوع 4 بوصه (×6 )", ["no_qty"]],
  ["2 كرتون مسامير 3 بوصة ×100", 2, "carton", "مسامير 3 بوصه ×100", []],
  ["10 ماسورة 4 بوصة ×6 متر", 10, null, "ماسوره 4 بوصه ×6 متر", []],
  ['2 1/2" valve', null, null, "2 1/2 inch valve", ["no_qty"]],
  ['2 1/2" valve 5 pcs', 5, "pc", "2 1/2 inch valve", ["qty_at_end"]],
  ["1.000 حبة كوع", null, null, "1.000 حبه كوع", ["no_qty"]],
  ["1 150 متر كابل", null, null, "1 150 متر كابل", ["no_qty"]],
  ["كابل 150 مط 10", null, null, "كابل 150 مط 10", ["no_qty"]],
  ["كابل 4x10 مط 150", 150, "m", "كابل 4x10", ["qty_at_end"]],
  ["1 عدد 6 حبة كوع", null, null, "1 عدد 6 حبه كوع", ["no_qty"]],
  ["2- عدد 6 كوع", null, null, "2 - عدد 6 كوع", ["no_qty"]],
  ["12.00 Nos elbow", 12, "pc", "elbow", []],
  // "Pair" and "length" count behind a number, but not between two.
  ["gloves 5 pair", 5, "pack", "gloves", ["qty_at_end"]],
  ["5 length pipe", 5, "pc", "pipe", []],
  ["cable 4 pair 100 m", 100, "m", "cable 4 pair", ["qty_at_end"]],
  ["100 m 4 pair cable", 100, "m", "4 pair cable", []],
  ["rebar 12 length 6 m", 6, "m", "rebar 12", ["qty_at_end"]],
  ["pipe 110 mm length 6", null, null, "pipe 110 mm length 6", ["no_qty"]],
  ["thinner 6 tins", 6, "box", "thinner", ["qty_at_end"]],
  ["3 درام عازل", 3, "bucket", "عازل", []],
  ["5 كيلو جرام مسامير", 5, "kg", "مسامير", []],
  ["2.5 حبات تي", null, null, "2.5 حبات تي", ["no_qty"]],
  ["gloves 50 pcs 3 boxes", null, null, "gloves 50 pcs 3 boxes", ["no_qty"]],
  ["كوع 2 حبة 3 حبات", null, null, "كوع 2 حبه 3 حبات", ["no_qty"]],
  ["كوع 10 الى 12 حبة", null, null, "كوع 10 الي 12 حبه", ["no_qty"]],
  ["20-25 كيس اسمنت", null, null, "20 -25 كيس اسمنت", ["no_qty"]],
  ["20~25 كيس اسمنت", null, null, "20 ~25 كيس اسمنت", ["no_qty"]],
  ["1- 50-60 كيس اسمنت", null, null, "1 - 50 -60 كيس اسمنت", ["no_qty"]],
  ["اسمنت الكمية: 20-25 كيس", null, null, "اسمنت الكميه 20 -25 كيس", ["no_qty"]],
  ["عدد 20 الى 25 حبة كوع", null, null, "عدد 20 الي 25 حبه كوع", ["no_qty"]],
  ["اسمنت عدد 10 - 50 كيلو", 10, "pc", "اسمنت 50 كيلو", ["qty_at_end"]],
  // Parts of a piece or roll behind a name are a size.
  ["صاروخ 4.5 حبه", null, null, "صاروخ 4.5 حبه", ["no_qty"]],
  ["سلك احمر 2.5 لفة", null, null, "سلك احمر 2.5 لفه", ["no_qty"]],
  ["ماسورة 6 متر (40)", null, null, "ماسوره 6 متر (40 )", ["no_qty"]],
  ["pole 9m (LT line) 42", null, null, "pole 9 m (LT line) 42", ["no_qty"]],
  ["6 m long pipe", null, null, "6 m long pipe", ["no_qty"]],
  ["10245 كوع", null, null, "10245 كوع", ["no_qty"]],
  // A word or a mark names the quantity.
  ["كوع 110 عدد:40", 40, "pc", "كوع 110", ["qty_at_end"]],
  ["كوع 110 -40 حبة", 40, "pc", "كوع 110", ["qty_at_end"]],
  ["elbow 32mm-15 pcs", 15, "pc", "elbow 32 mm", ["qty_at_end"]],
  ["كوع 110 10-12 حبة", null, null, "كوع 110 10 -12 حبه", ["no_qty"]],
  ["كوع 110 (40 حبة)", 40, "pc", "كوع 110", ["qty_at_end"]],
  ["كوع 110 (الكمية: 6)", 6, null, "كوع 110", ["qty_at_end"]],
  ["الكمية: 10 كوع", 10, null, "كوع", []],
  ["كوع 110: 6", 6, null, "كوع 110", ["qty_at_end"]],
  ["خلاط x6 = 210 ريال", 6, null, "خلاط", ["qty_at_end"]],
  ["محبس زاوية نص x3", 3, null, "محبس زاويه نص", ["qty_at_end"]],
  ["محبس زاوية نص ×3", 3, null, "محبس زاويه نص", ["qty_at_end"]],
  ["pipe 19 mm x 10", null, null, "pipe 19 mm x 10", ["no_qty"]],
  ["كوع 25 مم ×10 = 50 ريال", 10, null, "كوع 25 مم", ["qty_at_end"]],
  ["خزان 1000 لتر × 2 = 900 ريال", 2, null, "خزان 1000 لتر", ["qty_at_end"]],
  ["helmet - 25 pcs @ 12", 25, "pc", "helmet", ["qty_at_end"]],
  ["اسمنت 20 كيس بسعر 28", 20, "bag", "اسمنت", ["qty_at_end"]],
  ["جرس 2 حبة", 2, "pc", "جرس", ["qty_at_end"]],
  ["elbow qty 10 SR 35", 10, null, "elbow", ["qty_at_end"]],
  ["valve 35 SR 3/4 inch 5 pcs", 5, "pc", "valve 3/4 inch", ["qty_at_end"]],
  ["gloves 5 box SAR 20", 5, "box", "gloves", ["qty_at_end"]],
  ["10+2 كوع", 10, null, "2 كوع", []],
  // Emoji are blanks, and a stop at the end is none of the item's. A cross may stand for an "x", and "™" belongs to a name.
  ["🔹19 ماسورة PPR 25 مم 4 متر", 19, null, "ماسوره PPR 25 مم 4 متر", []],
  ["شاكوش➡️عدد 3 👷🏽‍♂️🇸🇦", 3, "pc", "شاكوش", ["qty_at_end"]],
  ["شاكوش👉🏿كبير🇸🇦عدد 3", 3, "pc", "شاكوش كبير", ["qty_at_end"]],
  ["Door lock qty 5.", 5, null, "Door lock", ["qty_at_end"]],
  ["محبس زاوية نص بوصة…", null, null, "محبس زاويه 0.5 بوصه", ["no_qty"]],
  ["باب 90✖210", null, null, "باب 90 ✖210", ["no_qty"]],
  ["5 SafeTape™", 5, null, "SafeTapeTM", []],
  ["كابل متر عدد 40", 40, "m", "كابل", ["qty_at_end"]],
  ["خلاط 60 سم - 35 ريال × 6 = 210 ريال", 6, null, "خلاط 60 سم", ["qty_at_end"]],
  ["2 نقاص 25 50", 2, null, "نقاص 25 50", []],
  // An item that is named by its pack.
  ["لفة سلك 2.5 ملي 2 حبة", 2, "roll", "سلك 2.5 مم2", ["qty_at_end"]],
  ["كرتون مسامير 100 حبة", null, "carton", "مسامير 100 حبه", ["no_qty"]],
  // Sheets and bars are pieces, and may be what the item is called.
  ["10 لوح حديد 3 مم", 10, "pc", "لوح حديد 3 مم", []],
  ["جبس بورد - خمسة الواح", 5, "pc", "جبس بورد الواح", ["qty_at_end"]],
  ["gypsum board 40 sheets", 40, "pc", "gypsum board sheets", ["qty_at_end"]],
  ["stainless 304 sheets", null, null, "stainless 304 sheets", ["no_qty"]],
  ["need 304 stainless sheets", null, null, "304 stainless sheets", ["no_qty"]],
  ["GI 1.2 sheets", null, null, "GI 1.2 sheets", ["no_qty"]],
  ["rebar 12 mm 100 bars", 100, "pc", "rebar 12 mm", ["qty_at_end"]],
  ["pressure gauge 10 bars", null, null, "pressure gauge 10 bars", ["no_qty"]],
  // A set of many pieces.
  ["need 108 pcs tool set", null, null, "108 pcs tool set", ["no_qty"]],
  ["108 pcs tool set 2 nos", 2, "pc", "108 pcs tool set", ["qty_at_end"]],
  ["5 pcs shower set", 5, "pc", "shower set", []],
  // English number words.
  ["need two pumps", 2, null, "pumps", []],
  ["cement twenty bags", 20, "bag", "cement", ["qty_at_end"]],
  ["two sides tape", null, null, "two sides tape", ["no_qty"]],
  ["two door cabinet", null, null, "two door cabinet", ["no_qty"]],
  ["twenty five bags cement", null, null, "twenty five bags cement", ["no_qty"]],
  // Other words for metres and pieces.
  ["حبتين كوع", 2, "pc", "كوع", []],
  ["عايز 3 سطول دهان", 3, "bucket", "دهان", []],
  ["50 kgs nails", 50, "kg", "nails", []],
  ["10 Nos. elbow", 10, "pc", "elbow", []],
  ["split AC 1.5 ton (3 units)", 3, "pc", "split AC 1.5 ton", ["qty_at_end"]],
  ["Kitchen Units 600", null, null, "Kitchen Units 600", ["no_qty"]],
  ["kitchen units qty 10", 10, null, "kitchen units", ["qty_at_end"]],
  ["30 م.ط سلك", 30, "m", "سلك", []],
  ["سلك 4 مم 30 متر طولي", 30, "m", "سلك 4 مم2", ["qty_at_end"]],
  ["100 كابل 4x10 متر", 100, "m", "كابل 4x10", []],
  ["دهان بلاستيك مط", null, null, "دهان بلاستيك مط", ["no_qty"]],
  ["4 sqm wire", null, null, "4 مم2 wire", ["no_qty"]],
  // Words of asking around an item.
  ["What is the price of 10 pcs elbow", 10, "pc", "elbow", []],
  ["is valve 1/2 in stock?", null, null, "valve 1/2", ["no_qty"]],
  ["can we have 10 pcs elbow", 10, "pc", "elbow", []],
  ["elbow 10 pcs, how much sir", 10, "pc", "elbow", ["qty_at_end"]],
  ["مساء الخير وش سعر كوع لو سمحت", null, null, "كوع", ["no_qty"]],
  ["نرجو تزويدنا بسعر 10 حبات كوع", 10, "pc", "كوع", []],
  ["يا غالي كوع متوفر؟", null, null, "كوع", ["no_qty"]],
  ["good morning sir, elbow 10 pcs with delivery", 10, "pc", "elbow", ["qty_at_end"]],
  ["Dear Khalid, need 5 pcs elbow", 5, "pc", "elbow", []],
  ["Hi Ahmed Ali, elbow please 5 pcs", 5, "pc", "elbow", ["qty_at_end"]],
  ["hi need elbow, white 5 pcs", 5, "pc", "elbow, white", ["qty_at_end"]],
  ["hi elbow, white 5 pcs", 5, "pc", "elbow, white", ["qty_at_end"]],
  ["hi rebar, 16 mm 5 pcs", 5, "pc", "rebar, 16 mm", ["qty_at_end"]],
  ["2 coils cable", 2, "roll", "cable", []],
  ["red wire 5 coil", 5, "roll", "red wire", ["qty_at_end"]],
  ["hello paint, white 5 buckets", 5, "bucket", "paint, white", ["qty_at_end"]],
  ["hello elbow white, 5 pcs", 5, "pc", "elbow white,", ["qty_at_end"]],
  ["dear any 110 elbow", null, null, "110 elbow", ["no_qty"]],
  ["elbow thanks 10 pcs", 10, "pc", "elbow", ["qty_at_end"]],
  ["ابو محمد عندكم كوع", null, null, "كوع", ["no_qty"]],
  ["خلاط كم سعره يا ابو محمد", null, null, "خلاط", ["no_qty"]],
  ["as discussed, we need 5 pcs elbow", 5, "pc", "elbow", []],
  ["مرحبا اخوي محمد ابغى 4 كوع", 4, null, "كوع", []],
  ["the customer wants 6 elbows", 6, null, "elbows", []],
  // In front of «ابغى 5» may stand the item or another.
  ["gypsum board need 50 pcs fire rated", 50, "pc", "gypsum board need fire rated", ["qty_at_end"]],
  ["سلك احمر ابغى 5 لفات 4 ملي", null, null, "سلك احمر ابغي 5 لفات 4 مم2", ["no_qty"]],
  ["cement I need 10 bags for the villa", 10, "bag", "cement I need for the villa", ["qty_at_end"]],
  ["دهان اسود وابغى 5 فرش", null, null, "دهان اسود وابغي 5 فرش", ["no_qty"]],
  ["hello cement need 50 bags Dammam", 50, "bag", "cement need Dammam", ["qty_at_end"]],
  ["السلام عليكم سقالات انا ابغى 10 حبات مجلفن", 10, "pc", "سقالات انا ابغي مجلفن", ["qty_at_end"]],
  ["السلام عليكم معك محمد من شركة النور نحتاج 10 كيس اسمنت", 10, "bag", "اسمنت", []],
  ["انا حنفي محتاج 10 كيس اسمنت", 10, "bag", "اسمنت", []],
  ["السلام عليكم اسمنت ابغى 10 كيس مقاوم", 10, "bag", "اسمنت ابغي مقاوم", ["qty_at_end"]],
  ["we don't need 5 elbows", null, null, "we don't need 5 elbows", ["no_qty"]],
  // Next to the item such words are part of it.
  ["خلاط ابو يد بكم", null, null, "خلاط ابو يد", ["no_qty"]],
  ["ابو فاس 10 حبات", 10, "pc", "ابو فاس", ["qty_at_end"]],
  ["ابو 4 بوصة كوع 5 حبات", 5, "pc", "ابو 4 بوصه كوع", ["qty_at_end"]],
  ["هاي باي 6 حبات بكم", 6, "pc", "هاي باي", ["qty_at_end"]],
  ["need US plug", null, null, "US plug", ["no_qty"]],
  ["add on block 5 pcs", 5, "pc", "add on block", ["qty_at_end"]],
  ["need I beam", null, null, "I beam", ["no_qty"]],
  ["هل عندكم وش بلاعة", null, null, "وش بلاعه", ["no_qty"]],
  ["وصلة لي بكم", null, null, "وصله لي", ["no_qty"]],
  ["how much is stock pot", null, null, "stock pot", ["no_qty"]],
  ["Can (4 pcs) 35 SR", 4, "pc", "Can", ["qty_at_end"]],
  ["we need price tag 5 pcs", 5, "pc", "price tag", ["qty_at_end"]],
  ["Brother printer price", null, null, "Brother printer", ["no_qty"]],
  ["بطاقة شكرا", null, null, "بطاقه شكرا", ["no_qty"]],
  // Who asks for a price may begin with a size.
  ["price for 316 sheet", null, null, "316 sheet", ["no_qty"]],
  ["هل عندكم 45 كوع", null, null, "45 كوع", ["no_qty"]],
  ["need a 90 elbow", null, null, "90 elbow", ["no_qty"]],
  ["10 كوع بكم", null, null, "10 كوع", ["no_qty"]],
  ["ابغى 10 كوع بكم", 10, null, "كوع", []],
  ["how much is cable 100 m", null, null, "cable 100 m", ["no_qty"]],
  ["316 sheet price", null, null, "316 sheet", ["no_qty"]],
  ["price for 2 piece closet", null, null, "2 piece closet", ["no_qty"]],
  ["price of 6 pcs tool kit", null, null, "6 pcs tool kit", ["no_qty"]],
  ["socket set 12 pcs price", null, null, "socket set 12 pcs", ["no_qty"]],
  ["كرسي قطعتين بكم", null, null, "كرسي 2 قطعه", ["no_qty"]],
  // In doubt, and where nobody asks, all words stay.
  ["we have 10 pcs elbow", 10, "pc", "we have elbow", ["qty_at_end"]],
  ["elbow not available", null, null, "elbow not available", ["no_qty"]],
  [`${"9".repeat(400)} كوع`, null, null, `${"9".repeat(400)} كوع`, ["no_qty"]],
])("%p asks for %p %p of %p", (text, qty, unit, phrase, notes) => {
  // The fields named here must match and others, such as anyOf, are ignored. The list of notes has
  // to match in full, so [] demands that there are none. raw is the text as it came in, while
  // phrase has the prepared spelling. The last row guards against overflow: 400 nines are more
  // than a JavaScript number can hold, and the digits have to stay in the phrase instead of
  // becoming a quantity. "108 pcs tool set" and "5 pcs shower set" differ by the limit in
  // startsWithParts, where only a count above 10 may be the parts of one set.
  expect(read(text)).toMatchObject({ raw: text, qty, unit, phrase, notes });
});

// Nothing here names goods together with a usable amount. A bare number, a bare unit and a mere
// greeting leave no name, and a zero asks for nothing even next to «كوع». From «ابغى 10 حبات»
// withoutAsking takes the need, and what is left is an amount without an item. Terms of payment,
// delivery, addresses and phone numbers are refused although some hold numbers: the 20 metres in
// «العنوان شارع 20 متر» are no order.
test.each([
  ...["", "السلام عليكم", "10", "متر", "- -", "ابغي", "0 كوع", "كوع عدد 0"],
  ...["السلام عليكم محمد", "Please quote below:", "كم السعر؟", "ابغى 10 حبات"],
  ...[
    "Payment 30 days",
    "Delivery to Dammam",
    "الدفع كاش",
    "العنوان شارع 20 متر",
    "الجوال 0551234567",
    "Best regards, Ahmed",
  ],
])("%p asks for no item", (text) => {
  // The answer is null and not an item with an empty phrase or a quantity of 0, so whoever calls
  // parseLine has to expect it.
  expect(read(text)).toBeNull();
});

// The counterpart of the rows above, where words of delivery or an address make a line ask for
// nothing. Metres don't outweigh such words in «العنوان شارع 20 متر», but a count of pieces does
// here.
test("terms of payment or delivery with a selling unit ask for something", () => {
  // The amount leaves the phrase, but the words that sound like delivery stay, since they are the
  // name of the item.
  expect(read("Location map 5 pcs")).toMatchObject({ qty: 5, unit: "pc", phrase: "Location map" });
});

// A name may look like a range of numbers or like thanks. The predicate in the fifth argument
// overrules such looks, and the calls without it show what happens otherwise.
test("a known text is an item whatever it looks like, and keeps its spelling", () => {
  // Accepts the exact spelling and nothing else. Preparation would part the numbers, as it makes
  // "20 -25" of "20-25" in the table above, so the predicate has to be asked with the spelling as
  // written.
  const known = (text: string) => text === "10-45" || text === "شكرا";
  // The predicate refuses a text with blanks around it, so they have to be gone before it is
  // asked. Neither 10 nor 45 may become the quantity of a known text.
  expect(parseLine(" 10-45 ", 1, null, 1, known)).toMatchObject({ phrase: "10-45", qty: null });
  // No predicate is given, so "10-45" is no name, and a quantity of three with nothing to count
  // gives null.
  expect(parseLine("3 10-45", 1, null)).toBeNull();
  // The whole text isn't known, only what stands behind the number. So the predicate has to be
  // asked for the rest as well, once «خمس» has been read as 5.
  expect(parseLine("خمس شكرا", 1, null, 1, known)).toMatchObject({ phrase: "شكرا", qty: 5 });
});

// Order matters to compound names: «محبس زاويه» is one canonical word, but «زاويه محبس» stays two.
// Sizes, their labels and degrees drop out, so «مواسير بطول 6 م قطر 110 مم» leaves «ماسوره» alone.
// «درجه» drops out as a unit behind 45, but stays in «درجه اولي», where it tells a grade. The last
// row holds a trap of the language: plain objects inherit a property called constructor, so a
// lookup in one would find a function for this word. It has to come back as itself.
test.each([
  ["محبس زاويه", ["محبس_زاويه"]],
  ["زاويه محبس", ["زاويه", "محبس"]],
  ["شريط glue كهرباء", ["شطرطون"]],
  ["elbow 90 deg. 45 درجه", ["كوع"]],
  ["بلاط 60x60 درجه اولي", ["بلاط", "درجه", "اولي"]],
  ["مواسير بطول 6 م قطر 110 مم", ["ماسوره"]],
  ["5 constructor", ["constructor"]],
])("%p is named by %p", (text, canons) => {
  // The canons are compared in the order of the text, and a token too many fails just as a missing
  // one does.
  expect(canonicalTokens(text).map(({ canon }) => canon)).toEqual(canons);
});

// Lengths are strings in millimetres, whatever the unit in the text: 6 m give 6 × 1000 = 6000, and
// 10 ft give 10 × 304.8 = 3048. The length of a pipe has a class of its own, so the 110 mm of a
// diameter stay in len and don't mix with it. A number without a unit gets its meaning from the
// item: 45 is an angle for «كوع», but tells nothing about «ماسوره» and gives no spec at all.
test.each([
  ["ماسوره بطول 6 م قطر 110 مم", { len: ["110"], pipe_length: ["6000"] }],
  [
    "ماسوره ضغط 4 بوصه 10 ft للمطبخ",
    { inch: ["4"], pipe_length: ["3048"], pipe: ["pressure"], pipe_service: ["pressure"] },
  ],
  ["ماسوره صرف 4 inch length: 2 m", { inch: ["4"], pipe_length: ["2000"], pipe_service: ["drainage"] }],
  ["كوع 45 احمر بارد", { colour: ["red"], temperature: ["cold"], angle: ["45"] }],
  ["ماسوره 45", {}],
])("%p has the specs %p", (text, specs) => {
  // specsOfText needs the canonical words beside the text, since the same number means something
  // for one item and nothing for another.
  const canons = canonicalTokens(text).map(({ canon }) => canon);
  // The bare numbers are handed over separately, as the 45 of the elbow has no unit to be found
  // by. toEqual refuses further classes, so a row also tells which specs must not be read into its
  // text.
  expect(valuesOf(specsOfText(text, canons, bareNumbers(text)))).toEqual(specs);
});

// Degrees are left among the bare numbers, although «درجه» follows them, so an angle is found
// whether or not its unit is written.
test("numbers without a unit are bare, degrees among them", () => {
  // 10 belongs to its pieces and 4 to its inches, which leaves 45, 7 and 9 in the order of the
  // text. The word «ضغط» in front of the 9 doesn't claim it, because it is no unit.
  expect(bareNumbers("كوع 45 درجه 10 حبه 4 بوصه 7 ضغط 9")).toEqual([45, 7, 9]);
  // Slashes, brackets and a hash may touch a number without hiding it. A fraction without its zero
  // gives nothing, and above all no 5, which would be ten times too much.
  expect(bareNumbers("كوع /45/ (90) #8 .5")).toEqual([45, 90, 8]);
});

// anyOf names the classes of specs that have alternatives and not their values, so both sizes
// together give the one entry inch.
test("sizes joined by «او» are alternatives", () => {
  // Should parseLine return null, ?. gives undefined, which equals neither set, so the test fails
  // here instead of throwing.
  expect(read("كوع 1/2 بوصه او 3/4 بوصه")?.anyOf).toEqual(new Set(["inch"]));
  // Two sizes without «او» are no choice, as an item may have two of them. The set is then empty,
  // but it is there.
  expect(read("كوع 1/2 بوصه 3/4 بوصه")?.anyOf).toEqual(new Set());
});
