import { type Role } from "@tarvo/domain/foundation/roles";

/** Someone who can sign in: one for each role, and a few more where a day needs two of a kind. */
export interface Person {
  sub: string;
  email: string;
  nameAr: string;
  nameEn: string;
  role: Role;
  branchCode: string | null;
  employeeCode: string | null;
  isTest: boolean;
  /** Shares the position through duty shifts instead of trip by trip. */
  dutyTracking: boolean;
}

const person = (
  role: Role,
  number: number,
  nameAr: string,
  nameEn: string,
  more: Partial<Person> = {},
): Person => ({
  sub: `00000000-0000-4000-8000-${String(number).padStart(12, "0")}`,
  email: `${nameEn.toLowerCase().replace(/ /g, ".")}@kelto.example`,
  nameAr,
  nameEn,
  role,
  branchCode: "BR-HM1",
  employeeCode: `E${1000 + number}`,
  isTest: false,
  dutyTracking: false,
  ...more,
});

export const people: readonly Person[] = [
  person("driver", 1, "سالم الحربي", "Salem Alharbi", { dutyTracking: true }),
  person("driver", 2, "عمران خان", "Imran Khan"),
  person("driver", 3, "سائق تجريبي", "Trial Driver", { isTest: true, dutyTracking: true }),
  person("salesman", 4, "فهد القحطاني", "Fahad Alqahtani"),
  person("owner", 5, "ناصر العتيبي", "Nasser Alotaibi", { branchCode: null }),
  person("branch_manager", 6, "ماجد الشمري", "Majed Alshammari"),
  person("cashier", 7, "بدر المطيري", "Badr Almutairi"),
  person("warehouse", 8, "محمد رحمن", "Mohammed Rahman"),
  person("finance_manager", 9, "خالد الزهراني", "Khalid Alzahrani", { branchCode: null }),
  person("accountant", 10, "يوسف حسن", "Yousef Hassan", { branchCode: null }),
  person("dispatcher", 11, "عبدالله الدوسري", "Abdullah Aldosari"),
];
