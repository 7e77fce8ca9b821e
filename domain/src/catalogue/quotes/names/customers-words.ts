/**
 * What customers call the goods, beside the catalogue's words in `vocabulary.ts`. A new word goes in here, written as
 * `normalizeArabic` leaves it: into the first table where it always means the same as the words of a row, into the
 * second where it may. Plurals with «ات» and "s" are found without standing here.
 */

const rows = (list: readonly string[]) => list.map((row) => row.split(" "));

/** Each row means one thing. What is asked for by such a word may be settled, so no word that has two meanings. */
export const SAME_WORDS: readonly (readonly string[])[] = rows([
  "مضخه طلمبه دينامو",
  "عوامه فلوتر",
  "سلك واير",
  "لي خراطيم",
  "جلبه كوبلن كوبلنج كوبلينج كوبلنق كبلنج",
  "كوع عكس عكوس",
  "صفايه بلاعه",
  "محبس بلوف فالف",
  "ماسوره مواصير ماصوره بايب بيب",
  "زاويه زوايا",
  "نقاص مسلوبه ردوسر رديوسر ريدوسر ريديوسر",
  "طبلون db",
  "بلوك بلوكه بلك بلكه block",
  "دهان بويه بويا صبغ طلاء",
  "ماء مويه مويا مياه",
  "كهرباء كهربا كهرب كهربائي كهربائيه",
  "سيليكون سيلكون سليكون سلكون",
  "كتم_صوت سايلنت",
  "ppr حراري حراريه",
  "مجلفن مقلفن مزيبق جلفنايز قلفنايز",
  "مزدوج دبل دوبل دابل",
  "مفرد سنقل سنجل",
  "ذهبي جولد قولد",
  "مط مطفي مات",
  "خزان تانكي تنكي تانك تناكي",
  "سخان قيزر جيزر",
  "مجلي مجالي سنك سينك",
  "بانيو مغطس",
  "لاكور راكور يونيون يونين",
  "فيش افياش مقبس مقابس بريزه برايز",
  "مفتاح مفاتيح",
  "لمبه مصباح مصابيح",
  "ثريا نجفه نجف",
  "كونتاكتور كنتكتر كونتكتر كونتاكتر كنتاكتور",
  "سيراميك سراميك",
  "بورسلان بورسلين",
  "جرانيت قرانيت",
  "ترويبه روبه",
  "اسمنت سمنت",
  "جبس جبص جبسن جبسم جبسوم",
  "عازل عوازل",
  "معجون معاجين",
  "تنر ثنر",
  "ورنيش فرنيش",
  "صنفره سنفره",
  "شباك شبابيك نافذه نوافذ",
  "مفصله مفاصل فصاله",
  "كيلون كالون كوالين",
  "مسكه مقبض مقابض هندل هاندل",
  "ترباس ترابيس مزلاج مزاليج",
  "بلايوود بليوود بلايود",
  "جنزير زنجير زنجيل جنازير",
  "شاكوش شواكيش جاكوش",
  "صاروخ صواريخ جلاخه قريندر جرايندر قرايندر",
  "عربه عربانه",
  "دريل درل شنيور",
  "ريشه ريش بنطه بنط",
  "قفازه قفاز جوانتي",
  "خوذه خوذ هلمت هيلمت",
  "حذاء احذيه جزمه جزم شوز",
  "حنفيه صنبور بزبوز",
  "كرسي كراسي",
  "كره كوره كروي بليه",
  "ايثيلين ايثلين اثلين",
  "قرص اقراص disc disk",
  "heater geyser",
  "تفلون tiflon tefflon",
  "قاطع braker brekar",
  "silicone silicon",
  "rebar sariya",
  "شطاف shataf shattaf",
  "toilet wc commode",
  "spot spotlight",
  "flood floodlight",
]);

/** Each row may mean one thing, so a person is offered the others and chooses. A word may stand in several rows. */
export const SIMILAR_WORDS: readonly (readonly string[])[] = rows([
  "جلبه سوكت سوكيت سكت ادبتر ادابتر",
  "فيش سوكت سوكيت",
  "لي فلكسبل فليكسبل فلكسيبل",
  "مسمار سكرو سكروب اسكرو",
  "شاكوش مطرقه",
  "كماشه بنسه زراديه زرديه بلايس",
  "تيوب بروفيل",
  "pump motor",
  "heater gyser",
  "rebar steel iron",
  "angle iron",
  "socket outlet",
  "tap faucet cock",
  "tube pipe",
  "عازل ممبرين ممبران",
  "دش شاور مرش",
  "مفتاح سويتش سوتش",
  "خابور انكر anchor fisher",
  "زاويه انجل انقل",
  "قرص صحن حجر ديسك",
  "ترويبه جراوت قراوت",
  "معجون فلر فيلر",
  "بلوك طابوق طوب",
  "شفاط مروحه",
  "واي مشترك",
  "خلاط حنفيه",
  "سبوت كشاف",
  "مضخه ماطور موتور",
  "قاطع فيوز",
  "تلفون هاتف تليفون",
  "مسكه يد",
  "كرسي مرحاض",
  "شطاف رشاش bidet",
  "صليبه فواصل صلبان",
  "عربه عربيه برويطه",
  "قفازه دسوس كفوف",
]);

/**
 * Words that together are one. Only what can't be said otherwise belongs here: with «محبس كره» as one word, a firm with
 * ball valves would have nothing for who asks for a «محبس».
 */
export const SAME_PHRASES: readonly (readonly [phrase: string, word: string])[] = [
  ["شيك محبس", "رداد"],
  ["تشيك محبس", "رداد"],
  ["حرف t", "تي"],
  ["حرف تي", "تي"],
  ["حرف واي", "واي"],
  ["كاتم صوت", "كتم_صوت"],
  ["db box", "طبلون"],
  ["بي اي", "pe"],
  ["wheel barrow", "wheelbarrow"],
  ["screw driver", "screwdriver"],
];

/** Words that only lead to a size or a colour, as in «كوع ابو 4 بوصه» and «دهان لونه ابيض», or say nothing. */
export const EMPTY_WORDS: ReadonlySet<string> = new Set(
  [
    "ال ابو حقت حقه تبع لونه لونها بلون باللون مقاسه مقاسها بمقاس سايز بقطر طوله طولها بطول بسعه سماكه بقوه",
    "colour color ji",
  ].flatMap((words) => words.split(" ")),
);

/** These lead to a size only in front of a number. */
export const SIZE_LABELS: readonly string[] = "سعه قياس قطر سمك قوه وزن عرض".split(" ");
