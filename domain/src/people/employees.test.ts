import { complaints } from "../testing/complaints.ts";
import { CreateEmployeeSchema, EmployeeSchema, UpdateEmployeeSchema } from "./employees.ts";

const salem = { code: "E1", name: "سالم", role: "driver", branchCode: "BR-HM1" };

test.each(["0501234567", "+966 50 123 4567", "٠٥٠١٢٣٤٥٦٧", "0126543210"])(
  "the phone %s is kept as typed",
  (phone) => {
    expect(CreateEmployeeSchema.parse({ ...salem, phone: ` ${phone} ` })).toEqual({
      ...salem,
      phone,
      isActive: true,
    });
  },
);

test.each([
  [{ phone: "123" }, "phone: Invalid phone number"],
  [{ phone: "0501234567 ext" }, "phone: Invalid phone number"],
  [{ onyxCode: "12a" }, "onyxCode: ONYX salesman code must be digits"],
  [{ onyxCode: "٧" }, "onyxCode: ONYX salesman code must be digits"],
  [{ onyxCode: "12345678901" }, "onyxCode: ONYX salesman code must be digits"],
  [{ onyxCode: undefined }, ": Provide at least one employee field"],
])("%j is refused", (change, complaint) => {
  expect(complaints(UpdateEmployeeSchema, change)).toEqual([complaint]);
});

test("null and false are changes, and a role that can't be given can still be read", () => {
  expect(UpdateEmployeeSchema.parse({ onyxCode: null, isActive: false })).toEqual({
    onyxCode: null,
    isActive: false,
  });
  const owner = { ...salem, role: "owner", isActive: true, onyxCode: null, phone: null };
  expect(EmployeeSchema.safeParse(owner).success).toBe(true);
  expect(CreateEmployeeSchema.safeParse(owner).success).toBe(false);
});
