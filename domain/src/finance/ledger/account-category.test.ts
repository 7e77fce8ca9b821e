import { classifyAccount, pnlAmount } from "./account-category.ts";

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
  [{ name: "constructor" }, "unclassified"],
  [{}, "unclassified"],
] as const)("the account %j is %s", (account, category) => {
  expect(classifyAccount(account)).toBe(category);
});

test("income counts its credits, everything else its debits", () => {
  expect([
    pnlAmount("revenue", 100, 1500),
    pnlAmount("sales_returns", 300, 20),
    pnlAmount("unclassified", 5, 9),
  ]).toEqual([1400, 280, -4]);
});
