/*
 * Checks the reading of Arabic violation messages, field by field, and the deadlines that follow
 * from them. The reader is given whole messages or short fragments, and a field that the text
 * doesn't supply in a usable form must come out as null. The deadlines are tested on hand-made
 * notices, independently of the reader.
 */
import { noticeDeadlines, parseViolationNotice, type ViolationNotice } from "./violation-notice.ts";

/**
 * Cases spread their expected fields over this one, so a field that is filled by mistake fails as
 * well.
 */
const nothing: ViolationNotice = {
  kind: "unknown",
  violationNo: null,
  description: null,
  occurredAt: null,
  city: null,
  plate: null,
  amount: null,
  objectionDays: null,
  objectionDaysLeft: null,
  payDays: null,
  discountPercent: null,
};

test("a notice of a violation gives all that it says", () => {
  const message = `مخالفة مرورية: تجاوز السرعة المحددة
    رقم المخالفة: ١٢٣٤٥٦٧٨٩ التاريخ: ٢٠٢٦/٣/٧ الوقت: ٩:٠٥ المدينة: الرياض
    المركبة: أ ب ح ١٢٣٤ القيمة: ١٬٥٠٠٫٥٠ ريال. يمكنكم الاعتراض خلال مدة أقصاها (٣٠) يوماً
    أو المبادرة بالسداد خلال مدة أقصاها ١٥ يوم مع تخفيض قدره 25%`;
  expect(parseViolationNotice(message)).toEqual({
    kind: "violation",
    violationNo: "123456789",
    description: "تجاوز السرعة المحددة",
    occurredAt: "2026-03-07T09:05:00+03:00",
    city: "الرياض",
    plate: "ابح1234",
    amount: "1500.50",
    objectionDays: 30,
    objectionDaysLeft: null,
    payDays: 15,
    discountPercent: 25,
  });
});

// A violation number has 6 to 15 digits, so those of 5 and 16 are dropped whole, not shortened.
// The kind is "violation" only if a date, a plate or an amount accompanies the number; an amount
// of 0.00 counts as none.
test.each<[string, Partial<ViolationNotice>]>([
  ["", {}],
  ["رقم المخالفة: 123456789", { violationNo: "123456789" }],
  ["رقم المخالفة: 12345 القيمة: 75", { amount: "75.00" }],
  ["رقم المخالفة: 1234567890123456", {}],
  ["المخالفة رقم 123456 المبلغ 0.00", { violationNo: "123456" }],
  [
    "المتبقي (5) أيام من المدة المقررة للاعتراض على المخالفة رقم 123456",
    { kind: "objection_reminder", objectionDaysLeft: 5, violationNo: "123456" },
  ],
  [
    "نفيدكم بانتهاء مدة الاعتراض على رقم المخالفة: 123456 القيمة: 300 ونأمل المبادرة بالسداد خلال مدة أقصاها 15 يوم",
    { kind: "objection_closed", violationNo: "123456", amount: "300.00", payDays: 15 },
  ],
])("«%s»", (message, expected) => {
  expect(parseViolationNotice(message)).toEqual({ ...nothing, ...expected });
});

// The emoji takes two UTF-16 units, the 60th and 61st, so at the limit of 60 it is left out
// entirely instead of being cut in half.
test.each([
  ["المدينة: جدة التاريخ: 2026-03-07", "جدة"],
  ["المدينة: جدة التاريخية القيمة: 100", "جدة التاريخية"],
  ["المدينة: جدة المخالفة رقم 123456", "جدة"],
  ["المدينة: الوقت: 10:00", null],
  [`المدينة: ${"ب".repeat(59)}😀`, "ب".repeat(59)],
])("«%s» names the city %s", (message, city) => {
  expect(parseViolationNotice(message).city).toBe(city);
});

// «140 كم» would otherwise pass for a plate with the letters ك and م, and «رقم1234» for one with
// ر, ق and م. A plate labelled «رقم اللوحة» wins even if another stands earlier in the text.
test.each([
  ["رقم اللوحة: 1234 ا ب القيمة: 100", "اب1234"],
  ["المركبة رقم 1234 ا ب ح", "ابح1234"],
  ["المركبة رقم 1234 القيمة: 100", null],
  ["المركبة: ر ق م 1234", "رقم1234"],
  ["السيارة: ا ب ح 12345", null],
  ["المركبة: رقم1234", null],
  ["سرعة المركبة 140 كم/س", null],
  ["سرعة المركبة 140 كم/س رقم اللوحة: ا ب ح 1234", "ابح1234"],
  ["سرعة المركبة 140 كلم/س المركبة: ا ب ح 1234", "ابح1234"],
  ["المركبة: د ر 77 رقم اللوحة: ا ب ح 1234", "ابح1234"],
  ["السيارة: تويوتا رقم اللوحة: ر 5", "ر5"],
])("«%s» names the plate %s", (message, plate) => {
  expect(parseViolationNotice(message).plate).toBe(plate);
});

// February 30 fits the pattern and is refused only when the finished instant is validated. With
// «م» 09:05 becomes 21:05, while 12:05 and 14:05 stay; with «ص» 12:05 becomes 00:05. The م of
// «مدينة» doesn't count, because another letter follows it.
test.each([
  ["التاريخ: 2026-03-07", "2026-03-07T00:00:00+03:00"],
  ["التاريخ: 2026-13-07", null],
  ["التاريخ: 2026-02-30", null],
  ["التاريخ: 2026-03-07 الوقت: 24:10", null],
  ["التاريخ: 2026-03-07 الوقت: 09:05 م", "2026-03-07T21:05:00+03:00"],
  ["التاريخ: 2026-03-07 الوقت: 9:05:30 مساءً", "2026-03-07T21:05:00+03:00"],
  ["التاريخ: 2026-03-07 الوقت: 12:05 م", "2026-03-07T12:05:00+03:00"],
  ["التاريخ: 2026-03-07 الوقت: 14:05 م", "2026-03-07T14:05:00+03:00"],
  ["التاريخ: 2026-03-07 الوقت: 12:05 ص", "2026-03-07T00:05:00+03:00"],
  ["التاريخ: 2026-03-07 الوقت: 09:05 مدينة الرياض", "2026-03-07T09:05:00+03:00"],
  ["التاريخ: 1447-09-18", null],
  ["الوقت: 10:10", null],
])("«%s» is the instant %s", (message, occurredAt) => {
  expect(parseViolationNotice(message).occurredAt).toBe(occurredAt);
});

// A colon ends a heading only if «مخالف» stands before it, so the first text keeps its colon. The
// third gives null because the description is sought before «رقم المخالفة», in that word order.
test.each([
  ["عدم ربط الحزام: السائق - رقم المخالفة: 123456", "عدم ربط الحزام: السائق"],
  ["رقم المخالفة: 123456 قطع الإشارة", null],
  ["قطع الإشارة، المخالفة رقم 123456", null],
  [`😀${"ب".repeat(199)} رقم المخالفة`, "ب".repeat(199)],
])("«%s» describes the offence as %s", (message, description) => {
  expect(parseViolationNotice(message).description).toBe(description);
});

// The text offers a thousand places where the pattern for a reminder can begin, and no space to
// stop it.
test("a long message without spaces doesn't hold up the reader", () => {
  const started = performance.now();
  parseViolationNotice("متبق1يوم".repeat(1000));
  expect(performance.now() - started).toBeLessThan(1000);
});

// In "150,50, payable" the first comma precedes two digits and becomes the decimal point; the
// second has no digit after it and ends the amount.
test.each([
  ["150,00", "150.00"],
  ["150,50, payable", "150.50"],
  ["1,500", "1500.00"],
  ["١،٥٠٠", "1500.00"],
  ["1,500,000.5", "1500000.50"],
  ["١٥٠،٥٠ ريال", "150.50"],
  ["300، والمدة", "300.00"],
])("a fine of %s is one of %s riyals", (written, amount) => {
  expect(parseViolationNotice(`القيمة: ${written}`).amount).toBe(amount);
});

const none = { objectionBy: null, objectionClosedOn: null, payBy: null };

// All cases are received on 2026-03-09. An offence dated March 12 is later than that, so its 30
// days run from March 9 to April 8. `payDays` sets a date only once objecting is over, and
// `objectionDays` no longer matters then.
test.each<[string, Partial<ViolationNotice>, object]>([
  [
    "the time to object runs from the offence's Riyadh day",
    { kind: "violation", occurredAt: "2026-03-07T23:30:00+03:00", objectionDays: 30, payDays: 15 },
    { objectionBy: "2026-04-06" },
  ],
  [
    "or from the day of receipt when that is earlier",
    { kind: "violation", occurredAt: "2026-03-12T00:00:00+03:00", objectionDays: 30 },
    { objectionBy: "2026-04-08" },
  ],
  ["a notice without a period sets no deadline", { kind: "violation", payDays: 15 }, {}],
  [
    "a reminder counts from its receipt",
    { kind: "objection_reminder", objectionDaysLeft: 5 },
    { objectionBy: "2026-03-14" },
  ],
  [
    "when objecting is over, the time to pay begins",
    { kind: "objection_closed", payDays: 15, objectionDays: 30 },
    { objectionClosedOn: "2026-03-09", payBy: "2026-03-24" },
  ],
])("%s", (_, notice, deadlines) => {
  expect(noticeDeadlines({ ...nothing, ...notice }, "2026-03-09")).toEqual({ ...none, ...deadlines });
});
