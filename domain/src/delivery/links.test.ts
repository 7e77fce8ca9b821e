import { dialableSaudiMobile, googleMapsDirectionsUrl, parseLatLng } from "./links.ts";

test.each([
  [{ lat: 24.7, lng: 46.68, query: "x" }, "dir/?api=1&destination=24.700000,46.680000&travelmode=driving"],
  [{ lat: 24.7, lng: null, query: " King  Fahd\nRd & 5 " }, "search/?api=1&query=King%20Fahd%20Rd%20%26%205"],
  [{ query: "cut \ud83d" }, "search/?api=1&query=cut%20%EF%BF%BD"],
])("%j opens the map", (target, path) => {
  expect(googleMapsDirectionsUrl(target)).toBe(`https://www.google.com/maps/${path}`);
});

test("with neither pin nor text there is no link", () => {
  expect(googleMapsDirectionsUrl({ lat: NaN, lng: 1, query: "  " })).toBeNull();
});

const place = { lat: 24.7136, lng: 46.6753 };

test.each([
  ["https://maps.example/place/X/@24.7136,46.6753,17z", place],
  ["https://maps.example/place/X/@1,2,17z/data=!3m1!3d24.7136!4d46.6753", place],
  ["https://maps.example/place/X/data=!1m7!2sRiyadh!3d24.55!4d46.61!3m5!3d24.7136!4d46.6753!16s", place],
  ["https://maps.example/!3d24.7136!4d46.6753 https://maps.example/!3d24.55!4d46.61", place],
  ["https://maps.example/@91.5,10,3z?LL=24.7136%2c46.6753", place],
  ["https://maps.example/place?name=X&coordinate=24.7136%2C46.6753", place],
  [" 24.7136، 46.6753 ", place],
  ["24.7136 46.6753", place],
  ["-24.5,-46", { lat: -24.5, lng: -46 }],
  ["24.7136,46.6753,17z", null],
  ["0,0", null],
  ["91,10", null],
  ["+24.7,46.6", null],
  ["", null],
])("%s", (text, expected) => {
  expect(parseLatLng(text)).toEqual(expected);
});

test("a hostile text is read in no time", () => {
  const started = performance.now();
  for (const filler of [" ", "1", "@1", "?q=1", "!3d1", "!3d1!4d"])
    parseLatLng(`24${filler.repeat(100_000)}x`);
  expect(performance.now() - started).toBeLessThan(10_000);
});

test.each([
  ["+966 50 123 4567", "966501234567"],
  ["0501234567", "966501234567"],
  ["501234567", "966501234567"],
  ["00966501234567", "00966501234567"],
  ["011 234 5678", "0112345678"],
  ["1234567", null],
  ["٠٥٠١٢٣٤٥٦٧", null],
  [null, null],
])("%s is dialled as %s", (text, digits) => {
  expect(dialableSaudiMobile(text)).toBe(digits);
});
