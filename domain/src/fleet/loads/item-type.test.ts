/*
 * Pins down which type a name gets, what its goods weigh and measure, and the key under which
 * items share a size. Names pass through `typeInput` and then the rule matching behind
 * `sizeTypeOf`, `typeFacts` and `similarityKey`. All rules compete in one index with the longest
 * phrases first, so a new phrase can change cases that seem unrelated to it.
 */
import { similarityKey, sizeTypeOf, typeFacts } from "./item-type.ts";
import { typeInput } from "./size-facts.ts";
import { says } from "./size-readers.ts";

/**
 * Puts names and categories into the folded form that the rules' words also have; raw text could
 * miss them.
 */
const named = (nameAr: string, category?: string) => typeInput({ nameAr, category });

// An Arabic match ends the search, so «مغسلة مع خلاط» stays a basin. After an English one the
// search goes on: "Door with lock" stops at "with", which is neither a phrase nor a descriptive
// word. Words before the first match are skipped, like the number in «1025 حديد 12 مم». «وصلات» is
// also tried as «وصل» and «وصله».
test.each([
  ["خلاط مغسلة", "mixer"],
  ["مغسلة مع خلاط", "basin"],
  ["خزان طرد", "cistern"],
  ["لي سخان", "flex_hose"],
  ["ماسورة جدارية نازل", "pipe"],
  ["ماسورة كهرباء", "conduit"],
  ["غراء بلاط", "sack"],
  ["جبس بورد", "board"],
  ["Gypsum board", "board"],
  ["حديد 12 مم", "profile"],
  ["علبة حديد", null],
  ["كيبل تاي 2.5×100", null],
  ["تيوب سيليكون", "chemical_small"],
  ["تيوب ليد 18 واط", null],
  ["Block board 18 mm", "board"],
  ["فرشة دهان", "hand_tool"],
  ["جلدة كرسي حمام", "fitting"],
  ["كرسي حمام افرنجي", "wc"],
  ["drill bit", "hand_tool"],
  ["PVC Pipe 4 Inch", "pipe"],
  ["Door lock", "hardware_small"],
  ["Nails wire", "fastener"],
  ["Pipe 4 inch with elbow", "pipe"],
  ["Angle grinder", "power_tool"],
  ["Porcelain basin", "basin"],
  ["Mixer حوض", "mixer"],
  ["HINGE DOOR", "hardware_small"],
  ["Door with lock", "door"],
  ["Wash basin 1 tap hole", "basin"],
  ["BIT DRILL", "hand_tool"],
  ["تعليقة روب", null],
  ["راوتر واي فاي", null],
  ["واي 4 بوصة", "fitting"],
  ["مين تي", "profile"],
  ["Cross tee", "profile"],
  ["Cross tee 110 mm", "fitting"],
  ["بي تراب", "floor_drain"],
  ["أنبوبة سيليكون", "chemical_small"],
  ["حجر قص", "hand_tool"],
  ["أنابيب 2 بوصة", "pipe"],
  ["كابلات", "cable"],
  ["وصلات", "fitting"],
  ["طلاء جدران", "bucket"],
  ["طلمبة ماء", "pump"],
  ["1025 حديد 12 مم", "profile"],
  ["Solvent cement", "chemical_small"],
  ["Shower glass door handles", "hardware_small"],
  ["ليد", null],
  ["", null],
])(
  "«%s» is of the type %s: the first word decides, in English the last beside it or the part, and there the longest phrase",
  (name, type) => {
    expect(sizeTypeOf(named(name))).toBe(type);
  },
);

// A rule may require or exclude categories, so one word can have several types or none. Part of
// the category's text is enough for a match.
test.each([
  ["مفتاح", undefined, null],
  ["مفتاح", "كهرباء", "switch_socket"],
  ["مفتاح", "عدد يدوية", "hand_tool"],
  ["كرسي", undefined, null],
  ["كرسي", "أدوات سباكة", "wc"],
  ["ماسورة", "الكهربائيات", "conduit"],
  ["كوع", "كهرباء", "electrical_small"],
  ["كوع", "سباكة", "fitting"],
  ["مولد", "عدد كهربائية", "power_tool"],
  ["Generator", "Electric Tools", "power_tool"],
  ["Socket", "Electrical", "switch_socket"],
  ["كمرة", "حديد", "profile"],
  ["كمرة", undefined, null],
  ["C channel 10 cm", undefined, "profile"],
  ["C channel", "جبس بورد", null],
  ["بلك", "عدد يدوية", "fastener"],
  ["بلك 20×20×40", "مواد بناء", null],
  ["مسمار", "مواد بناء", "fastener"],
  ["مرحاض", "أدوات صحية", "wc"],
  ["تراب", "مواد بناء", "sack"],
  ["تراب", "سباكة", "floor_drain"],
])("«%s» in the category %s is of the type %s", (name, category, type) => {
  expect(sizeTypeOf(named(name, category))).toBe(type);
});

test("a caller that knows a name in one form only gives no other", () => {
  // Only `names` is dropped; text, category and specs stay.
  const { names: _, ...bars } = named("حديد 12");
  expect(typeFacts(bars).facts.weightKg).toBe(10.67);
  const { names: __, ...cable } = named("كيبل 4 كور 16");
  // «4 كور» gives the cores and is cut out, then the bare 16 is found among the cross-sections in
  // which cables are made. Having no unit, it adds no `len` to the key.
  expect(similarityKey(cable)).toBe("cable;4x16");
});

test("the words by which rules tell goods apart may have all their letters", () => {
  // The pattern is written with ة and إ, while names are held with folded letters, so `says` has
  // to fold its words too.
  expect(says("خرسانة|إنارة")(named("عمود إنارة"))).toBe(true);
});

// «س» matches no rule, so the first known word within the category decides: «أدوات سباكة» holds
// «سباك». The empty basis matters, because `asSold` recognises unknown goods by it.
test("goods without a type are as large as is usual in their category", () => {
  const sizeIn = (category?: string) => {
    const { type, facts } = typeFacts(named("س", category));
    return [type, facts.weightKg, facts.dims, facts.assumed, facts.basis];
  };
  expect(sizeIn("أدوات سباكة")).toEqual([null, 1, [22, 15, 10], true, []]);
  expect(sizeIn("عوازل")).toEqual([null, 20, [35, 35, 35], true, []]);
  expect(sizeIn()).toEqual([null, 1, [20, 20, 15], true, []]);
});

// A key joins the type, the variant if there is one, and the sizes in the order of `KEY_CLASSES`.
// Values are sorted as text, so 110 precedes 20, and amperes are left out. A profile known only by
// a length of 500 mm or more gets no key: the stud of 3 m is refused, while the 200 mm of the HEB
// beam count as its section.
test.each([
  ["ماسورة 4 بوصة 6 متر", "", "pipe;inch:4;len:6000"],
  ["ماسورة حديد 4 بوصة", "", "pipe;steel;inch:4"],
  ["ماسورة 4 بوصة", "حديد", "pipe;steel;inch:4"],
  ["ماسورة 4 بوصة", "حديد وسباكة", "pipe;inch:4"],
  ["ماسورة كهرباء 20 مم", "حديد", "conduit;len:20"],
  ["ماسورة 110", "", "pipe;110 mm"],
  ["خزان 3 طن", "", "water_tank;ton:3"],
  ["دريل", "", "power_tool"],
  ["مولد", "", "power_tool;45 kg"],
  ["ترويبة", "", "sack;5 kg"],
  ["برميل دهان", "", "bucket;200 litres"],
  ["كوع 20 مم 110 مم 16 امبير", "", "fitting;len:110|20"],
  ["كيبل 4 كور 16 مم", "", "cable;4x16;len:16"],
  ["لوح حديد 3 مم", "", "board;metal;len:3"],
  ["لوح خشب 3 مم", "", "board;len:3"],
  ["كمرة حديد IPE 200", "", null],
  ["ستاد جبس بورد 3 متر", "", null],
  ["كمرة HEB 200 مم", "", "profile;steel HEB;len:200"],
  ["زاوية 40×40", "حديد", "profile;steel angle;dims:40x40"],
  ["Angle 40x40", "Steel", "profile;steel angle;dims:40x40"],
  ["زاوية 40×40", "حديد وخردوات", "profile;angle;dims:40x40"],
  ["زاوية المنيوم 40×40", "حديد", "profile;angle;dims:40x40"],
  ["زاوية لياسة 40×40", "حديد", "profile;angle;dims:40x40"],
  ["س 6 متر", "", null],
])("«%s» in the category «%s» lends its size under the key %s", (name, category, key) => {
  expect(similarityKey(named(name, category))).toBe(key);
});
