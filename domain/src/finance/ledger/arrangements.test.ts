/*
 * Checks how ledger lines are sorted by narrative and account, and how the names in them are
 * matched to suppliers, staff and customers. The first tests send one built line per case through
 * `classifyArrangement`; the later ones build a small matcher from lists of names and ask it
 * directly. The firm's accounts are module-wide settings, not arguments, so the test without them
 * has to run before the block that configures them. The name tests pass no accounts.
 */
import { configureArrangementAccounts } from "./arrangement-accounts.ts";
import { createArrangementMatcher } from "./arrangement-matcher.ts";
import { type ArrangementLine, classifyArrangement } from "./arrangement-rules.ts";

/**
 * The keys double as the expected accounts in the table below. The default account "5" of `line`
 * is none of these codes.
 */
const codes = {
  earnedDiscountAccount: "100000001",
  customerDiscountAccount: "100000002",
  commissionAccount: "100000003",
  incentiveAccount: "100000004",
  donationsAccount: "100000005",
  extraArrangementAccount: "100000006",
};

/**
 * Unless a case changes the account, the narrative alone has to decide. The entry date matters for
 * narratives that name no year: on 2025-01-20, March has yet to come and means March 2024, while
 * the first quarter has begun and means 2025.
 */
const line = (description: string, changes: Partial<ArrangementLine> = {}): ArrangementLine => ({
  description,
  accountCode: "5",
  accountName: null,
  credit: "0",
  entryDate: "2025-01-20",
  ...changes,
});
/**
 * Credit stays zero unless given, because `customer_in_earned_discount` asks for more than zero.
 * With 150 «خصم للعميل» is misbooked; with "0" the same text on the same account falls through to
 * `discount_to_customer`.
 */
const on = (account: keyof typeof codes, credit: string | number = "0") => ({
  accountCode: codes[account],
  credit,
});

test("without the firm's accounts, texts alone decide", () => {
  // The code and the credit of 5 would make this a misbooked line if the account were known. As it
  // isn't yet, the first rule fails, the narrative decides, and there is no account to expect.
  expect(classifyArrangement(line("خصم للعميل", on("earnedDiscountAccount", 5)))).toMatchObject({
    kind: "customer_discount",
    expectedAccount: null,
  });
});

describe("with the firm's accounts", () => {
  // A hook runs only when the tests of this block start, not while the file is being read, so the
  // test above still finds no accounts.
  beforeAll(() => configureArrangementAccounts(codes));

  // Each row gives the narrative, the changes to the line, the deciding rule and the key of the
  // account where the line belongs. Null means that it is already there or that its kind has no
  // such account. Several rows guard the order of the rules: «عمولة كهربائي» on the commission
  // account would also satisfy `staff_commission`, so the outsider rule must come first. Others
  // guard near misses, such as «مدى», which rules out a commission after «مبيعات» but not in «على
  // مدى الربع» (over the quarter).
  test.each([
    [
      "خصم للعميل",
      on("earnedDiscountAccount", 150),
      "customer_in_earned_discount",
      "customerDiscountAccount",
    ],
    ["خصم للعميل", on("earnedDiscountAccount"), "discount_to_customer", "customerDiscountAccount"],
    ["عمولة مندوب خارجي", on("donationsAccount"), "commission_in_donations", "commissionAccount"],
    ["عمولة كهربائي", {}, "outside_commission", "commissionAccount"],
    ["عمولة كهربائي", on("commissionAccount"), "outside_commission", null],
    ["عمولة للسباكين", {}, "outside_commission", "commissionAccount"],
    ["عمولة محمد قسم السباكة", on("commissionAccount"), "staff_commission", null],
    ["عمولة أعمال سباكة", on("commissionAccount"), "outside_commission", null],
    ["عمولة لمقاولي السباكة", on("commissionAccount"), "outside_commission", null],
    ["عمولة مقاولين سباكة", on("commissionAccount"), "outside_commission", null],
    ["حافز فني كهرباء", on("incentiveAccount"), "outside_incentive", null],
    ["مندوب خارجي", on("commissionAccount"), "outside_representative", null],
    ["مندوب خارجي", {}, "ordinary_entry", null],
    ["فوائد التمويل", {}, "financing_interest_or_margin", null],
    ["شطب حساب السلف", {}, "advance_write_off", null],
    ["حافز سائق", {}, "staff_incentive", "incentiveAccount"],
    ["خصم سداد الرصيد بالكامل", {}, "full_or_early_payment", "earnedDiscountAccount"],
    ["خصم سداد كامل", on("earnedDiscountAccount"), "full_or_early_payment", null],
    ["خصم السداد المبكر", {}, "full_or_early_payment", "earnedDiscountAccount"],
    ["عمولة مبيعات مدى", { accountName: "عمولات بنكية" }, "ordinary_entry", null],
    ["عمولات بنكية", on("commissionAccount"), "arrangement_account_unmatched", null],
    ["عمولة على مدى الربع", on("commissionAccount"), "staff_commission", null],
    ["عمولة مبيعات محمد تحويل بنكي", {}, "staff_commission", "commissionAccount"],
    ["شيء", on("customerDiscountAccount"), "arrangement_account_unmatched", null],
    ["شيء", { accountName: "مكافآت الموظفين" }, "arrangement_account_unmatched", null],
    ["شيء", { accountName: "مخصص مكافأة نهاية الخدمة" }, "ordinary_entry", null],
    ["شيء", { accountName: "مكافحة الحشرات" }, "ordinary_entry", null],
    ["شيء", { accountName: "عمولات بطاقات الائتمان" }, "ordinary_entry", null],
    ["شيء", { accountName: "عمولة السداد بالبطاقات" }, "ordinary_entry", null],
    ["شراء قرطاسية", {}, "ordinary_entry", null],
  ] as const)("«%s» with %j is decided by %s", (description, changes, rule, expected) => {
    // Compares only the rule and the account, so a changed `kind` would go unnoticed here.
    // `expected &&` lets null through and turns a key into its code.
    expect(classifyArrangement(line(description, changes))).toMatchObject({
      rule,
      expectedAccount: expected && codes[expected],
    });
  });

  // Each row gives the narrative, the period, its first and last day, and the payee. A period may
  // be known without its dates: 31/2/2024 is no real day, so the line stays a "bill" with null
  // dates. Numbers count as years only within limits (2015 and 2026 do, 2014 and 2027 don't), and
  // «2000 ريال» is an amount. Words that look like periods or phrases may belong to a name, as in
  // «سعد الشهري» and «محمد حسب الله». Where two people could be meant, the payee is mostly null.
  test.each<[string, string, string | null, string | null, string | null]>([
    ["خصم فاتورة مشتريات 12/3/2024", "bill", "2024-03-12", "2024-03-12", null],
    ["خصم فاتورة مشتريات ١٢/٣/٢٠٢٤", "bill", "2024-03-12", "2024-03-12", null],
    ["خصم فاتورة مشتريات 31/2/2024", "bill", null, null, null],
    ["حافز مبيعات مارس / محمد سالم", "month", "2024-03-01", "2024-03-31", "محمد سالم"],
    ["عمولة شهر 3/2024", "month", "2024-03-01", "2024-03-31", null],
    [
      "خصم مكتسب شركة الخليج للتجارة عن الربع الاول 2024",
      "quarter",
      "2024-01-01",
      "2024-03-31",
      "شركة الخليج للتجارة",
    ],
    [
      "خصم مكتسب شركة الخليج للتجارة (الربع الثاني 2024)",
      "quarter",
      "2024-04-01",
      "2024-06-30",
      "شركة الخليج للتجارة",
    ],
    [
      "خصم شركة الخليج (فرع الرياض) ـ شهر مارس",
      "month",
      "2024-03-01",
      "2024-03-31",
      "شركة الخليج (فرع الرياض)",
    ],
    ["خصم مكتسب مؤسسة عنيزة للتجارة", "none", null, null, "مؤسسة عنيزة للتجارة"],
    ["حافز اداء احمد علي عن شهر مارس", "month", "2024-03-01", "2024-03-31", "احمد علي"],
    ["الربع الرابع", "quarter", "2024-10-01", "2024-12-31", null],
    ["النصف الثاني 2024", "half", "2024-07-01", "2024-12-31", null],
    ["للشهر 13 2023", "month", null, null, null],
    ["ربع سنوي", "quarter", null, null, null],
    ["الخصم ربع السنوي 2024", "quarter", null, null, null],
    ["الخصم النصف السنوي 2024", "half", null, null, null],
    ["خصم الربع الأخير 2024", "quarter", "2024-10-01", "2024-12-31", null],
    ["خصم النصف الأخير 2024", "half", "2024-07-01", "2024-12-31", null],
    ["عمولة النصف الأخير من شهر مارس", "month", "2024-03-01", "2024-03-31", null],
    ["النصف الأول من 2025", "half", "2025-01-01", "2025-06-30", null],
    ["النصف الأول من يناير الى يونيو", "half", "2025-01-01", "2025-06-30", null],
    ["2023م", "year", "2023-01-01", "2023-12-31", null],
    ["شيء / 55", "none", null, null, null],
    ["عمولة شهر مارس 2000 ريال / محمد سالم", "month", "2024-03-01", "2024-03-31", "محمد سالم"],
    ["عمولة مارس خالد 2000 ريال", "month", "2024-03-01", "2024-03-31", "خالد"],
    ["سنة 2014", "none", null, null, null],
    ["سنة 2015", "year", "2015-01-01", "2015-12-31", null],
    ["سنة 2026", "year", "2026-01-01", "2026-12-31", null],
    ["سنة 2027", "none", null, null, null],
    ["عمولة الموظف خالد بمبلغ 500 ريال", "none", null, null, "خالد"],
    ["عمولة الموظف محمد حسب الله حسب الاتفاق", "none", null, null, "محمد حسب الله"],
    ["خصم مكتسب شركة رقم واحد فاتورة رقم 55", "none", null, null, "شركة رقم واحد"],
    ["عمولة الموظف سعد الشهري عن شهر مارس", "month", "2024-03-01", "2024-03-31", "سعد الشهري"],
    ["عمولة المندوب فهد عن شهر مارس", "month", "2024-03-01", "2024-03-31", "المندوب فهد"],
    ["عمولة المندوب عن شهر مارس", "month", "2024-03-01", "2024-03-31", null],
    ["عمولة المندوب عن شهر مارس فهد", "month", "2024-03-01", "2024-03-31", "فهد"],
    ["عمولة الكهربائي خالد عن طريق المندوب فهد", "none", null, null, "خالد"],
    ["عمولة المهندس خالد عن طريق المندوب فهد", "none", null, null, null],
    ["عمولة المهندس خالد بواسطة المندوب فهد", "none", null, null, null],
    ["عمولة المعلم حسن - المندوب فهد", "none", null, null, null],
    ["صرف عمولة مبيعات المندوب فهد", "none", null, null, "المندوب فهد"],
    ["عمولة بواسطة المندوب فهد", "none", null, null, "المندوب فهد"],
    ["عمولة شهر 3 المندوب فهد", "month", "2024-03-01", "2024-03-31", "المندوب فهد"],
    ["حافز شهر 3 السائق عمران", "month", "2024-03-01", "2024-03-31", "السائق عمران"],
    ["عمولة فاتورة 1234 المندوب فهد", "none", null, null, "المندوب فهد"],
    ["عمولة الربع الأول المندوب فهد", "quarter", "2025-01-01", "2025-03-31", "المندوب فهد"],
    ["عمولة مبيعات شهر 3 المندوب فهد", "month", "2024-03-01", "2024-03-31", "المندوب فهد"],
    ["عمولة المعلم حسن شهر 3 - المندوب فهد", "month", "2024-03-01", "2024-03-31", null],
    ["المندوب فهد عمولة مارس", "month", "2024-03-01", "2024-03-31", "المندوب فهد"],
    ["صرف مكافأة المندوب فهد", "none", null, null, "المندوب فهد"],
    ["صرف مكافأة الفني المندوب فهد", "none", null, null, null],
    ["حافز للسائق عمران", "none", null, null, "للسائق عمران"],
    ["حافز عدم الحوادث للسائق سالم", "none", null, null, "للسائق سالم"],
    ["خصم مصنع الجزيرة الربع الاول", "quarter", "2025-01-01", "2025-03-31", "مصنع الجزيرة"],
    ["خصم بضاعة مصنع الجزيرة من شركة النخبة", "none", null, null, "شركة النخبة"],
  ])("«%s» is about %s from %s to %s, for %s", (description, rebatePeriod, periodStart, periodEnd, payee) => {
    // No matcher is needed, since it only influences the first rule and neither the period nor the
    // payee.
    expect(classifyArrangement(line(description))).toMatchObject({
      rebatePeriod,
      periodStart,
      periodEnd,
      payee,
    });
  });
});

test("a name counts when it stands for one alone", () => {
  // Kept in variables so that `toBe` can show that the matcher hands back the very object it was
  // given.
  const [gulf, east] = [{ name: "شركة الخليج للتجارة" }, { name: "مؤسسة الشرق والخليج" }];
  // The lists are suppliers, employees, sales representatives and customers, in that order. They
  // overlap on purpose: «الخليج» occurs in several names, two employees are called «علي», «الدار»
  // is there twice, and «زيد» is an inactive employee with an active representative's code.
  const matcher = createArrangementMatcher(
    [gulf!, east!, { name: "شركة الخليج الدولية" }],
    [
      { id: "1", name: "محمد سالم", status: "active" },
      { id: "2", name: "علي حسن", status: "active" },
      { id: "3", name: "علي عمر", status: "active" },
      { id: "4", name: "زيد", status: "inactive" },
    ],
    [
      { code: "7", name: "محمد س", isActive: true, employeeId: "1" },
      { code: "8", name: "فهد", isActive: true, employeeId: null },
      { code: "9", name: "زيد", isActive: true, employeeId: "4" },
    ],
    [
      { name: "بيت البناء" },
      { name: "الدار" },
      { name: "الدار" },
      { name: "خليج الدهان" },
      { name: "الخليج" },
    ],
  );
  // «الخليج» alone fits several suppliers, but only one of them also has «للتجارة».
  expect(matcher.supplier("الخليج للتجارة")).toBe(gulf);
  // A shared word decides nothing, and neither do the words of «الشرق والخليج» turned round. With
  // an empty first text, the second argument finds the supplier.
  expect([
    matcher.supplier("خصم الخليج"),
    matcher.supplier("الخليج الشرق"),
    matcher.supplier("", "الدولية"),
  ]).toEqual([null, null, { name: "شركة الخليج الدولية" }]);
  // Representative 7 is linked to employee 1, so both count as one person: the employee is
  // returned under the full name, and `repCode` stays null.
  expect(matcher.staff("الموظف محمد")).toEqual({ employeeId: "1", repCode: null, name: "محمد سالم" });
  // A representative without an employee is found by code. «علي» fits two people and «علي سعد»
  // neither of them, while «زيد» stays unmatched although his representative's code is active.
  // "constructor" is a property that plain objects inherit, so a lookup by name mustn't take it
  // for a person.
  expect([
    matcher.staff("فهد")?.repCode,
    matcher.staff("علي"),
    matcher.staff("علي عمر")?.employeeId,
    matcher.staff("علي سعد"),
    matcher.staff("زيد"),
    matcher.staff("constructor"),
  ]).toEqual(["8", null, "3", null, null, null]);
  // `map` passes the method without its object and adds an index, so `isCustomer` must work
  // without `this` and ignore further arguments.
  expect(["بيت البناء", "الدار", "الخليج", "", null].map(matcher.isCustomer)).toEqual([
    ...[true, false, false, false, false],
  ]);
});

// Part of a name is enough if the rest is wording about discounts, invoices or periods. A foreign
// word such as «للديكور» rules the supplier out, and sharing only general words like «شركة» and
// «للمقاولات» doesn't count.
test.each([
  ["دار البناء", true],
  ["خصم كمية دار على مشتريات مارس", true],
  ["دار خصم كمية حسب الاتفاق", true],
  ["شركة دار فاتورة رقم 1234", true],
  ["دار للديكور", false],
  ["خصم الربع الاول 2024 دار", true],
  ["شركة دار البنا للمقاولات", true],
  ["شركة دار البناء و التعمير للمقاولات فرع الرياض", true],
  ["شركة كادل للمقاولات", false],
  ["مؤسسة دار العمارة", false],
  ["شركة الأفق و الشرق", false],
])("«%s» is the supplier: %s", (name, isSupplier) => {
  const supplier = { name: "شركة دار البناء و التعمير للمقاولات" };
  // A second supplier bears the name of a city, so «فرع الرياض» behind the first one's name
  // mustn't make the match ambiguous.
  const matcher = createArrangementMatcher([supplier, { name: "الرياض" }], [], []);
  expect(matcher.supplier(name)).toBe(isSupplier ? supplier : null);
});

// A city behind a name is ignored unless suppliers differ by it: «البرج» exists for الرياض and
// جدة, so «البرج الدمام» is neither. «الخبر» alone finds the supplier of that name, but behind
// «الوميض» it is only a city.
test.each([
  ["المرساة الرياض", "المرساة للأدوات الصحية"],
  ["المرساة جدة", "المرساة للأدوات الصحية"],
  ["شركة المرساة للأدوات الصحية - المدينة المنورة", "المرساة للأدوات الصحية"],
  ["المرساة الرياض للنقليات", null],
  ["البرج الرياض عن شهر مارس", "البرج الرياض"],
  ["البرج الدمام", null],
  ["المدى جدة", null],
  ["مصابيح الرياض", null],
  ["الوميض الخبر", null],
  ["الخبر", "الخبر للحديد"],
  ["شركة رقم واحد الرياض", "رقم واحد"],
  ["مصنع نور", null],
  ["نور الشرق", null],
])("«%s» names the supplier %s, whatever the city behind the name", (text, name) => {
  const suppliers = [
    ...["المرساة للأدوات الصحية", "البرج الرياض", "البرج جدة", "المدى الرياض"],
    ...["مصابيح الربيع", "الخبر للحديد", "مصنع الرياض للعدد", "رقم واحد", "واحد للعدد", "انوار الشرق"],
  ].map((each) => ({ name: each }));
  expect(createArrangementMatcher(suppliers, [], []).supplier(text)?.name ?? null).toBe(name);
});

// Titles, amounts, branches and periods around a name are ignored, but another name contradicts:
// «محمد سالم» isn't «محمد بن خالد العتيبي», though «محمد العتيبي» may skip the middle. «فهد سالم»
// fits «فهد س», as an initial stands for a longer name. «على» (on) isn't the name «علي», which
// leaves «سليم», shared by two.
test.each([
  ["محمد", true],
  ["محمد العتيبي", true],
  ["مندوب المبيعات محمد بن خالد عتيبي", true],
  ["للسائق محمد", true],
  ["محمد نقدا", true],
  ["محمد بمبلغ 500 ريال", true],
  ["محمد بشيك رقم 55", true],
  ["محمد حسب الاتفاق", true],
  ["محمد حسب الرسول", false],
  ["محمد (السائق) قسم السباكة", true],
  ["محمد (سالم)", false],
  ["محمد سالم", false],
  ["محمد بن سالم", false],
  ["عبد الله", true],
  ["عبدالله القحطاني", true],
  ["عبد الرحمن القحطاني", false],
  ["محمد عن شهر مارس 2024", true],
  ["محمد فرع الرياض", true],
  ["فهد سالم", true],
  ["ناصر علي السائق", true],
  ["ناصر حسن السائق", false],
  ["علاء الدين خالد", false],
  ["وليد", true],
  ["أ. ابوبكر محمد", true],
  ["أبو محمد", false],
  ["نورالدين", true],
  ["سعد محمد", false],
  ["سعد محمد الحربي", true],
  ["سعد محمد السيد الرياض", true],
  ["سليم على مبيعات مارس", false],
  ["سليم علي", true],
  ["سعد محمد العتيبي", false],
])("the name «%s» is one of the staff's: %s", (name, isStaff) => {
  // Some names differ only in their last part, such as the two beginning with «سعد محمد», so the
  // shorter form must find nobody.
  const staff = [
    ...["محمد بن خالد العتيبي", "عبد الله سعد القحطاني", "فهد س"],
    ...["علاء الدين سعد", "وليد", "الوليد", "ناصر علي السائق"],
    ...["أبو بكر محمد", "نور الدين", "سعد محمد الحربي", "سعد محمد السيد", "سليم علي", "سليم خان"],
  ];
  const employees = staff.map((each) => ({ id: each, name: each, status: "active" }));
  // Shows only whether somebody is found, not who it is.
  expect(createArrangementMatcher([], employees, []).staff(name) !== null).toBe(isStaff);
});
