import { type Role, ROLES } from "../../foundation/roles.ts";
import { complaints } from "../../testing/complaints.ts";
import {
  canCorrectEnglishName,
  ENGLISH_NAME_KINDS,
  EnglishNameEditSchema,
  REPEATED_VALUE_KINDS,
} from "./english-names.ts";

const managed = (...kinds: string[]) => [...kinds, ...REPEATED_VALUE_KINDS];

test.each<[Role, readonly string[]]>([
  ["owner", ENGLISH_NAME_KINDS],
  ["branch_manager", managed("item", "customer", "supplier", "employee", "region")],
  ["finance_manager", managed("item", "customer", "supplier", "account", "region")],
])("a %s corrects the names of %j", (role, kinds) => {
  expect(ENGLISH_NAME_KINDS.filter((kind) => canCorrectEnglishName(role, kind))).toEqual(kinds);
});

test("nobody else corrects any name", () => {
  const others = ROLES.filter((role) => !["owner", "branch_manager", "finance_manager"].includes(role));
  expect(
    others.filter((role) => ENGLISH_NAME_KINDS.some((kind) => canCorrectEnglishName(role, kind))),
  ).toEqual([]);
});

const english = ["nameEn: Use English for the translated value"];
const invalid = ["nameEn: Invalid name"];
test.each([
  ["city", " North 2 ", []],
  ["city", "2", []],
  ["city", "-", english],
  ["city", "الرياض", english],
  ["city", "Riyadh، East", english],
  ["item", "كوع", []],
  ["item", "  ", invalid],
  ["item", "a\0b", invalid],
  ["item", "a\ud83d", invalid],
  ["item", "😀", []],
])("the English name of a %s as %j", (kind, nameEn, expected) => {
  expect(complaints(EnglishNameEditSchema, { kind, key: "1", nameEn })).toEqual(expected);
});
