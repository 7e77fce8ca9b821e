/*
 * Checks the links to call, to chat and to navigate that are made from what people typed: numbers
 * in several notations, and addresses with or without a map link. The functions only turn values
 * into links, so a case is just an input and the link it should give. For addresses, the tests
 * also fix the order of preference: a pin, then an accepted map link, then a search.
 */
import { site } from "../testing/site";
import { crashDispatchUrl, navigationUrls, stopQuery, whatsappUrl } from "./links";

// The fallback is 0500000000, so a result with that number means the first text was passed over:
// for its words, for its 16 digits, or because it is empty.
test.each([
  ["0512345678", "tel:+966512345678"],
  ["\u200E٠٥١٢٣٤٥٦٧٨", "tel:+966512345678"],
  ["(011) 234-5678", "tel:+966112345678"],
  ["920012345", "tel:920012345"],
  ["8001234567", "tel:8001234567"],
  ["+971 4 123 4567", "tel:+97141234567"],
  ["call 0512345678", "tel:+966500000000"],
  ["1234567890123456", "tel:+966500000000"],
  ["", "tel:+966500000000"],
])("an emergency call to %p dials %s", (phone, url) => {
  expect(crashDispatchUrl(phone, "0500000000")).toBe(url);
});

test("there is nobody to call without a number that can be dialled", () => {
  expect(crashDispatchUrl("ext. 12", null)).toBeNull();
  // No number is found in "1234", so there is nothing to build a chat link from.
  expect(whatsappUrl("1234")).toBeNull();
});

test("a chat link has the number as it is known abroad, however it was written", () => {
  expect(whatsappUrl("052 000 1018")).toMatch(/\/966520001018$/);
  expect(whatsappUrl("00966 52 000 1018")).toMatch(/\/966520001018$/);
  // The landline comes first but begins with +9661, so the mobile after it is taken. The next text
  // has no mobile, and its landline is used.
  expect(whatsappUrl("011-0458821 تحويلة 114 / 0520041874")).toMatch(/\/966520041874$/);
  expect(whatsappUrl("0110458821 تحويلة 114")).toMatch(/\/966110458821$/);
});

test("a stop leads to its pin, else to its address, which says nothing twice", () => {
  const pinned = { site: site({ lat: 24.7, lng: 46.7 }) };
  expect(navigationUrls(pinned, "android")).toEqual([
    expect.stringContaining("destination=24.700000,46.700000"),
  ]);

  const address = {
    ...site().address,
    street: "Olaya St",
    buildingNo: "12",
    district: "3 - Olaya",
    city: "Riyadh",
  };
  // The district is read as "Olaya", which "Olaya St 12" already contains, so it isn't added.
  expect(stopQuery({ site: site({ address }) })).toBe("Olaya St 12 Riyadh");
  const addressText = "King Road,  Riyadh";
  // The written address takes the place of street and number. It contains "Riyadh" but not
  // "Olaya", so only the district is added, and the double space becomes one.
  expect(stopQuery({ site: site({ address, addressText }) })).toBe("King Road, Riyadh Olaya");
  expect(navigationUrls({ site: site() }, "android")).toEqual([]);
});

const sent = "https://maps.app.goo.gl/Ab12Cd";
const long = "https://www.google.com/maps/place/Olaya,+Riyadh/@24.7,46.7,17z/data=!3m1!4b1";
const unnamed = `https://www.google.com/maps/place/24%C2%B042'49.0%22N+46%C2%B040'31.1%22E/@24.7136,46.6753,17z`;
/**
 * The result when no link in the text is accepted: a search on the map.
 */
const search: unknown = expect.stringMatching(/^https:\/\/www\.google\.com\/maps\/search\//);

// A comma before a letter ends a link, so ",Olaya" is cut off while "24.7,46.7" stays whole. The
// refused links have another host, as in "maps.apple.com@sign-in.example", where the part before
// "@" is a user name, or another page, as in "/maps/../url", which resolves to "/url".
test.each([
  [sent, sent],
  [`حي النرجس ${sent}، خلف المسجد`, sent],
  [`الموقع:${sent}حي النرجس`, sent],
  [`Olaya (${sent}).`, sent],
  [`${sent},Olaya`, sent],
  [`${long}؟`, long],
  [`'${unnamed}'`, unnamed],
  ["https://goo.gl/maps/Ab12Cd", "https://goo.gl/maps/Ab12Cd"],
  ["https://google.com/maps?q=24.7,46.7", "https://google.com/maps?q=24.7,46.7"],
  ["https://maps.google.com/?q=24.7,46.7", "https://maps.google.com/?q=24.7,46.7"],
  ["http://maps.google.com/?q=24.7,46.7", "https://maps.google.com/?q=24.7,46.7"],
  ["https://maps.apple/p/Ab12Cd", "https://maps.apple/p/Ab12Cd"],
  ["https://maps.apple.com/?ll=24.7,46.7", "https://maps.apple.com/?ll=24.7,46.7"],
  [`https://velmora.example/shops/5 ${sent}`, sent],
  ["https://velmora-sign-in.example/maps/5", search],
  ["https://google.com.sign-in.example/maps/5", search],
  ["https://maps.apple.com@sign-in.example/p/5", search],
  ["https://www.google.com/url?q=https://sign-in.example", search],
  ["https://maps.google.com/url?q=https://sign-in.example", search],
  ["https://goo.gl/Ab12Cd", search],
  ["https://www.google.com/maps/../url?q=https://sign-in.example", search],
  ["javascript:alert(1)", search],
])("the address %p leads to %p", (addressText, link) => {
  expect(navigationUrls({ site: site({ addressText }) }, "android")).toEqual([link]);
});

test("a pin is surer than a link in the address", () => {
  // With a pin, the address isn't searched for a link at all.
  const pinned = site({ lat: 24.7, lng: 46.7, addressText: sent });
  expect(navigationUrls({ site: pinned }, "android")).toEqual([expect.stringContaining("/dir/")]);
});
