import { complaints } from "../testing/complaints.ts";
import { canPrepareStaffAccess, isCompanySignIn } from "./company-sign-in.ts";
import { CreateUserSchema, UpdateUserSchema } from "./users.ts";

const user = { email: " Salem@Example.COM ", name: "سالم", role: "driver" };

test("a new user is read with a folded address and the defaults", () => {
  expect(CreateUserSchema.parse(user)).toEqual({
    email: "salem@example.com",
    name: "سالم",
    role: "driver",
    branchScope: [],
    employeeCode: null,
    accessExpiresAt: null,
    isTest: false,
    testStaff: null,
  });
});

test.each(["salem@example", "sa lem@example.com", "a@b@example.com", '"s"@example.com'])(
  "%s is no address",
  (email) => {
    expect(complaints(CreateUserSchema, { ...user, email })).toEqual(["email: Invalid email address"]);
  },
);

test("a hostile address is refused before its pattern can take long over it", () => {
  const started = performance.now();
  expect(complaints(CreateUserSchema, { ...user, email: `a@${".".repeat(300_000)}@` })).toHaveLength(1);
  expect(performance.now() - started).toBeLessThan(10_000);
});

test("a test account gets no powerful role", () => {
  const complaint = ["role: A test account is a salesman, dispatcher, driver or cashier"];
  expect(complaints(CreateUserSchema, { ...user, isTest: true })).toEqual([]);
  expect(complaints(CreateUserSchema, { ...user, isTest: true, role: "owner" })).toEqual(complaint);
  expect(complaints(CreateUserSchema, { ...user, role: "owner" })).toEqual([]);
});

test("an update changes something that exists", () => {
  expect(complaints(UpdateUserSchema, { employeeCode: null })).toEqual([]);
  for (const nothing of [{}, { password: "x" }]) {
    expect(complaints(UpdateUserSchema, nothing)).toEqual([": Provide at least one field"]);
  }
});

test.each([
  ["Salem@FIRM.example", true, true],
  ["Postmaster@firm.example", true, false],
  ["salem@mail.firm.example", false, false],
  ["salem@firmxexample", false, false],
  ["x@y@firm.example", false, false],
  ["x@firm.example@elsewhere.example", false, false],
  ["sa lem@firm.example", false, false],
  ["@firm.example", false, false],
  [null, false, false],
])("%s signs in for the company: %s, and may be prepared for staff: %s", (address, company, staff) => {
  expect(isCompanySignIn(address, "firm.example")).toBe(company);
  expect(canPrepareStaffAccess(address, "firm.example")).toBe(staff);
});

test("without a mail domain nobody is of the company", () => {
  expect(isCompanySignIn("x@", "")).toBe(false);
  expect(isCompanySignIn("x", "")).toBe(false);
});
