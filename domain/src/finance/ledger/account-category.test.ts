/*
 * Pins the category that an account gets from its type, its parent's name and its own name, in
 * Arabic or English, and the sign with which its debits and credits enter the profit and loss. The
 * cases mostly set these hints against each other, so a change to one keyword or to their
 * precedence shows up here.
 */
import { classifyAccount, pnlAmount } from "./account-category.ts";

// A clear type outweighs the name: "Sales" under Assets stays on the balance sheet, and "Rent"
// under Revenue is other income. Without a type the parent can decide, so "Rent" under current
// liabilities is a balance sheet account, yet with type Expenses it is rent. Types that name both
// sides or the whole statement, such as "Income statement", leave the choice to the name. Accrued
// salaries stay on the balance sheet even under a salaries parent.
test.each([
  [{ name: "مصروفات بنكية" }, "bank_charges"],
  [{ name: "Accumulated depreciation" }, "balance_sheet"],
  [{ name: "رواتب مستحقة" }, "balance_sheet"],
  [{ name: "Cost of sales" }, "cogs"],
  [{ name: "Income tax" }, "zakat_tax"],
  [{ name: "الزكاة الشرعية" }, "zakat_tax"],
  [{ name: "والمبيعات" }, "revenue"],
  [{ name: "بنكية" }, "unclassified"],
  [{ type: "Assets", name: "Sales" }, "balance_sheet"],
  [{ type: "Revenue", name: "Sales returns" }, "sales_returns"],
  [{ type: "Revenue", name: "Rent" }, "other_income"],
  [{ type: "Revenue", name: "Bank" }, "other_income"],
  [{ type: "Revenue", name: "Misc" }, "other_income"],
  [{ type: "Expenses", name: "إيرادات متنوعة" }, "admin_other"],
  [{ type: "Expenses", name: "Cash" }, "admin_other"],
  [{ type: "Expenses", name: "Misc" }, "unclassified"],
  [{ type: null, parentName: "الخصوم المتداولة", name: "Rent" }, "balance_sheet"],
  [{ type: "Expenses", parentName: "الخصوم المتداولة", name: "Rent" }, "rent"],
  [{ parentName: "مصاريف إدارية", name: "Misc" }, "admin_other"],
  [{ name: "Cash sales" }, "revenue"],
  [{ name: "صندوق المبيعات النقدية" }, "balance_sheet"],
  [{ type: "إيرادات", parentName: "المبيعات", name: "مبيعات العملاء بالآجل" }, "revenue"],
  [{ parentName: "المبيعات", name: "مبيعات نقدية" }, "revenue"],
  [{ parentName: "المبيعات", name: "خصم كمية" }, "sales_discounts"],
  [{ parentName: "المبيعات", name: "تكلفة المبيعات" }, "cogs"],
  [{ parentName: "Revenue", name: "Bank interest" }, "other_income"],
  [{ type: "Income", parentName: "Revenue", name: "Discount received" }, "other_income"],
  [{ type: "مصروفات", name: "رواتب موظفي المبيعات" }, "salaries"],
  [{ parentName: "Selling expenses", name: "Salaries of sales staff" }, "salaries"],
  [{ parentName: "الرواتب والأجور", name: "رواتب مستحقة" }, "balance_sheet"],
  [{ parentName: "Head office", name: "Cash" }, "balance_sheet"],
  [{ type: "Income statement", name: "Rent" }, "rent"],
  [{ type: "Cost of revenue", name: "Cost of sales" }, "cogs"],
  [{ type: "إيرادات ومصروفات", name: "رواتب" }, "salaries"],
  [{ type: "تكاليف", name: "إيرادات متنوعة" }, "admin_other"],
  [{ type: "تكاليف", parentName: "تكلفة المبيعات", name: "مخزون أول المدة" }, "cogs"],
  [{ type: "تكاليف", parentName: "المشتريات", name: "مشتريات نقدية" }, "unclassified"],
  [{ type: "مصروفات", parentName: "المصروفات", name: "المشتريات" }, "unclassified"],
  [{ type: "مصروفات", parentName: "مصروفات إدارية", name: "مشتريات أدوات نظافة" }, "admin_other"],
  [{ name: "مردودات ومسموحات المبيعات" }, "sales_returns"],
  [{ name: "عمولات ومصاريف بنكية" }, "bank_charges"],
  [{ parentName: "Bank charges", name: "Commission" }, "bank_charges"],
  [{ name: "أجور نقل" }, "vehicles"],
  [{ name: "constructor" }, "unclassified"],
  [{}, "unclassified"],
] as const)("the account %j is %s", (account, category) => {
  expect(classifyAccount(account)).toBe(category);
});

test("income counts its credits, everything else its debits", () => {
  // Debit comes before credit in the arguments. Revenue gives 1500 - 100 = 1400 and returns give
  // 300 - 20 = 280; 5 - 9 = -4 shows that a credit surplus stays negative instead of stopping at
  // zero.
  expect([
    pnlAmount("revenue", 100, 1500),
    pnlAmount("sales_returns", 300, 20),
    pnlAmount("unclassified", 5, 9),
  ]).toEqual([1400, 280, -4]);
});
