import {
  addressLine,
  customerLabel,
  displayField,
  displayName,
  driverDisplayText,
  locality,
  writtenAddress,
} from "./display";
import { type AppLocale } from "./locales";
import { foldDigits } from "./numbers-in-order";
import { type Translate, translate } from "./translate";
import { dotted, written } from "./written";

/** Island marks as brackets, so that a case can be read. */
const marked = (text: string) =>
  text
    .replaceAll("\u2066", "[")
    .replaceAll("\u2069", "]")
    .replaceAll("\u2068", "(")
    .replaceAll("\u2067", "<")
    .replaceAll("\u200e", ">")
    .replaceAll("\u200f", "{");
const islands = (text: string) => marked(driverDisplayText(text, true));

describe("driverDisplayText", () => {
  it("folds Arabic, Urdu and Bengali digits and no others", () => {
    expect(foldDigits("٠١٩ ۰۱۹ ০১৯ ०१९ ٫٬")).toBe("019 019 019 ०१९ ٫٬");
    expect(driverDisplayText("٣ km", false)).toBe("3 km");
  });

  it.each([
    ["لا أرقام هنا", "لا أرقام هنا"],
    ["الفاتورة INV-204 جاهزة", "الفاتورة [INV-204] جاهزة"],
    ["اتصل +966 50 123 456 الآن", "اتصل [+966 50 123 456] الآن"],
    ["من 12:30–13:00.", "من [12:30–13:00]."],
    ["ABC 1234", "ABC [1234]"],
    ["على بعد ٣ km", "على بعد [3] km"],
    ["خصم 15% و١٥٪", "خصم [15%] و[15٪]"],
    ["\u2066رقم 7\u2069 ثم 8", "[رقم 7] ثم [8]"],
    ["العميل \u2068512\u2069", "العميل ([512]]"],
  ])("sets the numbers of %s apart", (text, shown) => {
    expect(islands(text)).toBe(shown);
  });

  it("reads each letter and blank of a text without end once", () => {
    const [word, blanks] = ["a".repeat(500_000), " ".repeat(500_000)];
    expect(islands(`1 ${word}`) === `[1] ${word}`).toBe(true);
    expect(written(`a\n${blanks}`) === `\u200e\u2068a\n${blanks}`).toBe(true);
    expect(marked(written(`و${word} 1`)) === `{(و${word} 1`).toBe(true);
  });
});

describe("what somebody wrote", () => {
  it.each([
    ["الفرع 011 234 5678 أو 050-123-4567.", "{(الفرع [011 234 5678] أو [050-123-4567]."],
    ["الفرع (011) 234 5678 أو +966 (11) 234 5678", "{(الفرع [(011) 234 5678] أو [+966 (11) 234 5678]"],
    ["دفتر ۰۱۱ ۲۳۴ ۵۶۷۸\nالحارس ٠٥٠ ١٢٣ ٤٥٦٧", "{(دفتر [011 234 5678]\n{(الحارس [050 123 4567]"],
    [
      "جوال 0501234567 25 كيس أو 05 0123 4567/8 25 كيس",
      "{(جوال [0501234567] [25] كيس أو [05 0123 4567/8] [25] كيس",
    ],
    ["حارس 00966 50 123 4567 055 987 6543", "{(حارس [00966 50 123 4567] [055 987 6543]"],
    [
      "هاتف (011) 443 2194 3 أدوار، موحد 9200 12345 40",
      "{(هاتف [(011) 443 2194] [3] أدوار، موحد [9200 12345] [40]",
    ],
    ["مندوب +971 50 123 4567 5 كيس", "{(مندوب [+971 50 123 4567] [5] كيس"],
    ["بلك 20 500 حبة، شقة 12 0501234567", "{(بلك [20] [500] حبة، شقة [12] [0501234567]"],
    ["كود 0045 500 حبة يوم 05-12-2026 50 كيس", "{(كود [0045] [500] حبة يوم [05-12-2026] [50] كيس"],
    ["محبس 1 1/2 بوصة 10 حبات أو 1/2 20 حبة", "{(محبس [1 1/2] بوصة [10] حبات أو [1/2] [20] حبة"],
    ["المجاني 800 124 5678 يوم 05 / 12 / 2026 50", "{(المجاني [800 124 5678] يوم [05] / [12] / [2026] [50]"],
    ["بوری ۲۰+۵ عدد، خصم 10%+5%", "{(بوری [20+5] عدد، خصم [10%+5%]"],
    ["بند (3) 25 كيس", "{(بند ([3]) [25] كيس"],
    ["بلاط 60x60 200 متر، شقة 12A 0501234567", "{(بلاط [60x60] [200] متر، شقة [12A] [0501234567]"],
    ["مستودع C-12 / B2، قضيب Ø12 5 أو Ø 16 5", "{(مستودع [C-12] / [B2]، قضيب [Ø12] [5] أو Ø 16 [5]"],
    ["غطاء 30 x 60cm 5 حبات، 25 kg 40 كيس", "{(غطاء [30 x 60cm] [5] حبات، [25 kg] [40] كيس"],
    ["خرسانة C 30 24 متر، لوحة 1234 B J D", "{(خرسانة C 30 [24] متر، لوحة [1234] B J D"],
    [
      "سائق (966) 50 123 4567 5 كيس أو 50 123 4567، زاوية 50 100 3000",
      "{(سائق [(966) 50 123 4567] [5] كيس أو [50 123 4567]، زاوية [50] [100] [3000]",
    ],
    ["حساب SA03 8000 0000 6080 1016 7519 200 ريال", "{(حساب [SA03 8000 0000 6080 1016 7519] [200] ريال"],
    ["يوم 10/05/2026 1500 بلكة، خصم 5%-10%", "{(يوم [10/05/2026] [1500] بلكة، خصم [5%-10%]"],
    ["رمز البوابة *1234# ثم #5", "{(رمز البوابة [*1234#] ثم [#5]"],
    ["مبنى 5 C-12 أو 5 B 12، فاتورة 1023 SR 350", "{(مبنى [5] [C-12] أو [5] B 12، فاتورة [1023] SR 350"],
    ["8G4X+2Q7 الرياض أو RGH4+22 5 كيس", "{<[8G4X+2Q7] الرياض أو [RGH4+22] [5] كيس"],
    ["المبنى:B 12 الدور 3", "{(المبنى:B 12 الدور [3]"],
    ["الموقع 24.7136, 46.6753 بوابة 2", "{(الموقع [24.7136, 46.6753] بوابة [2]"],
    ["الموقع 24.7136° N 46.6753° E", "{(الموقع [24.7136° N 46.6753° E]"],
    ["الموقع 24.7136، 46.6753 أو 24.7136،46.6753", "{(الموقع [24.7136، 46.6753] أو [24.7136،46.6753]"],
    ["الموقع N24.7136 E46.6753 بوابة 2", "{(الموقع N24.7136 E46.6753 بوابة [2]"],
    [
      'أنبوب 1 1/2" 20 حبة أو 3/4" 5، مخزن "الفهد 2"',
      '{(أنبوب [1 1/2"] [20] حبة أو [3/4"] [5]، مخزن "الفهد [2]"',
    ],
    ["حارس 0501234567/0551234567 من 8:00-12:30", "{(حارس [0501234567]/[0551234567] من [8:00-12:30]"],
    ["شقة 12 B أو 1250 SR، قاطع 63 A 10 حبات", "{(شقة [12 B] أو [1250 SR]، قاطع [63 A] [10] حبات"],
    ["سائق +92 321 765 4321 2 أو 0345 6789012 3", "{(سائق [+92 321 765 4321] [2] أو [0345 6789012] [3]"],
    ["قطعة A3، B7 فرع 3|4، الحرارة -2", "{(قطعة [A3]، [B7] فرع [3]|[4]، الحرارة [-2]"],
    ["A3 المبنى الخلفي", "{<[A3] المبنى الخلفي"],
    ["شطاف 36 SET 24 فقط، دهان 5 DRUM 3 اليوم", "{(شطاف [36 SET] [24] فقط، دهان [5 DRUM] [3] اليوم"],
    ["Ask for علي 050 123 4567", ">(Ask for علي [050 123 4567]"],
    ["Branch 011 234 5678", ">(Branch 011 234 5678"],
    ["CASH - ابو علي فيلا 3 شارع 15", "{<CASH - ابو علي فيلا [3] شارع [15]"],
    ["Ask for المهندس عبدالعزيز at gate 4", ">(Ask for المهندس عبدالعزيز at gate 4"],
    ["Contractor علي 3", "{<Contractor علي [3]"],
    ["Mr RHMA3184 ابو علي", "{<Mr RHMA3184 ابو علي"],
  ])("sets apart each number of %p, a phone number with all of its groups", (text, shown) => {
    expect(marked(written(text))).toBe(shown);
  });

  it.each([
    ["الباب Gate 3 / 12A، الهاتف 5", "الباب Gate 3 / [12A]، الهاتف [5]"],
    ["الدور 1st floor 12", "الدور >1st floor [12]"],
    ["ماسورة 4 inch PVC 20 حبة", "ماسورة >4 inch PVC [20] حبة"],
    ["عند Panda، 40 كيس، دهان RAL 9010 18 لتر", "عند Panda، [40] كيس، دهان RAL 9010 [18] لتر"],
    ['باب Gate 1/2" 20', 'باب Gate 1/2"> [20]'],
    ["البريد ali.2@example.com، الموقع a-1.com/b", "البريد ali.2@example.com، الموقع a-1.com/b"],
    ["البريد 050@example.com", "البريد >050@example.com"],
  ])("leaves the Latin words of %p as they are, with what belongs to them", (text, shown) => {
    expect(marked(written(text))).toBe(`{(${shown}`);
  });

  it("lets the words behind a link tell the line's direction", () => {
    const [ar, en] = [
      "https://maps.app.goo.gl/Ab12Cd الملقا معرض 6 و 7",
      "https://maps.app.goo.gl/Ab12Cd Gate 6",
    ];
    expect(marked(written(`${ar}\n${en}`))).toBe(
      "{<https://maps.app.goo.gl/Ab12Cd الملقا معرض [6] و [7]\n>(https://maps.app.goo.gl/Ab12Cd Gate 6",
    );
  });

  it("sets apart each line of an agreement that stands beside its date", () => {
    expect(marked(dotted("الرصيد 0.00\nالحد 250,000.00", "2026-01-05"))).toBe(
      "(الرصيد [0.00]]\n(الحد [250,000.00]] · (2026-01-05]",
    );
  });

  it("puts no mark where it would be copied with a link or a code", () => {
    const link = "https://maps.app.goo.gl/Ab12Cd";
    expect(marked(written(`موقع العميل ${link}\n${link}`))).toBe(`{(موقع العميل ${link}\n${link}`);
    expect(marked(written("العنوان RHMA3184، الموقع RGH4+5J"))).toBe("{(العنوان RHMA3184، الموقع RGH4+5J");
  });
});

describe("a note that is made to take long", () => {
  const LENGTH = 12_000;
  const LONGER = 8;

  /** The processor's time of this process alone, at best: other work on the machine doesn't count. */
  const leastMs = (text: string) =>
    Math.min(
      ...[1, 2, 3].map(() => {
        const before = process.cpuUsage();
        written(text);
        const { user, system } = process.cpuUsage(before);
        return (user + system) / 1000;
      }),
    );

  it.each([
    ...["-", "1", " ", "/", "(", "a", "*", "\u2066", "٪"],
    ...["1 ", "a ", "1-", "1x", "a.", "1م", "0 5 ", "(050) ", "050 123 4567/", "1 x ", "24.7136, ", "1a b "],
  ])("takes eight times as long for eight times %j", (piece) => {
    const note = (length: number) => `a م a1${piece.repeat(length / piece.length)} b 1م`;
    // A rule that goes back over the text takes 64 times as long.
    const short = Math.max(leastMs(note(LENGTH)), 5);
    expect(leastMs(note(LENGTH * LONGER)) / short).toBeLessThan(LONGER * 3);
  });
});

describe("fields of a stop", () => {
  const t: Translate = (key, params) => translate("en", key, params);

  it("hides filler zeros and nothing else", () => {
    expect([" 000 ", "٠", "0.0", undefined, null].map(displayField)).toEqual(["", "", "0.0", "", ""]);
  });

  it("turns a bare code into words", () => {
    const code = (digits: string) => `code ${digits}`;
    expect(["٠٠123", "A123", ""].map((text) => displayName(text, code))).toEqual(["code 00123", "A123", ""]);
  });

  it("drops a number label only before a name", () => {
    expect(["12 - Olaya", "7 – الملقا", "12 - 3", "7"].map(locality)).toEqual([
      "Olaya",
      "الملقا",
      "12 - 3",
      "7",
    ]);
    expect(["0, 12 - Al Yasmin, Riyadh", "12 - Al Yasmin", "0، 12 - 3"].map(writtenAddress)).toEqual([
      "Al Yasmin, Riyadh",
      "12 - Al Yasmin",
      "0، 12 - 3",
    ]);
  });

  it.each<[object | undefined, AppLocale, string]>([
    [{ customerName: "شركة البناء", customerNameEn: "Build Co" }, "bn", "Build Co"],
    [{ customerName: "شركة البناء", customerNameEn: "Build Co" }, "ur", "شركة البناء"],
    [{ customerName: null, customerNameEn: "Build Co" }, "ar", "Build Co"],
    [{ customerName: "٥١٢" }, "en", "Customer 512"],
    [{ customerName: "000" }, "en", "Unnamed customer"],
    [undefined, "en", "Unnamed customer"],
  ])("labels the customer of %j in %s as %s", (stop, locale, label) => {
    expect(customerLabel(stop, t, locale)).toBe(label);
  });

  const address = { district: "12 - العليا", districtEn: "Olaya", street: "0", city: "Riyadh" };
  it.each<[Parameters<typeof addressLine>[0], AppLocale, string]>([
    [{ addressText: "حي العليا,شارع 12, 14, مساحة 1,5" }, "en", "حي العليا، شارع 12، 14، مساحة 1,5"],
    [{ addressText: "Olaya, Riyadh", address }, "ar", "Olaya, Riyadh"],
    [{ addressText: "0", address }, "en", "Olaya, Riyadh"],
    [{ address }, "ar", "العليا، Riyadh"],
    [{ address: { city: "Riyadh", street: "King Rd" } }, "ur", "King Rd, Riyadh"],
    [{ address: { city: "Riyadh", street: "King Rd" } }, "ar", "King Rd، Riyadh"],
    [null, "en", ""],
  ])("writes the address of %j in %s as %s", (site, locale, line) => {
    expect(addressLine(site, locale)).toBe(line);
  });
});
