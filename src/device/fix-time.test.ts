import { fixTimeOnPhone } from "./fix-time";

test.each([
  { clockIs: "1.2 s slow", offBy: -1200, age: 0 },
  { clockIs: "right", offBy: 0, age: 0 },
  { clockIs: "an hour slow", offBy: -60 * 60_000, age: 0 },
  { clockIs: "12 s fast", offBy: 12_000, age: 12_000 },
  { clockIs: "12 s fast, as the server says, too", offBy: 12_000, serverOffset: -12_700, age: 0 },
  { clockIs: "right, though an answer came late", offBy: 0, serverOffset: -5000, age: 0 },
])("a position's time on a phone whose clock is $clockIs", ({ offBy, age, serverOffset = 0 }) => {
  const satellites = 1_750_000_000_000;
  const now = satellites + offBy;
  expect(now - fixTimeOnPhone(satellites, now, serverOffset)).toBe(age);
});
