import { clockTime, driverDays, riyadhTimestamp, saudiNoon, secondsLeft, shiftDate } from "./saudi-time";

describe("Saudi time", () => {
  it("has its own days", () => {
    const newYearInRiyadh = Date.parse("2026-12-31T22:00:00Z");
    expect(driverDays(newYearInRiyadh)).toEqual(["2026-12-31", "2027-01-01", "2027-01-02"]);
    expect(shiftDate("2028-03-01", -1)).toBe("2028-02-29");
    expect(saudiNoon("2026-12-05").toISOString()).toBe("2026-12-05T09:00:00.000Z");
    expect(saudiNoon("soon").getTime()).toBeNaN();
  });

  it("has one clock for every locale", () => {
    expect(clockTime("2026-12-05T21:30:59Z")).toBe("00:30");
    expect(clockTime(new Date("2026-12-05T04:05:00Z"))).toBe("07:05");
    expect(clockTime("soon")).toBe("");
  });

  it("is told to the second", () => {
    const evening = Date.parse("2026-03-01T22:30:05Z");
    expect(riyadhTimestamp(evening)).toBe("2026-03-02 01:30:05");
    expect(riyadhTimestamp(evening, "time")).toBe("01:30:05");
    expect(riyadhTimestamp(NaN)).toBe("—");
  });

  const now = Date.parse("2026-05-01T10:00:00Z");
  it("never shows 0 while time is left", () => {
    expect([0, 1, 1000, 1001, -5].map((left) => secondsLeft(now + left, now))).toEqual([0, 1, 1, 2, 0]);
  });
});
