import { differentQuoteMeasure, packCheck, unitOf } from "../names/quote-units.ts";
import { parseLine } from "../reading/line.ts";
import { parseRequest } from "../reading/request.ts";
import { compareRequestSpecs } from "./compare-request-specs.ts";
import { catalogQuoteSpecs, prepareEntry } from "./entries.ts";
import { entryFinder } from "./entry-index.ts";
import { type MatchCandidate, matchStatus, rankEntries } from "./match.ts";
import { scoreEntry } from "./score-entry.ts";
import { sizeNumbers, sizePattern } from "./size-search.ts";

const item = (nameAr: string, unit: string | null = null, nameEn: string | null = null) =>
  prepareEntry({ nameAr, nameEn, unit });
const line = (text: string) => parseLine(text, 1, null)!;

test.each([
  ["10 حبه كوع 4 بوصه", "كوع ضغط 4 بوصه", "حبة", 0.95, "name unit size size_unconfirmed"],
  ["مسمار 10", "مسمار", null, 0.85, "name size_missing"],
  ["10 متر سلك", "سلك", "حبة", 0.75, "name unit_differs"],
  ["3 طن حديد 14 مم", "حديد 14 مم", "سيخ", 0.75, "name unit_differs size"],
  ["3 طن حديد 14 مم", "حديد 14 مم", "MT", 1, "name size"],
  ["10 علبه سلك", "سلك", "حبة", 1, "name"],
  ["500 حبه مسمار", "مسمار علبة 100 حبة", "علبة", 0.75, "name unit_differs"],
  ["كيبل", "سلك", null, 1, "synonym"],
  ["صمامات", "محبس", null, 1, "synonym"],
  ["كيبلات", "سلك", null, 1, "synonym"],
  ["بريكرات", "قاطع", null, 1, "synonym"],
  ["بلاطه", "بلاط", null, 0.75, "spelling"],
  // Half an inch is a pipe of 20 mm; «10x9» is «9x10»; 90 is an angle.
  ["كوع 1/2 بوصه", "كوع 20 مم", null, 0.816, "name size_missing size_unconfirmed"],
  ["بلاط 10x9 مم", "بلاط 9x10 مم", null, 1, "name size"],
  // The thickness is open on one side.
  ["ماسورة 25x4.2", "ماسورة 25 مم", null, 0.694, "name size_missing size_unconfirmed"],
  ["لوح 40×40", "لوح 40×40×4", null, 0.85, "name size size_missing"],
  ["كابل 3×2.5", "كابل 4×16 مم", null, 0.694, "name size_missing size_unconfirmed"],
  // Sides without a unit may be centimetres or millimetres, which a person confirms.
  ["بلايوود 18 مم 100×200 سم", "بلايوود 18 مم 100×200", null, 0.694, "name size_missing size_unconfirmed"],
  ["تيوب 40×40 مم 6 متر", "تيوب 40×40 6 متر", null, 0.694, "name size_missing size_unconfirmed"],
  ["كوع 90", "كوع قائم 5 بوصه", null, 0.864, "name size size_unconfirmed"],
  // The first word of neither is found in the other: (0.7 / 3 + 0.3 / 3) × 0.7 × 0.7.
  ["مغسله رخام", "حوض رخام", null, 0.163, "name"],
])("%p fits %p sold by %p with %p", (asked, name, unit, score, reasons) => {
  expect(scoreEntry(line(asked), item(name, unit))).toMatchObject({ score, reasons: reasons.split(" ") });
});

test.each([
  ["كوع 4 بوصه", "كوع 6 بوصه"],
  ["كوع 1/2 بوصه", "كوع 25 مم"],
  ["مسمار 10", "مسمار 10 سم"],
  ["نقاص 2x1 1/2", "نقاص 2x1"],
  ["لوح 400×400", "لوح 40×40"],
  ["تيوب 40×40 مم 6 متر", "تيوب 60×60 6 متر"],
  ["تيوب 40 مم 6 متر", "تيوب 3×4 6 متر"],
  ["كوع", "محبس"],
  ["كوع", "10 حبه"],
])("%p can't be %p", (asked, name) => {
  expect(scoreEntry(line(asked), item(name))).toBeNull();
});

test("of alternatives one is enough", () => {
  const specs = (inches: string[]) => new Map([["inch", new Set(inches)]]);
  expect(compareRequestSpecs(specs(["1", "2"]), specs(["2"])).compatible).toBe(false);
  expect(compareRequestSpecs(specs(["1", "2"]), specs(["2"]), new Set(["inch"]))).toEqual({
    compatible: true,
    shared: 1,
    missing: 0,
    unconfirmed: 0,
  });
  expect(scoreEntry(line("كوع 1/2 او 3/4 بوصه"), item("كوع 25 مم"))).not.toBeNull();
});

test("an entry is read from its English name when the Arabic one names nothing", () => {
  expect(item("10 حبه", "10 pcs", "Elbow 4 inch 90")).toMatchObject({
    tokens: [{ word: "elbow", canon: "كوع" }],
    nameWords: new Set(["كوع"]),
    numbers: [90, 4],
    unit: "pc",
  });
  expect([...catalogQuoteSpecs({ nameAr: "كوع 2 بوصه", nameEn: "elbow 4 inch 5 bar" })]).toEqual([
    ["inch", new Set(["2"])],
    ["bar", new Set(["5"])],
  ]);
});

test("a doubtful spelling ranks last, and a missing word of the name drops an entry", () => {
  const entries = [item("بلاطه كروم"), item("بلاط كروم جداري لامع"), item("بلاط"), item("بلاط كروم")];
  const ranked = rankEntries(line("بلاط كروم"), entries);
  expect(ranked.map(({ entry, needsNameReview }) => [entry.nameAr, needsNameReview])).toEqual([
    ["بلاط كروم", false],
    ["بلاط كروم جداري لامع", false],
    ["بلاطه كروم", true],
  ]);
  expect(rankEntries(line("بلاط كروم"), entries, 1)).toHaveLength(1);
});

const shop = [
  ...[
    "تي نقاص PPR 32×25",
    "كوع سن 25 مم × 1/2 بوصة",
    "ماسورة PPR 25×4.2",
    "كابل 3×6",
    "كابل 4×16 مم",
    "سلك 1×10 مم",
    "بلاط 60×60",
  ],
  ...[
    "سيفون حوض مطبخ",
    "خلاط دش",
    "خلاط مطبخ",
    "شطاف مع خرطوم",
    "شريط تفلون",
    "Pipe wrench",
    "Sink trap 2 inch",
    "Bracket for basin",
    "لمبة 9 واط",
    "دهان بيج غامق",
    "كوع فاتح 110 مم",
    "فيش مزدوج",
    "قاطع 20 امبير",
    "قاطع 63 امبير",
    "غراء",
    "White cement 50 kg",
    "كيلون باب",
    "كيلون باب خشب داخلي 70 مم",
    "بورسلين 60×120 سم",
    "كابل 4 مم 3 كور",
    "كابل ارضي 6 مم اصفر اخضر",
    "وصلة 110",
    "كوع PVC 75 مم 90 درجة",
    "بلايوود 18 مم",
    "حديد 12 مم",
    "لوح حديد 3 مم",
  ],
].map((name) => item(name));
shop.push(
  item("كشاف شمسي 20 واط", null, "Solar floodlight"),
  item("مقبض", null, "Door handle"),
  item("غراء ابيض", null, "White glue"),
  item("شحم سيليكون", null, "Silicone paste"),
);

test.each([
  // Who names one of two sizes may want another item.
  ["تي PPR 32 مم", null],
  ["تي نقاص PPR 25×32", "تي نقاص PPR 32×25"],
  ["كوع سن 25 مم", null],
  ["سلك 6 مم", null],
  ["كابل 4*16", "كابل 4×16 مم"],
  ["كابل 3*16", null],
  ["سلك 10 مم", "سلك 1×10 مم"],
  ["ماسورة PPR 25", "ماسورة PPR 25×4.2"],
  ["بلاط 60", "بلاط 60×60"],
  ["بورسلين 60×60 سم", null],
  // Each number stands for one, unless all of them are told again.
  ["كابل 4 مم 4 كور", null],
  ["كابل 4 مم 3 كور", "كابل 4 مم 3 كور"],
  ["وصلة 110 - Coupling 110", "وصلة 110"],
  ["كوع PVC 75 - Elbow 75", "كوع PVC 75 مم 90 درجة"],
  ["كابل ارضي 6 مم اصفر", null],
  ["كيلون", null],
  ["كيلون باب", "كيلون باب"],
  // A name that holds the word may be of another thing.
  ["حوض مطبخ", null],
  ["دش", null],
  ["خلاط للمطبخ", "خلاط مطبخ"],
  ["خلاط للمغسلة", null],
  ["خرطوم شطاف", null],
  ["غراء بلاط", null],
  ["تفلون", "شريط تفلون"],
  ["basin", null],
  ["trap 2 inch", "Sink trap 2 inch"],
  // Of an elbow «فاتح» is the angle.
  ["دهان بيج فاتح", null],
  ["كوع 110 مم", null],
  ["فيش", null],
  // Sheets and bars may be left out of the name, but iron comes in both.
  ["10 لوح بلايوود 18 مم", "بلايوود 18 مم"],
  ["10 لوح بلايوود", null],
  ["حديد 3 مم 10 لوح", "لوح حديد 3 مم"],
  ["10 لوح حديد 12 مم", null],
  // A number may leave its unit out, and a word may mean two things.
  ["قاطع 20", "قاطع 20 امبير"],
  ["cement", null],
  ["لمبات 9 واط", "لمبة 9 واط"],
  ["pipe wrenches", "Pipe wrench"],
  // English names are found beside Arabic ones.
  ["solar floodlight", "كشاف شمسي 20 واط"],
  ["solar floodlight 50 W", null],
  ["door", null],
  ["grease", null],
  // In an Arabic line an English word may name the thing, and both names may stand there.
  ["cable ارضي 6 مم اصفر اخضر", "كابل ارضي 6 مم اصفر اخضر"],
  ["Door handle مقبض", "مقبض"],
  ["white cement", "White cement 50 kg"],
  ["cement ابيض", "White cement 50 kg"],
  // Customers use words of their own, and some that say nothing.
  ["عكس بي في سي ابو 75 مم", "كوع PVC 75 مم 90 درجة"],
  ["غراء لونه ابيض", "غراء ابيض"],
  ["فيش دبل", "فيش مزدوج"],
])("who asks for %p gets %p, or is asked", (asked, name) => {
  const found = rankEntries(line(asked), shop);
  expect(matchStatus(found) === "matched" ? found[0]!.entry.nameAr : null).toBe(name);
});

test.each([
  // Who names a thing in full means no other whose name says more. How much a bag holds doesn't count.
  ["50 كيس اسمنت", "اسمنت 50 كجم", ["اسمنت ابيض 40 كجم", "اسمنت مقاوم 50 كجم"]],
  ["7 جبس بورد 12", "جبس بورد 12 مم", ["جبس بورد اخضر 12 مم"]],
  ["7 مسمار 2", "مسمار 2 بوصة", ["برغي خشب 2 بوصة", "برغي 2 بوصة"]],
  ["5 بلاط 60×60", "بلاط 60×60 سم", ["بلاط 60×60 سم بيج"]],
  // Each number tells one of the item's: the sides of a panel aren't its watts, though they tell all equal sides.
  ["10 بانل 60×60", null, ["بانل 60×60 60 واط", "بانل 60×60 48 واط"]],
  ["10 بانل 48 60×60", "بانل 60×60 48 واط", ["بانل 60×60 60 واط"]],
  ["10 بانل 60 60×60", "بانل 60×60 سم 60 واط", ["بانل 60×60 سم 48 واط"]],
  ["10 بلاط 60", "بلاط 60×60", ["بلاط 60×60 بيج"]],
  ["500 بلك 20×20×40", "بلك 20×20×40 سم", ["بلك 20×20×40 سم احمر"]],
  // Who sells only one size by the ton, or only one by the bar, may still be asked for another.
  ["3 طن حديد", null, ["حديد 8 مم | طن", "حديد 14 مم | سيخ"]],
  ["10 حبات حديد", null, ["حديد 8 مم | سيخ", "حديد 14 مم | طن"]],
  ["5 سيخ حديد 10 مم", null, ["حديد زاوية 10 مم"]],
  ["10 حديد 16 مم", null, ["سيخ تأريض حديد 16 مم"]],
  ["5 بنطة للحديد 10 مم", null, ["بنطة 10 مم", "بنطة للخشب 10 مم"]],
  ["18 ملي 20 لوح", null, ["لوح جبس 18 مم"]],
  // The usual size of boards is written in many ways, but wood of 4×8 may be a beam.
  ["10 جبس 120×240", "لوح جبس 4×8", []],
  ["10 plywood 18 mm 4x8 ft", "بلايوود 18 مم 122×244", ["بلايوود 12 مم 122×244"]],
  ["20 جبس 4×8", "لوح جبس 4×8", ["لوح جبس 4×10"]],
  ["10 صاج 2 مم 4×8", "لوح صاج 2 مم 4×8", ["لوح صاج 3 مم 4×8"]],
  ["5 بورسلان 120 في 240", "بورسلان 120×240 بيج", ["بورسلان 60×60 بيج"]],
  ["10 خشب 4×8", null, ["خشب 122×244"]],
  // Between blanks a cross joins two sides, and leads to no quantity.
  ["100 برغي 5 مم × 50", "برغي 5 مم × 50", ["برغي 4 مم × 40"]],
  ["10 نقاص 4 بوصة × 2", "نقاص 4×2 بوصة", ["نقاص 4×3 بوصة"]],
  ["20 anchor bolt 12 mm x 100", "Anchor bolt 12 mm x 100", ["Anchor bolt 10 mm x 100"]],
  // Of a sheet the thickness is enough, unless the firm has another that is as thick.
  ["10 لوح جبس 12 مم", "لوح جبس 12 مم 120×300", ["لوح جبس 15 مم 120×300"]],
  ["10 لوح جبس 12 مم", null, ["لوح جبس 12 مم 120×240", "لوح جبس 12 مم 120×300"]],
  ["10 mdf 18mm", null, ["MDF 18 mm 122x244", "MDF 18 mm 183x366"]],
  ["10 شبك 6 مم", null, ["شبك 6 مم 120×240", "شبك 6 مم 200×500"]],
  ["10 steel tube 2 mm", null, ["Steel tube 40x40 2 mm", "Steel tube 80x40 3 mm"]],
  ["10 plywood 18 mm", null, ["بلايوود 18 مم 122×244", "بلايوود بحري 18 مم"]],
  ["3 طن حديد 14 مم", "حديد 14 مم | طن", ["حديد 14 مم | سيخ"]],
  ["5 حبات سخان 50 لتر", "سخان 50 لتر | حبة", ["سخان | حبة"]],
  ["3 سخان سعة 50 لتر", "سخان 50 لتر", []],
  ["paint 18 L = 5", null, ["Paint 5 L", "Paint 18 L"]],
  ["3 شريط قياس 5 متر", null, ["شريط 5 متر"]],
  ["3 ليزر قياس 50 متر", null, ["ليزر خطوط 50 متر"]],
  ["5 gypsum board type X", "Gypsum board type X", ["Gypsum board"]],
  ["10 spot 7w", "Spot light 7 W", []],
  ["10 spotlight 7w", "Spot light 7 W", []],
  ["5 coil nails 3 inch", "Coil nails 3 inch", ["Nails 3 inch"]],
  ["5 coil contactor 220v", "Contactor coil 220 V", ["Contactor 220 V"]],
  // A «فيشه» may be a plug, and no socket.
  ["10 فيشة 13 امبير", null, ["مقبس 13 امبير"]],
  ["2 جالون تنر 3 لتر", "تنر 3 لتر | جالون", []],
  ["2 جالون تنر 3 لتر", null, ["تنر 3 لتر | سطل"]],
  ["2 gallons thinner 3 litre", "Thinner 3 litre | جالون", []],
  ["5 حبات كيلون باب", "كيلون باب | حبة", ["كيلون باب كامل | حبة"]],
  // Two that are told in full may both be meant.
  ["5 دهان ابيض", null, ["دهان ابيض | جالون", "دهان ابيض | سطل"]],
  ["10 معجون", null, ["معجون 20 كجم | كيس", "معجون 5 كجم | سطل"]],
  ["10 غطاء 60×60", null, ["غطاء 60×60 سم 12 طن", "غطاء زهر 60×60 سم 25 طن"]],
  // Where no name is told in full, any that fits may be meant, and a plain entry may have the size.
  ["100 blocks 20 cm", null, ["Black block 20 cm", "Red block 20 cm"]],
  ["5 كشاف", null, ["كشاف 2×20 واط", "كشاف شمسي 50 واط"]],
  ["50 كيس اسمنت 50 كيلو", null, ["اسمنت", "اسمنت مقاوم 50 كيلو"]],
  ["50 كيس اسمنت 50 كيلو", null, ["اسمنت", "اسمنت مقاوم 50 كيلو | كيس"]],
  ["5 سخان 50 لتر", null, ["سخان", "سخان غاز 50 لتر"]],
  ["5 سخان 50 لتر", "سخان غاز 50 لتر", ["سخان شمسي"]],
  // The plain item may be meant where the one of the right colour is of a special kind, not where it tells only its make.
  ["5 سيليكون اسود", "سيليكون اسود الماني", ["سيليكون"]],
  ["3 كرسي حمام ابيض", null, ["كرسي حمام", "كرسي حمام معلق ابيض"]],
  ["3 مغسلة بيضاء", null, ["مغسلة", "مغسلة رخام بيضاء"]],
  ["3 كابل اسود", null, ["كابل", "كابل مسلح اسود"]],
  [
    "50 متر كابل اسود",
    null,
    [...["كابل", "كابل مسلح اسود"], ...["سلك 4 مم اسود | لفة", "سلك 6 مم اسود | لفة"]],
  ],
  // The bare number of a block may be its centimetres.
  ["500 بلك 20", "بلك اسود 20 سم", ["بلك اسود 15 سم"]],
  ["500 بلكة 20", "بلك اسود 20 سم", ["بلك اسود 15 سم"]],
  ["500 blocks 20", "بلوك 20 سم", ["بلوك 15 سم"]],
  ["500 بلوكات اسود 20", "بلك اسود 20 سم", ["بلك اسود 15 سم"]],
  ["500 بلك 20", null, ["بلك اسود 20 سم", "بلك احمر 20 سم"]],
  ["5 chain block 1", null, ["Chain block 10 ton"]],
  // A form such as «شريط» may be left out in front of a Latin word, too, but not where other goods have that word.
  ["5 متر ليد", "شريط ليد | متر", ["لمبة ليد 12 واط | حبة"]],
  ["5 ليد", null, ["شريط ليد | متر", "لمبة ليد 12 واط | حبة"]],
  ["3 MDF", "لوح MDF", []],
  ["5 حبات دهان", null, ["دهان زيتي | جالون", "دهان ابيض | سطل"]],
  ["5 متر كابل", "كابل مسلح | متر", ["كابل مرن | لفة"]],
  // What fits less doesn't hide that either of two may be meant: two LED goods of 4 feet, two rolls of wire.
  ["5 LED 4FT", null, ["LED LIGHT 4FT", "LED BATTEN 4FT", "LED 100 WATT", "200 VOLT LED"]],
  [
    "5 rolls wire",
    null,
    ["wire 4 mm | لفة", "copper wire 2.5 mm | لفة", "wire 6 mm | متر", "wire 10 mm | متر"],
  ],
])("who asks for %p gets %p, or is asked, where the firm also has %p", (asked, name, others) => {
  const entries = [...others, ...(name ? [name] : [])].map((row) => item(...(row.split(" | ") as [string])));
  const found = rankEntries(line(asked), entries);
  expect(matchStatus(found) === "matched" ? found[0]!.entry.nameAr : null).toBe(
    name?.split(" | ")[0] ?? null,
  );
});

test.each([
  // What fits is offered first, also if it is sold by another unit or has only the Latin word of the line.
  [
    "50 متر سلك 2.5 مم احمر",
    "سلك 2.5 مم احمر | لفة",
    ["كابل مرن 2×2.5 مم | متر", "كابل مرن 3×2.5 مم | متر", "كابل مرن 4×2.5 مم | متر"],
  ],
  ["10 ليد 12 واط", "لمبة ليد 12 واط | حبة", ["شريط ليد | متر"]],
])("who asks for %p is offered %p before %p", (asked, best, others) => {
  const entries = [...others, best].map((row) => item(...(row.split(" | ") as [string])));
  expect(rankEntries(line(asked), entries)[0]?.entry.nameAr).toBe(best.split(" | ")[0]);
});

test.each([
  [
    "3 rolls cable 4x16 mm",
    ["cable | لفة", "cable 4x16 mm | متر", "armoured cable | لفة"],
    ["red cable | لفة"],
  ],
  // Only the last place is kept for another item that may be meant as well, and never the only one.
  ["5 rolls wire", ["wire 4 mm | لفة", "wire 6 mm | متر", "copper wire | لفة"], ["wire 9 mm | متر"]],
  ["5 rolls wire", ["wire 4 mm | لفة"], ["wire 6 mm | متر", "copper wire | لفة"]],
  [
    "100 متر سلك 2.5 مم احمر",
    ["سلك 2.5 مم احمر | لفة", "سلك شعر 2.5 مم احمر | لفة", "سلك مفرد 2.5 مم احمر | لفة"],
    ["كابل مرن 3×2.5 مم | متر"],
  ],
  ["5 حبات سلك", ["سلك شبك | حبة", "سلك 4 مم | لفة", "سلك 6 مم | لفة"], ["سلم | حبة"]],
  ["5 باب حديد 120", ["باب حديد 120×240 | حبة"], ["باب حديد 90×240 | حبة"]],
])("who asks for %p is offered %p, and not %p", (asked, names, others) => {
  const entries = [...names, ...others].map((row) => item(...(row.split(" | ") as [string])));
  const found = rankEntries(line(asked), entries, names.length);
  expect(found.map(({ entry }) => `${entry.nameAr} | ${entry.unit}`)).toEqual(names);
});

test.each([
  ["ماسورة يو بي في سي 110 مم", "ماسورة UPVC 110 مم"],
  ["ماسورة سي بي في سي 1 بوصة", "ماسورة CPVC 1 بوصة"],
  ["كوع بي في سي 75 مم", "كوع P.V.C 75 مم"],
  ["كوع بي بي آر 25 مم", "كوع PPR 25 مم"],
  ["خشب إم دي إف 18 مم", "خشب MDF 18 مم"],
  ["لمبات ليدات 12 واط", "لمبة LED 12 واط"],
])("%p and %p are one thing, whichever the firm writes and the customer asks for", (one, other) => {
  const alike = [item("ماسورة حديد 110 مم"), item("كوع حديد 75 مم"), item("خشب 18 مم"), item("لمبة 12 واط")];
  for (const [name, asked] of [[one, other] as const, [other, one] as const]) {
    const found = rankEntries(line(asked), [...alike, item(name)]);
    expect([found[0]?.entry.nameAr, matchStatus(found)]).toEqual([name, "matched"]);
  }
});

test.each([
  // The last number may be the quantity, but not where another is.
  ["كوع PVC 75 مم (12)", ["كوع PVC 75 مم 90 درجة"]],
  ["10 كوع PVC 75 مم 12", []],
  ["كوع PVC 50 مم 75", []],
  ["2 بلايوود 18 مم 100 حبه", ["بلايوود 18 مم"]],
  ["20 مم بلايوود", []],
  ["10 لوح بلايوود", ["بلايوود 18 مم"]],
  // A name may leave out that the thing is a usual one, and what it is for, but not a shade.
  ["10 لمبات عادية 9 واط", ["لمبة 9 واط"]],
  ["10 خلاط مطبخ للمطعم", ["خلاط مطبخ"]],
  ["دهان فاتح", []],
  // What a customer's word may mean is never settled, nor is a plural that changes the vowels.
  ["5 فيوز 20 امبير", ["قاطع 20 امبير"]],
  ["5 سيفون احواض مطبخ", ["سيفون حوض مطبخ"]],
])("who asks for %p is offered %p", (asked, names) => {
  const found = rankEntries(line(asked), shop);
  expect(found.map(({ entry }) => entry.nameAr)).toEqual(names);
  expect(matchStatus(found)).not.toBe("matched");
});

test.each([
  // Only those are offered that have the most of what the line tells.
  ["5 كوع 4 بوصة سعودي", ["كوع 4 بوصة", "كوع ضغط 4 بوصة"], ["كوع 3 بوصة", "كوع ضغط"]],
  ["5 كوع 4 بوصة سعودي", ["كوع PVC 110 مم"], ["كوع PVC 75 مم", "كوع PVC 50 مم", "كوع PVC 32 مم"]],
  [
    "5 نقاص PPR 32×25 سعودي",
    ["نقاص PPR 32×25 مم"],
    ["نقاص PPR 40×32 مم", "نقاص PPR 25×20 مم", "نقاص PPR 50×25 مم"],
  ],
  ["5 شاكوش سعودي", ["شاكوش", "شاكوش 2 كجم", "شاكوش نجار"], ["مطرقة"]],
  ["5 angle bar 50x50x5", ["Steel angle 50×50×5 mm"], ["Steel angle 40×40×4 mm", "Steel bar 12 mm"]],
  ["5 دهان ابيض سعودي", ["دهان ابيض 18 لتر"], ["دهان بيج 18 لتر", "دهان اسود 18 لتر", "دهان 18 لتر"]],
  ["5 xylo safety helmet", ["خوذة سلامة | حبة | Safety helmet"], ["حذاء سلامة | حبة | Safety shoes"]],
  ["5 مفتاح سيارة", ["مفتاح مفرد"], []],
  ["6 شطاف حمام", ["شطاف كروم", "شطاف ابيض"], ["خلاط كروم"]],
  ["5 mcb 32a schneider original made in france", ["MCB 32 A"], ["MCB 20 A"]],
  ["2 سخان 50 لتر سعودي اصلي ضمان سنتين تركيب توصيل", ["سخان 50 لتر"], ["سخان 80 لتر"]],
  // Without a quantity a line may be no order, or a number in it the quantity.
  ["مفتاح المستودع مع الحارس", [], ["مفتاح مفرد"]],
  ["كوع سعودي 25", ["كوع 4 بوصة"], []],
  // Another size is no such thing, nor is one that is only called nearly so.
  ["5 كوع 3 بوصة سعودي", [], ["كوع 4 بوصة", "كوع ضغط 4 بوصة"]],
  ["5 سلم سعودي", [], ["سلك"]],
  ["5 لوح جبس سعودي", [], ["لوح بلايوود"]],
  ["5 pipe wrench 4 inch", ["Pipe 4 inch"], ["Pipe 6 inch"]],
  // An item that has all words has another size, so the firm doesn't have the thing.
  ["5 مفصلة باب 3 بوصة", [], ["مفصلة باب 4 بوصة", "مفصلة 3 بوصة"]],
])("where no item fits, who asks for %p is offered %p, and not %p", (asked, names, others) => {
  const entries = [...others, ...names].map((row) => item(...(row.split(" | ") as [string])));
  const found = rankEntries(line(asked), entries);
  expect(found.map(({ entry }) => entry)).toEqual(entries.slice(others.length).map(({ entry }) => entry));
  expect(matchStatus(found)).toBe(names.length > 0 ? "ambiguous" : "none");
});

test.each([
  ["بلايوود - 18\nغراء - 3\nشريط تفلون - 5", ["ambiguous", "matched", "matched"]],
  ["بورسلين - 60\nغراء - 3\nشريط تفلون - 5", ["ambiguous", "matched", "matched"]],
  // Another line tells a size besides, so the numbers are quantities.
  ["بلايوود - 18\nغراء - 3\nكابل 3×6 - 5", ["matched", "matched", "matched"]],
])("in the list %p the lines are %p, since a number may be the item's size", (list, statuses) => {
  const { lines } = parseRequest(list);
  expect(lines.map((asked) => matchStatus(rankEntries(asked, shop)))).toEqual(statuses);
});

test("the finder leaves out nothing that ranking would keep", () => {
  const names = [
    ...["كوع ضغط 4 بوصه", "اكواع 4 بوصه", "محبس زاويه", "محبس كروي", "صمام 1 بوصه", "سلك احمر 4 مم"],
    ...["كيبل 4 مم", "بدرولو مضخه", "غطاس", "شريط لاصق كهرباء", "بلاطه", "بلاط ابيض"],
    ...["حديد تسليح 12 مم", "كشاف شمسي"],
  ];
  const others = [item("موديل 7", null, "valve brass"), item("كشاف", null, "floodlight")];
  const entries = [...names.map((name) => item(name)), ...others];
  const find = entryFinder(entries);
  const words = ["محبس", "احمر", "بيدرولو", "بلاط", "valve", "flodlight", "مضخه غطاس", "لا شيء"];
  const texts = [...names, ...words, "10 سيخ حديد 12", "كوع ضغط 4 بوصه 20", "محبس عادي للمطبخ"];
  // Where no item has all words, all things of the kind are ranked.
  texts.push(...[...names, ...words].flatMap((name) => [`5 ${name} سعودي`, `5 لوح ${name} xylo`]));
  texts.push("5 كشاف flodlight");
  for (const asked of texts.map(line)) {
    expect(rankEntries(asked, find(asked), 20)).toEqual(rankEntries(asked, entries, 20));
  }
  expect(find(line("كوع"))).toEqual(entries.slice(0, 2));
});

const candidate = (score: number, changes: Partial<MatchCandidate> = {}): MatchCandidate => ({
  entry: { nameAr: "" },
  score,
  reasons: ["name"],
  needsNameReview: false,
  needsPipeSpecReview: false,
  ...changes,
});

test.each([
  ["none", []],
  ["matched", [candidate(0.55)]],
  ["matched", [candidate(0.55, { reasons: ["name", "size", "size_unconfirmed"] })]],
  ["ambiguous", [candidate(0.54)]],
  ["matched", [candidate(0.65), candidate(0.57)]],
  ["ambiguous", [candidate(0.62), candidate(0.54)]],
  ["matched", [candidate(0.6), candidate(0.59, { needsNameReview: true })]],
  ["ambiguous", [candidate(0.6), candidate(0.6, { needsNameReview: true })]],
  ["ambiguous", [candidate(0.6), candidate(0.4), candidate(0.9, { needsNameReview: true })]],
  ["matched", [candidate(0.6), candidate(0.61, { needsNameReview: true, reasons: ["size_missing"] })]],
  ["matched", [candidate(0.6), candidate(0.59, { needsPipeSpecReview: true })]],
  ["ambiguous", [candidate(0.9, { reasons: ["synonym"] }), candidate(0.6)]],
  ["ambiguous", [candidate(0.9, { needsNameReview: true })]],
  ["ambiguous", [candidate(0.9, { reasons: ["name", "size_missing"] })]],
  ["ambiguous", [candidate(0.9, { reasons: ["name", "unit_differs"] })]],
] as const)("a line is %p with the candidates %j", (status, candidates) => {
  expect(matchStatus(candidates)).toBe(status);
});

test("units are read as the catalogue writes them, and compared by what they measure", () => {
  expect(["10 pcs", "بالكرتون / كَرتونة", "", null].map(unitOf)).toEqual(["pc", "carton", null, null]);
  expect(differentQuoteMeasure("kg", "ton")).toBe(true);
  expect(differentQuoteMeasure("box", "pc")).toBe(false);
  expect(differentQuoteMeasure(null, "pc")).toBe(false);
});

test("a dozen becomes pieces, other packs are left for a person to count", () => {
  expect(packCheck(3, "dozen", "pc")).toEqual({ qty: 36, unit: "pc", note: "dozen_pieces" });
  expect(packCheck(2, "carton", "pc")).toEqual({ qty: 2, unit: "carton", note: "pack_unit" });
  expect(packCheck(2, "carton", "carton")).toEqual({ qty: 2, unit: "carton", note: null });
  expect(packCheck(6, "pc", "carton")).toEqual({ qty: 6, unit: "pc", note: "pack_unit" });
  expect(packCheck(2, "carton", "box")).toEqual({ qty: 2, unit: "carton", note: "pack_unit" });
  expect(packCheck(2, "dozen", null)).toEqual({ qty: 2, unit: "dozen", note: "pack_unit" });
  expect(packCheck(6, "pc", "box")).toEqual({ qty: 6, unit: "pc", note: null });
});

test("sizes of a text are searched for in every way of writing them", () => {
  expect(sizeNumbers("كوع 1 1/2 بوصه 3x4 مم 3 0.75 9")).toEqual(["1 1/2", "3", "4", "0.75"]);
  const finds = (size: string, text: string) => new RegExp(sizePattern(size)!).test(text);
  expect(["2 بوصه", "2 1/2", "2.5", "12", "1/2"].filter((text) => finds("2", text))).toEqual(["2 بوصه"]);
  expect(["1.5", "1 1/2", "1-1/2", "11/2", "1.55"].filter((text) => finds("1.5", text))).toEqual([
    ...["1.5", "1 1/2", "1-1/2", "11/2"],
  ]);
  expect([finds("3/4", "0.75"), finds("1 1/2", "1.5"), finds("0.25", "1/4")]).toEqual([true, true, true]);
  expect(["x", "1/2/3", ".*", ""].map(sizePattern)).toEqual([null, null, null, null]);
});
