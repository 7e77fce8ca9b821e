/*
 * Checks the rules across fields of a captured shop and of a request to look for known places,
 * then the numbers a field mobile accepts. The first two tables change one base value per row and
 * compare the messages alone, in the order they are reported.
 */
import { FieldMobileSchema } from "./field-mobile.ts";
import { NewShopCaptureSchema, ShopCheckRequestSchema } from "./shop-capture.ts";

/**
 * Valid as it stands: a full position without a reason, and a reason in place of the photo.
 * `notSameAs` is left out because the schema fills it in.
 */
const shop = {
  clientId: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10",
  capturedAt: "2026-03-01T10:00:00+03:00",
  name: "مواد الركن",
  mobile: null,
  contactName: null,
  contactRole: null,
  lat: 24.7136,
  lng: 46.6753,
  accuracyM: 12,
  noPinReason: null,
  photoClientId: null,
  noPhotoReason: "photo_not_allowed",
};
/**
 * A value that passes has no error, which gives an empty list.
 */
const messages = (schema: typeof NewShopCaptureSchema | typeof ShopCheckRequestSchema, value: object) =>
  schema.safeParse(value).error?.issues.map(({ message }) => message) ?? [];

const pin = "Provide a position with its accuracy, or the reason there is no pin";
const photo = "Provide a photo, or the reason there is none";

// The last row shows that one broken rule does not hide the next, and that messages keep the order
// of the rules.
test.each<[string, object, string[]]>([
  ["a pin and no photo", {}, []],
  ["a pin and a reason for none", { noPinReason: "skipped" }, [pin]],
  ["a pin without its accuracy", { accuracyM: null }, [pin]],
  ["no pin, with the reason", { lat: null, lng: null, accuracyM: null, noPinReason: "poor_accuracy" }, []],
  ["a photo and a reason for none", { photoClientId: shop.clientId }, [photo]],
  ["neither photo nor reason", { noPhotoReason: null }, [photo]],
  ["a role without a name", { contactRole: "owner" }, ["A role needs a name"]],
  ["a name without a role", { contactName: "سالم" }, []],
  ["a name and a role", { contactName: "سالم", contactRole: "owner" }, []],
  [
    "everything wrong at once",
    { accuracyM: null, noPhotoReason: null, contactRole: "owner" },
    [pin, photo, "A role needs a name"],
  ],
])("a shop with %s", (_, change, expected) => {
  expect(messages(NewShopCaptureSchema, { ...shop, ...change })).toEqual(expected);
});

// A longitude alone breaks both rules, because the second one looks at the latitude to see if
// there is a position.
test.each<[object, string[]]>([
  [{}, ["Nothing to check"]],
  [{ mobile: "0501234567" }, []],
  [{ lat: 24.7 }, ["A position has both parts"]],
  [{ lng: 46.6 }, ["A position has both parts", "Nothing to check"]],
])("checking %j", (request, expected) => {
  expect(messages(ShopCheckRequestSchema, request)).toEqual(expected);
});

test("a field mobile is a Saudi mobile number, kept as typed", () => {
  const good = ["0501234567", "+966 50 123 4567", "00966501234567", "(050) 123-4567", "٠٥٠١٢٣٤٥٦٧"];
  // The blanks put around each number are trimmed off. Inner blanks, brackets and Arabic digits
  // come back unchanged.
  expect(good.map((text) => FieldMobileSchema.parse(` ${text} `))).toEqual(good);
  // The dash at the end of the last number keeps its 15 blanks from being trimmed, so all 26
  // characters remain.
  const bad = ["", "0401234567", "050123456", "050.123.4567", "050a1234567", `0501234567${" ".repeat(15)}-`];
  expect(bad.filter((text) => FieldMobileSchema.safeParse(text).success)).toEqual([]);
});
