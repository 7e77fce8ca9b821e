import { parseLatLng } from "./delivery/links.ts";
import { parseShortAddress } from "./delivery/short-address.ts";
import { ContactCreateSchema } from "./delivery/sites.ts";
import { cleanVatNumber } from "./finance/checkout/buyers.ts";
import { counterMobileOf } from "./finance/checkout/mobile-search.ts";
import { CreateUserSchema } from "./foundation/users.ts";
import { EmployeeFieldsSchema } from "./people/employees.ts";
import { CompanyProfileUpdateSchema } from "./sales/rep/company.ts";
import { FieldMobileSchema } from "./sales/visits/field-mobile.ts";
import { FieldContactInputSchema } from "./sales/visits/field-record.ts";
import { parseSharedLocation, shortMapLink } from "./sales/visits/shared-location.ts";

/** As a phone's contacts and right-to-left pages hand texts out. */
const copied = (text: string) => `\u200F\u202A${text}\u202C\u061C`;

const mobile = "+966 50 123 4567";
const riyadh = { lat: 24.7136, lng: 46.6753 };
const link = "https://maps.app.goo.gl/AbC_12-x";

test.each<[string, (text: string) => unknown, string, unknown]>([
  ["a counter's search", counterMobileOf, mobile, "+966501234567"],
  ["a new user's e-mail", CreateUserSchema.shape.email.parse, "Salem@example.com", "salem@example.com"],
  ["a contact's e-mail", FieldContactInputSchema.shape.email.parse, "salem@example.com", "salem@example.com"],
  ["a VAT number", cleanVatNumber, "300000000000003", "300000000000003"],
  ["a short address", parseShortAddress, "RRRD 2929", "RRRD2929"],
  ["pasted coordinates", parseLatLng, "24.7136, 46.6753", riyadh],
  ["a shared place", parseSharedLocation, "٢٤٫٧١٣٦، ٤٦٫٦٧٥٣", riyadh],
  ["a short link", shortMapLink, link, link],
])("%s is read without the invisible marks around it", (_, read, text, result) => {
  expect(read(copied(text))).toEqual(result);
});

test.each([
  ["a phone noted in the field", FieldMobileSchema],
  ["an employee's phone", EmployeeFieldsSchema.shape.phone],
  ["a site contact's phone", ContactCreateSchema.shape.mobile],
  ["the company's phone", CompanyProfileUpdateSchema.shape.phone],
])("%s passes with them and stays as typed", (_, schema) => {
  expect(schema.parse(copied(mobile))).toBe(copied(mobile));
});
