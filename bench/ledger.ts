import { configureArrangementAccounts } from "@tarvo/domain/finance/ledger/arrangement-accounts";
import { createArrangementMatcher } from "@tarvo/domain/finance/ledger/arrangement-matcher";
import { type ArrangementLine, classifyArrangement } from "@tarvo/domain/finance/ledger/arrangement-rules";
import { normalizeArabic, normalizeDigits } from "@tarvo/domain/foundation/text";
import { type Measure, medianMs } from "./measure";

const LINES = 100_000;
const MOST_MS = 2000;

const NARRATIVES = [
  "قيد إثبات مبيعات نقدية فرع الحرمل رقم",
  "خصم مكتسب شركة الخليج للتجارة عن الربع الاول 2024",
  "عمولة مندوب مبيعات شهر 3/2024",
  "سداد فاتورة كهرباء المستودع الرئيسي",
  "حافز اداء احمد علي عن شهر مارس / محمد سالم",
  "خصم فاتورة مشتريات 12/3/2024",
  "تحويل بنكي من حساب إلى حساب",
  "مصروفات نثرية متنوعة",
];

/** A year's ledger sorted into arrangements, against folding its descriptions once. */
export function benchLedger(): Measure[] {
  configureArrangementAccounts({
    earnedDiscountAccount: "100000001",
    customerDiscountAccount: "100000002",
    commissionAccount: "100000003",
    incentiveAccount: "100000004",
    donationsAccount: "100000005",
    extraArrangementAccount: "100000006",
  });
  const names = Array.from({ length: 2000 }, (_, i) => ({ name: `شركة المورد ${i} للتجارة` }));
  const matcher = createArrangementMatcher(names, [], [], names);
  const lines = Array.from({ length: LINES }, (_, i): ArrangementLine => ({
    description: `${NARRATIVES[i % NARRATIVES.length]} ${i}`,
    accountCode: String(100_000_001 + (i % 40)),
    accountName: `حساب ${i % 400}`,
    credit: String(i % 3),
    entryDate: "2024-05-12",
  }));
  return [
    {
      name: `arrangements in ${LINES} ledger lines`,
      ms: medianMs(() => lines.forEach((line) => classifyArrangement(line, matcher))),
      baseline: "folding the descriptions",
      baselineMs: medianMs(() =>
        lines.forEach(({ description }) => normalizeArabic(normalizeDigits(description ?? ""))),
      ),
      limitMs: MOST_MS,
    },
  ];
}
