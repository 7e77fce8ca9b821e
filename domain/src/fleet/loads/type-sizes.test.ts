import { typeFacts } from "./item-type.ts";
import { typeInput } from "./size-facts.ts";

/** Weight, sides and reasons of an item by its name; a "~" marks a guess. */
function sizeOf(name: string): string {
  const { facts } = typeFacts(typeInput({ nameAr: name }));
  const reasons = facts.basis.map(({ code, value }) => (value === undefined ? code : `${code} ${value}`));
  return `${facts.assumed ? "~" : ""}${facts.weightKg} kg, ${facts.dims.join(" × ")}: ${reasons.join(", ")}`;
}

test.each([
  ["ماسورة حديد 2 بوصة", "38.95 kg, 600 × 7 × 7: diameter_inch 2, length_default 6, steel"],
  ["ماسورة حراري 25 مم", "0.52 kg, 400 × 4 × 4: diameter_mm 25, length_default 4, plastic"],
  ["ماسورة كهرباء", "~0.3 kg, 300 × 3 × 3: diameter_default 20, length_default 3, plastic"],
  ["ماسورة بكس 16 مم 100 متر", "12.32 kg, 50 × 50 × 40: diameter_mm 16, roll_m 100, plastic"],
  ["خرطوم 25 مم", "~6 kg, 50 × 50 × 12: length_default 30"],
  ["كوع 75 مم", "0.6 kg, 31 × 22 × 22: diameter_mm 75"],
  ["محبس 1.75 بوصة", "0.8 kg, 20 × 14 × 14: diameter_inch 1.75"],
  ["حديد تسليح 12 متر", "10.8 kg, 600 × 5 × 5: length_m 12"],
  ["حديد تسليح 25 مم 12 متر", "46.3 kg, 600 × 5 × 5: length_m 12"],
  ["حديد تسليح 16 طول 12 متر", "18.96 kg, 600 × 5 × 5: length_m 12"],
  ["rebar T16", "~18.96 kg, 600 × 5 × 5: length_default 12"],
  ["حديد 12 مم", "~10.67 kg, 600 × 5 × 5: length_default 12"],
  ["زاوية حديد", "~15 kg, 600 × 5 × 5: length_default 6"],
  ["زاوية حديد 40×40×4 مم", "~15.07 kg, 600 × 5 × 5: length_default 6"],
  ["زاوية حديد 25×25", "~5.89 kg, 600 × 5 × 5: length_default 6"],
  ["زاوية حديد 25×30 سم", "~2.1 kg, 300 × 5 × 5: length_default 3"],
  ["تيوب حديد 4×8×1.2", "~13.56 kg, 600 × 5 × 5: length_default 6"],
  ["سيخ مسنن 10 مم", "~2.7 kg, 300 × 5 × 5: length_default 3"],
  ["تيوب حديد 4×8×2", "~22.61 kg, 600 × 5 × 5: length_default 6"],
  ["كمرة حديد IPE 200 طول 6 متر", "135.76 kg, 600 × 20 × 20: length_m 6"],
  ["تيوب 50x100x2mm", "~28.26 kg, 600 × 5 × 5: length_default 6"],
  ["كمرة HEA200", "~271.53 kg, 600 × 20 × 20: length_default 6"],
  ["HEB 200 طول 12 متر", "712.76 kg, 1200 × 20 × 20: length_m 12"],
  ["حديد 40×40", "~15.07 kg, 600 × 5 × 5: length_default 6"],
  ["حديد 50×5", "~11.78 kg, 600 × 5 × 5: length_default 6"],
  ["حديد 16×12", "18.96 kg, 600 × 5 × 5: length_m 12"],
  ["قطاع حديد", "~15 kg, 600 × 5 × 5: length_default 6"],
  ["خوصة حديد 4 سم", "~7.54 kg, 600 × 5 × 5: length_default 6"],
  ["زاوية حديد مجلفن 40×40×4 مم", "~15.07 kg, 600 × 5 × 5: length_default 6"],
  ["زاوية مجلفنة", "~2.1 kg, 300 × 5 × 5: length_default 3"],
  ["سيخ تأريض", "~2.7 kg, 300 × 5 × 5: length_default 3"],
  ["بردورة 100×30×15", "90 kg, 100 × 30 × 15: length_m 1"],
  ["زاوية تسليح 5 سم", "~2.7 kg, 300 × 5 × 5: length_default 3"],
  ["كرسي تسليح 50 مم", "~2.7 kg, 300 × 5 × 5: length_default 3"],
  ["صفاية مجرى 10x100 سم", "3 kg, 104 × 16 × 10: length_m 1"],
  ["كيبل تراي 8 متر", "~10.8 kg, 300 × 21 × 7: typical, steel"],
  ["كيبل تراي 100x50x3000 مم", "7.2 kg, 300 × 11 × 7: cm_in_name 10, steel"],
  ["ترنك 40x25 مم 2 متر", "0.62 kg, 200 × 5 × 4: cm_in_name 4, plastic"],
  ["سلم 8 درجات", "14.4 kg, 270 × 50 × 12: typical"],
])("by length: «%s» has %s", (name, size) => {
  expect(sizeOf(name)).toBe(size);
});

test.each([
  ["خزان", "~35 kg, 103 × 103 × 119: litres_default 1000"],
  ["خزان 500 لتر", "20 kg, 82 × 82 × 94: litres_in_name 500"],
  ["سخان", "~21 kg, 46 × 46 × 72: litres_default 50"],
  ["سخان فوري 50 لتر", "3 kg, 35 × 25 × 15: typical"],
  ["دهان", "~24.12 kg, 28 × 28 × 32: litres_default 18"],
  ["جالون دهان", "~5.12 kg, 17 × 17 × 19: litres_default 3.8"],
  ["دهان 5 جالون", "25.36 kg, 28 × 28 × 33: litres_in_name 18.9"],
  ["معجون 26 كجم", "26 kg, 29 × 29 × 33: kg_in_name 26"],
  ["اسمنت", "~50 kg, 73 × 45 × 18: kg_default 50"],
  ["غراء PVC", "~0.53 kg, 7 × 7 × 8: litres_default 0.3"],
  ["سيليكون عازل 20 كجم", "20 kg, 27 × 27 × 31: kg_in_name 20"],
  ["بوية 500 مل", "0.85 kg, 8 × 8 × 10: litres_in_name 0.5"],
  ["مسمار 25 كجم", "25 kg, 37 × 29 × 18: kg_in_name 25"],
  ["لاصق بلوك", "~25 kg, 58 × 36 × 14: kg_default 25"],
  ["كربونات كالسيوم 25 كجم", "25 kg, 45 × 35 × 30: kg_in_name 25"],
  ["عجلة 40 كجم", "~1 kg, 20 × 20 × 15: "],
  ["لوح فوم كثافة 30 كجم", "~1.13 kg, 125 × 60 × 5: typical"],
  ["بيتومين بارد 18 لتر", "24.12 kg, 28 × 28 × 32: litres_in_name 18"],
  ["صينية دهان", "0.2 kg, 28 × 10 × 6: typical"],
  ["شريط عازل", "0.2 kg, 12 × 12 × 5: typical"],
  ["جبس 0.75 كجم", "25 kg, 58 × 36 × 14: kg_in_name 25"],
])("by volume: «%s» has %s", (name, size) => {
  expect(sizeOf(name)).toBe(size);
});

test.each([
  ["مغسلة", "~13.61 kg, 61 × 51 × 25: typical"],
  ["مغسلة 60 سم عامود", "26.85 kg, 66 × 51 × 85: cm_in_name 60x45"],
  ["مجلى ستيل 80*50", "6.67 kg, 86 × 56 × 25: cm_in_name 80x50"],
  ["غطاء غرفة 60x60 حديد", "108 kg, 66 × 66 × 8: cm_in_name 60x60"],
  ["بلوك", "~16.96 kg, 40 × 20 × 20: typical"],
  ["بلوك 6 بوصة", "12.72 kg, 40 × 20 × 15: cm_in_name 15"],
  ["بلك أحمر 200×200×400", "12 kg, 40 × 20 × 20: cm_in_name 20"],
  ["طوب حراري", "3.19 kg, 23 × 11 × 7: cm_in_name 7"],
  ["بلك عازل 20 سم بولسترين", "16.96 kg, 40 × 20 × 20: cm_in_name 20"],
  ["بلوك هوردي فلين", "~0.32 kg, 40 × 20 × 20: typical"],
  ["خشب 2×4", "~10.32 kg, 400 × 10 × 5: length_default 4"],
  ["خشب", "28 kg, 244 × 122 × 2: typical"],
  ["بلايوود 4×8 18 مم", "34.83 kg, 244 × 122 × 2: cm_in_name 1.8"],
  ["لوح ستانلس 1 مم", "23.37 kg, 244 × 122 × 1: cm_in_name 0.1"],
  ["حديد 122×244×3", "70.1 kg, 244 × 122 × 1: cm_in_name 0.3"],
  ["بديل رخام", "~16.07 kg, 244 × 122 × 1: typical"],
  ["شبك حديد لياسة", "5 kg, 100 × 18 × 18: typical"],
  ["فوم عزل 5 سم", "1.13 kg, 125 × 60 × 5: cm_in_name 5"],
  ["بلاط 30*30", "21.78 kg, 32 × 32 × 13: tile_cm 30x30, tile_box 11"],
  ["بلاط 60×60×9", "31.68 kg, 62 × 62 × 6: tile_cm 60x60, tile_box 4"],
  ["بلاط 600×1200×9 مم", "31.68 kg, 122 × 62 × 4: tile_cm 120x60, tile_box 2"],
  ["بلاط 60×120×9 مم", "~31.68 kg, 62 × 62 × 6: tile_default 60x60, tile_box 4"],
  ["جرانيت", "~79.2 kg, 62 × 62 × 10: tile_default 60x60, tile_box 4"],
  ["بلاط 10*10", "22 kg, 12 × 12 × 102: tile_cm 10x10, tile_box 100"],
  ["موزاييك رخام 5×5", "55 kg, 34 × 34 × 34: tile_cm 5x5, tile_box 400"],
  ["ورق جدران 53 سم", "1.5 kg, 55 × 12 × 12: cm_in_name 53"],
])("by sides: «%s» has %s", (name, size) => {
  expect(sizeOf(name)).toBe(size);
});

test.each([
  ["كيبل مسلح 4x16 مم2", "1.02 kg, 100 × 3 × 3: cores_section 4x16, length_default 1"],
  ["سلك 3x2.5 مم", "13.01 kg, 38 × 38 × 15: cores_section 3x2.5, length_default 100"],
  ["كيبل 3x2.5", "13.01 kg, 38 × 38 × 15: cores_section 3x2.5, length_default 100"],
  ["4C x 16", "0.85 kg, 100 × 3 × 3: cores_section 4x16, length_default 1"],
  ["كيبل 4 قلب 4", "24.87 kg, 41 × 41 × 19: cores_section 4x4, length_default 100"],
  ["كيبل 4 كور 50 متر", "~8.67 kg, 36 × 36 × 13: section_default 2.5, roll_m 50"],
  ["cable 2.5 x 3 core", "13.01 kg, 38 × 38 × 15: cores_section 3x2.5, length_default 100"],
  ["كيبل فايبر 24 كور", "~7.5 kg, 36 × 36 × 13: section_default 0.5, length_default 100"],
  ["كيبل 5×4", "31.09 kg, 42 × 42 × 21: cores_section 5x4, length_default 100"],
  ["كيبل 2.5 مم 10×100", "4.34 kg, 35 × 35 × 12: cores_section 1x2.5, length_default 100"],
  ["كيبل تمديد 3×10 متر", "~4.34 kg, 35 × 35 × 12: section_default 2.5, length_default 100"],
  ["سلك 2.5 مم 50 متر", "2.17 kg, 33 × 33 × 11: cores_section 1x2.5, roll_m 50"],
  ["سلك", "~4.34 kg, 35 × 35 × 12: section_default 2.5, length_default 100"],
  ["سلك تلفون", "~1.5 kg, 33 × 33 × 11: section_default 0.5, length_default 100"],
  ["قاطع", "0.15 kg, 10 × 6 × 9: amp 32"],
  ["قاطع 3p 125 امبير", "4.5 kg, 20 × 36 × 12: amp 125"],
  ["قاطع three phase", "0.45 kg, 10 × 10 × 9: amp 32"],
  ["قاطع خارجي مجوز", "1.8 kg, 22 × 16 × 12: amp 32"],
  ["طبلون", "4.5 kg, 44 × 25 × 12: ways 12"],
  ["كشاف 100 واط", "1.9 kg, 40 × 34 × 12: watt 100"],
  ["مضخة 746 واط", "15 kg, 48 × 32 × 32: hp 1"],
  ["غطاس", "~15 kg, 85 × 18 × 18: typical"],
])("by power: «%s» has %s", (name, size) => {
  expect(sizeOf(name)).toBe(size);
});
