/*
 * These tests cover what the counter reads from typed text: VAT numbers, buyer details and mobile
 * numbers. They also cover the numbers it builds from a year and a sequence.
 */
import { cleanVatNumber, invoiceKind, isSaudiCountry, missingStandardBuyerFields } from "./buyers.ts";
import { counterMobileOf } from "./mobile-search.ts";
import { isTarvoCustomerNumber, orderNumber, receiptNumber, tarvoCustomerNumber } from "./numbers.ts";
import { type BuyerSnapshot } from "./shared-records.ts";

const buyer = {
  vatNumber: "310000000000003",
  name: "مؤسسة البناء",
  buildingNo: " ٧٠١٢ ",
  street: "شارع العليا",
  district: "العليا",
  city: "الرياض",
  postalCode: "12211",
  country: " KSA ",
};

// A VAT number needs 15 digits that start and end with 3, counted after cleaning. A number instead
// of text makes a simplified invoice, even with the right digits.
test.each([
  ["310000000000003", "standard"],
  ["٣١٠ ٠٠٠٠-٠٠٠٠ ٠٠٠٣", "standard"],
  ["310000000000000", "simplified"],
  ["3100000000000003", "simplified"],
  [310000000000003, "simplified"],
  [null, "simplified"],
])("the VAT number %p makes a %s invoice", (vatNumber, kind) => {
  expect(invoiceKind({ vatNumber })).toBe(kind);
});

test("a VAT number goes to the tax engine in plain digits", () => {
  expect(cleanVatNumber("٣١٠ ٠٠٠٠-٠٠٠٠ ٠٠٠٣")).toBe("310000000000003");
  expect(invoiceKind(null)).toBe("simplified");
});

test("what a standard invoice still lacks comes in a fixed order", () => {
  expect(missingStandardBuyerFields(buyer)).toEqual([]);
  // The blank name, the numeric buildingNo, the four-digit postal code and the unlisted "Saudi"
  // each fail. The result follows STANDARD_BUYER_FIELDS, not the order of the keys here.
  expect(
    missingStandardBuyerFields({
      ...buyer,
      country: "Saudi",
      postalCode: "1221",
      buildingNo: 7012,
      name: " ",
    }),
  ).toEqual(["name", "buildingNo", "postalCode", "country"]);
  expect(missingStandardBuyerFields(undefined)).toHaveLength(8);
  const { vatNumber, name, ...address } = buyer;
  const ordered: BuyerSnapshot = {
    customerNo: null,
    vatNumber,
    name,
    address: { ...address, additionalNo: null },
  };
  // Spreading the address lifts its fields beside the name, where the check looks for them. Left
  // nested, the six address fields count as missing.
  expect(missingStandardBuyerFields({ ...ordered, ...ordered.address })).toEqual([]);
  // @ts-expect-error The address must be beside the name.
  expect(missingStandardBuyerFields(ordered)).toHaveLength(6);
  // The second name is typed with «ه» at the end of each word, which is turned into «ة» before the
  // lookup.
  expect(["السعودية", "المملكه العربيه السعوديه", "Saudi Arabia"].every(isSaudiCountry)).toBe(true);
});

test("numbers are padded to their width and longer ones stay whole", () => {
  expect([orderNumber(2025, 7), orderNumber(2025, 123456), receiptNumber(2025, 1)]).toEqual([
    "O-2025-00007",
    "O-2025-123456",
    "R-2025-00001",
  ]);
  expect(isTarvoCustomerNumber(tarvoCustomerNumber(1))).toBe(true);
});

test.each([0, -1, 1.5, NaN, "7"])("%p is no place in a sequence", (sequence) => {
  // The cast lets the text "7" past the compiler, so that the check at run time is what refuses
  // it.
  expect(() => orderNumber(2025, sequence as number)).toThrow(`Not a order sequence value: ${sequence}`);
});

test.each([
  ["0501234567", "+966501234567"],
  [" ٠٥٠ ١٢٣-٤٥٦٧ ", "+966501234567"],
  ["(+966) 50 123 4567", "+966501234567"],
  ["00966501234567", "+966501234567"],
  ["0112345678", null],
  ["05012345678", null],
  ["سالم 0501234567", null],
  ["  ", null],
])("the search text %p is the mobile number %p", (text, mobile) => {
  expect(counterMobileOf(text)).toBe(mobile);
});
