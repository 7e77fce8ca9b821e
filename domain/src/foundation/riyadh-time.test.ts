import { isTarvoRun, riyadhDateOf, riyadhIso, riyadhMidnight } from "./riyadh-time.ts";

test("the business day changes at 21:00 UTC", () => {
  expect(riyadhDateOf(new Date("2024-03-10T20:59:59.999Z"))).toBe("2024-03-10");
  expect(riyadhDateOf(new Date("2024-03-10T21:00:00.000Z"))).toBe("2024-03-11");
  expect(riyadhIso(new Date("2024-03-10T21:00:00.999Z"))).toBe("2024-03-11T00:00:00+03:00");
  expect(riyadhMidnight("2024-03-11")).toEqual(new Date("2024-03-10T21:00:00.000Z"));
});

test("what is no day and no instant is refused", () => {
  expect(() => riyadhDateOf(new Date(NaN))).toThrow("Not a valid date");
  expect(() => riyadhMidnight("2024-3-11")).toThrow("Not a day: 2024-3-11");
  expect(() => isTarvoRun([], "L1", "11/03/2024")).toThrow("Not a day: 11/03/2024");
});

test("a location runs on the platform from the day of its switch", () => {
  const switches = [
    { locationId: "L1", switchedOn: "2024-03-11" },
    { locationId: "L2", switchedOn: "2024-06-01" },
  ];
  expect(isTarvoRun(switches, "L1", "2024-03-10")).toBe(false);
  expect(isTarvoRun(switches, "L1", "2024-03-11")).toBe(true);
  expect(isTarvoRun(switches, "L1", new Date("2024-03-10T21:00:00Z"))).toBe(true);
  expect(isTarvoRun(switches, "L2", "2024-03-11")).toBe(false);
});
