import { planDate, taskTime, visitTiming } from "./dates";

test("a day is told in words, in the calendar of work and never as its neighbour", () => {
  expect(planDate("2026-12-18", "en")).toBe("Friday, 18 December 2026");
  expect(planDate("2026-12-18", "ar")).toContain("18 ديسمبر 2026");
  expect(planDate("soon", "en")).toBe("soon");
});

test("times of tasks are Saudi ones, and what is no time is a dash", () => {
  expect(taskTime("2026-12-18T21:15:00Z", "en")).toBe("19/12/2026, 00:15");
  expect(taskTime("2026-12-18T21:15:00Z", "ar")).toMatch(/^19\/12\/2026.* 12:15/);
  expect(taskTime("", "en")).toBe("—");
});

test("a visit counts whole minutes, from zero", () => {
  const start = "2026-03-01T21:15:00.000Z";
  expect(visitTiming(start, Date.parse(start) + 3_599_000, "ar")).toEqual({ time: "00:15", minutes: 59 });
  expect(visitTiming(start, 0, "ar").minutes).toBe(0);
});
