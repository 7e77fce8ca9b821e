import { serverOffset } from "./server-offset";

const now = Date.parse("2026-05-01T10:00:00Z");
test.each([
  ["Fri, 01 May 2026 10:00:05 GMT", 5000],
  ["xxx, 31 apr 2026 09:59:00 gmt", -60_000],
  ["Fri, 01 Mai 2026 10:00:05 GMT", null],
  ["2026-05-01T10:00:01Z", 1000],
  ["2026-05-01T13:00:01.5+03:00", 1500],
  // An old form of the header, and what phones would take for the next January.
  ["Friday, 01-May-26 10:00:05 GMT", null],
  ["2026-13-01T10:00:00Z", null],
  ["  ", null],
  [undefined, null],
])("the server's clock is ahead by what its date %s says: %s ms", (header, offset) => {
  expect(serverOffset(header, now)).toBe(offset);
});
