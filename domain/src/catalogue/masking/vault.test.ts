import { indexNames } from "./name-index.ts";
import {
  isPlaceholderMap,
  maskIdentifiers,
  maskText,
  PlaceholderVault,
  unmaskDeep,
  unmaskText,
} from "./vault.ts";

const masked = (text: string) => maskText(text).text;

test.each([
  ["a.b@x.com, A.B@X.com", "[[EMAIL_1]], [[EMAIL_1]]"],
  ["a@b@x.com@y.sa", "a@[[EMAIL_1]][[MENTION_1]]"],
  ["(https://x.com/?to=a@b.com&x=1) هنا", "([[LINK_1]]) هنا"],
  ["WWW.x.com wa.me/966501234567", "[[LINK_1]] [[LINK_2]]"],
  ["https://x.com/a، wa.me/1? https://x.com/a۔", "[[LINK_1]]، [[LINK_2]]? [[LINK_1]]۔"],
  ["[[PHONE_2]] [[PHONE_1]] 0501234567", "[[PHONE_1]] [[PHONE_2]] [[PHONE_3]]"],
  ["@sales كوع", "[[MENTION_1]] كوع"],
  ["@\u2068أحمد علي\u2069 كوع", "[[MENTION_1]] كوع"],
  ["SA03 8000 0000 6080 1016 7519", "[[IBAN_1]]"],
  ["SA 03 8000 0000 6080 1016 7519", "[[IBAN_1]]"],
  ["٣١٠١٢٣٤٥٦٧٨٩٠٠٣", "[[VAT_1]]"],
  ["+966501234567 5 كوع", "[[PHONE_1]] 5 كوع"],
  ["+966501234567 050 765 4321", "[[PHONE_1]] [[PHONE_2]]"],
  ["+966 8001234567", "[[PHONE_1]]"],
  ["+20 100 123 4567", "[[PHONE_1]]"],
  ["\u202A+966\u00A050\u00A0123\u20114567\u202C", "\u202A[[PHONE_1]]\u202C"],
  ["٩٦٦٥٠١٢٣٤٥٦٧ ۰۵۰۱۲۳۴۵۶۷ 011-234-5678", "[[PHONE_1]] [[PHONE_2]] [[PHONE_3]]"],
  [
    "(050) 123 4567 051/1234567 052 - 123 - 4567 053–123–4567 054_123_4567",
    "([[PHONE_1]] [[PHONE_2]] [[PHONE_3]] [[PHONE_4]] [[PHONE_5]]",
  ],
  ["\u2066050\u2069 \u2066123 4567\u2069 +966 (51) 123 4567", "\u2066[[PHONE_2]]\u2069 [[PHONE_1]]"],
  ["مواسير 0.055 / 0.075 / 0.10", "مواسير 0.055 / 0.075 / 0.10"],
  ["مسمار 0.055 2000 110 1.0501234567", "مسمار 0.055 2000 110 1.[[PHONE_1]]"],
  ["كوع PVC 4 بوصة\t1,000\t12.00\t12000.00", "كوع PVC 4 بوصة\t1,000\t12.00\t12000.00"],
  ["كوع 1,000 12.00 12000.00", "كوع 1,000 12.00 12000.00"],
  ["0501234567,0551234567 501 234 567,055 765 4321", "[[PHONE_1]],[[PHONE_2]] [[PHONE_3]],[[PHONE_4]]"],
  ["فيلا 12,055-123-4567 كوع 1,050 120 6000", "فيلا 12,[[PHONE_1]] كوع 1,050 120 6000"],
  ["فيلا 12,055 1234567", "فيلا 12,[[PHONE_1]]"],
  ["كوع 12.50,055 123 4567", "كوع 12.50,[[PHONE_1]]"],
  ["(011) 443 2194 05-1234-5678", "([[PHONE_1]] [[PHONE_2]]"],
  ["لوح 12.05 1200 2400", "لوح 12.05 1200 2400"],
  ["كوع 500 055 123 4567", "كوع 500 [[PHONE_1]]"],
  ["طلب 512345 055 123 4567", "طلب 512345 [[PHONE_1]]"],
  ["50 123 4567 او 501 234 567", "[[PHONE_1]] او [[PHONE_2]]"],
  ["ماسورة 50 63 75 110 بسعر 500.00 75.00", "ماسورة 50 63 75 110 بسعر 500.00 75.00"],
  ["هوية: 1012345678", "هوية: [[ID_1]]"],
  ["هوية:\u200E 1012345678", "هوية:\u200E [[ID_1]]"],
  ["رقم الهوية الوطنية: 1012345678", "رقم الهوية الوطنية: [[ID_1]]"],
  ["اقامہ: 2123456789", "اقامہ: [[ID_1]]"],
  ["سجل تجاري رقم 1012345678, ID No. 1012345679", "سجل تجاري رقم [[ID_1]], ID No. [[ID_2]]"],
  ["رقم السجل التجاري ١٠١٢٣٤٥٦٧٨", "رقم السجل التجاري [[ID_1]]"],
  ["س.ت: 1012345678 رقم الحساب: 12345678901234", "س.ت: [[ID_2]] رقم الحساب: [[ID_1]]"],
  ["وس.ت 1012345678", "وس.ت [[ID_1]]"],
  ["س ت 1012345678 C.R. 1012345679 A/C no: 12345678901234", "س ت [[ID_2]] C.R. [[ID_3]] A/C no: [[ID_1]]"],
  ["رقم التليفون: 01069231187 كابل هاتف 100 200 300", "رقم التليفون: [[PHONE_1]] كابل هاتف 100 200 300"],
  ["الرقم الموحد 7001234567 آيبان: 80000000608010167519", "الرقم الموحد [[ID_2]] آيبان: [[ID_1]]"],
  [
    "رقم هويتي 1012345678، رقم الاقامة حق العامل 2512615820",
    "رقم هويتي [[ID_1]]، رقم الاقامة حق العامل [[ID_2]]",
  ],
  [
    "سجلنا التجاري ٤٠٣٠٢٧٧٨١٥، حسابي في البنك 68205551432000",
    "سجلنا التجاري [[ID_2]]، حسابي في البنك [[ID_1]]",
  ],
  ["بطاقتي 5555 5555 5555 4444، card: 5555555555554443", "بطاقتي [[ID_1]]، card: [[ID_2]]"],
  [
    "C.R. No: 4030277815، *الهوية* 1012345678، إقامة (2512615820)",
    "C.R. No: [[ID_1]]، *الهوية* [[ID_2]]، إقامة ([[ID_3]])",
  ],
  ["كيس جبس 1012345678", "كيس جبس 1012345678"],
  ["مروحة تهوية كود 1012345678", "مروحة تهوية كود 1012345678"],
  ["هوية 0501234567، حسابي وجوالي 0501234568", "هوية [[PHONE_1]]، حسابي وجوالي [[PHONE_2]]"],
  ["1012345678 IDs 1012345678", "1012345678 IDs 1012345678"],
  ["هوية: 10123456789", "هوية: 10123456789"],
  ["050\u200B123\u200D4567 0501\u00AD234568 055123456\uFEFF7", "[[PHONE_1]] [[PHONE_2]] [[PHONE_3]]"],
  [
    "050\u2009123\u20094567 +966\u200750\u2007123\u20074568 050\u2002123\u20024569 050\u2212123\u22124560",
    "[[PHONE_2]] [[PHONE_1]] [[PHONE_3]] [[PHONE_4]]",
  ],
  ["SA03\u200B8000\u200B0000608010167519 310123456\u00AD789003", "[[IBAN_1]] [[VAT_1]]"],
  ["هوية: 10123\u200B45678 رقم الحساب: 1234567\u200B8901234", "هوية: [[ID_2]] رقم الحساب: [[ID_1]]"],
  ["جوالي 01069231187، هاتفى: 0106\u200B9231188", "جوالي [[PHONE_1]]، هاتفى: [[PHONE_2]]"],
])("the identifiers of %p leave as %p and come back", (text, expected) => {
  const { text: sent, vault } = maskIdentifiers(text);
  expect(sent).toBe(expected);
  expect(unmaskText(sent, vault.map).toLowerCase()).toBe(text.toLowerCase());
});

test.each([
  ["سلك أخضر", "سلك أخضر"],
  ["الأخ أحمد", "[[PERSON_1]]"],
  ["الاخ ابو محمد العتيبي", "[[PERSON_1]]"],
  ["10 كوع للتسليم د/سالم", "10 كوع للتسليم [[PERSON_1]]"],
  ["عرض سعر للمهندس أحمد والأستاذة نورة", "عرض سعر لل[[PERSON_1]] و[[PERSON_2]]"],
  ["مغسلة للسيدات، رخام 20 م/طولي", "مغسلة للسيدات، رخام 20 م/طولي"],
  ["السيد/ أحمد العتيبي والمهندسة / نورة", "[[PERSON_1]] و[[PERSON_2]]"],
  ["م. أحمد، د.سالم", "[[PERSON_1]]، [[PERSON_2]]"],
  ["الشیخ سالم والسید أحمد", "[[PERSON_1]] و[[PERSON_2]]"],
  ["20 م/ابيض 5 م. اسود ذ.م.م. كوع", "20 م/ابيض 5 م. اسود ذ.م.م. كوع"],
  ["شكرا يا مهندس: كوع 4 بوصه", "شكرا يا مهندس: كوع 4 بوصه"],
  ["المهندس  مُحَمَّد الزهراني", "[[PERSON_1]]"],
  ["call Dr. Adam Smith or dr adam smith", "call [[PERSON_1]] or dr adam smith"],
  ["يا ابو خالد 5 كوع", "يا [[PERSON_1]] 5 كوع"],
  ["  أبو خالد ", " [[PERSON_1]] "],
  ["اخوك محمد", "اخوك [[PERSON_1]]"],
  ["معك سالم 0501234567", "معك [[PERSON_1]] [[PHONE_1]]"],
  ["معاك كوع ٤ بوصه", "معاك كوع ٤ بوصه"],
  ["a\r\nb   0501234567", "a\nb [[PHONE_1]]"],
])("%p is sent as %p", (text, expected) => {
  expect(masked(text)).toBe(expected);
});

test("known names are found however they are written, with a particle in front, and only whole", () => {
  const names = indexNames([
    { name: "سالم القحطاني", kind: "PERSON" },
    { name: "شركة النور للتجارة", kind: "CUSTOMER" },
    { name: "خالد", kind: "PERSON" },
    { name: "بو علي", kind: "PERSON" },
  ]);
  const { text, vault } = maskText(
    "خالد وسَالِم القحطانيُّ، شركة النور للتجارة\nسالم القحطانية - شركه  النور 5 بو علي",
    { names },
  );
  expect(text).toBe("خالد و[[PERSON_1]]، [[CUSTOMER_1]]\nسالم القحطانية - [[CUSTOMER_2]] 5 بو علي");
  expect(vault.map).toEqual({
    "[[PERSON_1]]": "سَالِم القحطانيُّ",
    "[[CUSTOMER_1]]": "شركة النور للتجارة",
    "[[CUSTOMER_2]]": "شركه  النور",
  });
});

test.each([
  ["سالم القحطانی", "[[PERSON_1]]"],
  ["لعبدالله الحربي وعبدالعزيز", "ل[[PERSON_1]] و[[PERSON_2]]"],
  ["عبداللہ الحربي", "[[PERSON_1]]"],
  ["شركة عبد الله، شركة عبد الرحمن", "[[CUSTOMER_1]]، شركة عبد الرحمن"],
  ["عبد الرحمن، عبدالرحمن", "عبد الرحمن، عبدالرحمن"],
  ["من محمد العتيبي 5 كوع", "من [[PERSON_1]] 5 كوع"],
  ["محمد فهد العتيبي، محمد سالم", "[[PERSON_1]]، محمد سالم"],
  ["محمد بن فهد العتيبي، ناصر سعد خان، ناصر باعشن", "[[PERSON_1]]، [[PERSON_2]]، ناصر باعشن"],
  ["عبدالعزيز آل مبارك، عبد آل مبارك", "[[PERSON_1]]، عبد آل مبارك"],
  ["أبو بكر الشهري، أبو الشهري", "[[PERSON_1]]، أبو الشهري"],
  ["Salem Al-Qahtani, salem al qahtani, SALEM ALQAHTANI", "[[PERSON_1]], [[PERSON_1]], [[PERSON_1]]"],
  ["omar elsayed, Omar Hassan El-Sayed, elbow 20", "[[PERSON_1]], [[PERSON_2]], elbow 20"],
])("of known names, however typed or shortened, %p is sent as %p", (text, expected) => {
  const names = indexNames([
    { name: "سالم القحطاني", kind: "PERSON" },
    { name: "عبد الله الحربي", kind: "PERSON" },
    { name: "عبد العزيز", kind: "PERSON" },
    { name: "عبدالرحمن", kind: "PERSON" },
    { name: "محمد فهد سالم العتيبي", kind: "PERSON" },
    { name: "عبد العزيز سعد آل مبارك", kind: "PERSON" },
    { name: "أبو بكر علي الشهري", kind: "PERSON" },
    { name: "ناصر بن سعد خان", kind: "PERSON" },
    { name: "Salem Alqahtani", kind: "PERSON" },
    { name: "Omar Hassan El Sayed", kind: "PERSON" },
    { name: "شركة عبدالله للتجارة", kind: "CUSTOMER" },
  ]);
  expect(maskText(text, { names }).text).toBe(expected);
});

test.each([
  ["م/ محمد سالم القحطاني", "محمد القحطاني، م/ محمد القحطاني", "[[CUSTOMER_1]]، م/ [[CUSTOMER_1]]"],
  ["المهندس محمد سالم القحطاني", "المهندس القحطاني 5 كوع", "[[CUSTOMER_1]] 5 كوع"],
  ["محمد القحطاني (نقدي)", "محمد القحطاني نقدي، محمد القحطاني كاش", "[[CUSTOMER_1]]، [[CUSTOMER_2]] كاش"],
  ["محمد القحطاني 2", "محمد القحطاني ٢، محمد القحطاني", "[[CUSTOMER_1]]، [[CUSTOMER_2]]"],
  ["Eng. Ahmed Al-Harbi - Jeddah", "for ahmed alharbi", "for [[CUSTOMER_1]]"],
  ["محمد القحطاني/جدة", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["المهندس/ محمد القحطاني-نقدي", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["محمد القحطاني ـ جدة", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["محمد القحطاني | نقدي", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["محمد القحطاني*نقدي", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["محمد القحطاني\\جدة", "محمد القحطاني", "[[CUSTOMER_1]]"],
  ["Gulf Heating & Air Conditioning", "5 air conditioning units", "5 air conditioning units"],
  ["سعيد حنفي (نقدي)", "سعيد حنفي", "[[CUSTOMER_1]]"],
  ["نقدي / محمد القحطاني", "محمد القحطاني 5 كوع", "[[CUSTOMER_1]] 5 كوع"],
  ["VIP - Ahmed Khan", "for Ahmed Khan", "for [[CUSTOMER_1]]"],
  ["C-1020 Ahmed Khan", "Ahmed Khan 2 elbows", "[[CUSTOMER_1]] 2 elbows"],
  ["حديد - محمد الراجحي", "محمد الراجحي 5 طن حديد الراجحي", "[[CUSTOMER_1]] 5 طن حديد الراجحي"],
  ["محمد القحطاني / Mohammed Alqahtani", "for Mohammed Alqahtani", "for [[CUSTOMER_1]]"],
  ["عميل نقدي - محمد سالم القحطاني", "محمد القحطاني 5 كوع", "[[CUSTOMER_1]] 5 كوع"],
  ["شركة النور للتجارة - محمد القحطاني", "شركة النور، محمد القحطاني", "[[CUSTOMER_1]]، [[CUSTOMER_2]]"],
  ["محمد القحطاني - شركة النور للتجارة", "شركة النور، شركة للتجارة", "[[CUSTOMER_1]]، شركة للتجارة"],
  ["حديد الراجحي - محمد القحطاني", "محمد القحطاني 5 طن حديد الراجحي", "[[CUSTOMER_1]] 5 طن حديد الراجحي"],
  ["نقدي - شركة حديد الراجحي", "شركة حديد الراجحي 5 طن حديد", "[[CUSTOMER_1]] 5 طن حديد"],
  ["Ahmed Khan 2", "Ahmed 2 elbows", "Ahmed 2 elbows"],
  ["Ahmed - Jeddah 2", "Ahmed 2 elbows", "Ahmed 2 elbows"],
  ["كهرباء الشمال 2", "سلك كهرباء 2.5 مم", "سلك كهرباء 2.5 مم"],
  ["عبدالرحمن - جدة", "عبدالرحمن، عبد الرحمن", "عبدالرحمن، عبد الرحمن"],
  ["م/ محمد", "محمد 5 كوع", "محمد 5 كوع"],
  ["المهندس", "المهندس", "المهندس"],
  ["مؤسسة محمد القحطاني للتجارة", "مؤسسة محمد القحطاني 5 كوع", "[[CUSTOMER_1]] 5 كوع"],
  ["شركة حديد الراجحي - جدة", "شركة حديد الراجحي 5 طن حديد", "[[CUSTOMER_1]] 5 طن حديد"],
  ["حديد الراجحي - جدة", "5 طن حديد الراجحي، 2 طن حديد جدة", "5 طن حديد الراجحي، 2 طن حديد جدة"],
  ["الحديد والصلب (نقدي)", "الحديد والصلب", "الحديد والصلب"],
])("with a customer recorded as %p, %p is sent as %p and comes back", (name, text, expected) => {
  const { text: sent, vault } = maskText(text, { names: indexNames([{ name, kind: "CUSTOMER" }]) });
  expect(sent).toBe(expected);
  expect(unmaskText(sent, vault.map)).toBe(text);
});

test("one value keeps one placeholder, also in a restored vault; new ones go on after the highest", () => {
  const vault = new PlaceholderVault({ "[[PERSON_2]]": "أحمد", note: "x" });
  expect(["احمد", "سالم", "سَالِم"].map((name) => vault.token("PERSON", name))).toEqual([
    "[[PERSON_2]]",
    "[[PERSON_3]]",
    "[[PERSON_3]]",
  ]);
  expect(vault.stats()).toEqual({ PERSON: 3 });
});

test("addresses that differ only in a sign are two", () => {
  const text = "a.b@x.com a-b@x.com https://x.com/1-2 https://x.com/1/2";
  const { text: sent, vault } = maskText(text);
  expect(unmaskText(sent, vault.map)).toBe(text);
});

test("a very long value fits a stored map in pieces and comes back whole", () => {
  const link = `https://x.com/${"😀".repeat(500)}`;
  const { text, vault } = maskText(`${link} هنا`);
  expect(text).toBe("[[LINK_1]][[LINK_2]][[LINK_3]] هنا");
  expect(isPlaceholderMap(vault.map)).toBe(true);
  expect(unmaskText(text, vault.map)).toBe(`${link} هنا`);
});

test("an answer gets its real texts back and keeps its shape", () => {
  const map = { "[[PERSON_1]]": "$& سالم" };
  const answer = JSON.parse('{"a":["[[ PERSON_1 ]]",5,null],"__proto__":{"b":"[[PERSON_9]] [[person_1]]"}}');
  expect(JSON.stringify(unmaskDeep(answer, map))).toBe(
    '{"a":["$& سالم",5,null],"__proto__":{"b":"[[PERSON_9]] [[person_1]]"}}',
  );
});

test.each([
  [{}, true],
  [{ "[[PERSON_1]]": "سالم" }, true],
  [{ "[[PERSON_1]]": "x".repeat(501) }, false],
  [{ "[[PERSON_1]]": 5 }, false],
  [{ "[[person_1]]": "x" }, false],
  [{ " [[PERSON_1]]": "x" }, false],
  [[], false],
  [null, false],
])("%j as a stored map: %p", (value, expected) => {
  expect(isPlaceholderMap(value)).toBe(expected);
});
