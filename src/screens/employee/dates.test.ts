import { shortDate } from "../../i18n/short-date";
import { formatDateTime } from "../../i18n/translate";
import { bothCalendars } from "../../ui/both-calendars";
import { planDate, taskTime, visitTiming } from "./dates";

test("a day is told in words, in the calendar of work and never as its neighbour", () => {
  expect(planDate("2026-12-18", "en")).toBe("Friday, 18 December 2026");
  expect(planDate("2026-12-18", "ar")).toContain("18 ديسمبر 2026");
  expect(planDate("soon", "en")).toBe("soon");
});

test("a phone that takes the calendar from the region, whatever it's asked for, tells the days of work too", () => {
  const { DateTimeFormat } = Intl;
  jest.spyOn(Intl, "DateTimeFormat").mockImplementation((tag, options) => {
    const asked = String(tag).replace("-ca-gregory", "");
    const hijri = asked.startsWith("ar-SA") && { calendar: "islamic-umalqura" };
    return new DateTimeFormat(asked, { ...options, calendar: undefined, ...hijri });
  });
  const time = "2026-12-18T09:00:00Z";
  const dates = [
    planDate("2026-12-18", "ar"),
    taskTime(time, "ar"),
    formatDateTime("ar", time),
    shortDate("2026-12-18", "ar"),
    bothCalendars(new Date(time), "ar").gregorian,
  ];
  jest.restoreAllMocks();
  for (const date of dates) expect(date).toMatch(/18( ديسمبر|\/12)/);
});

test("times of tasks are Saudi ones, and what is no time is a dash", () => {
  expect(taskTime("2026-12-18T21:15:00Z", "en")).toBe("19/12/2026, 00:15");
  expect(taskTime("2026-12-18T21:15:00Z", "ar")).toMatch(/^19\/12\/2026.* 12:15/);
  expect(taskTime("", "en")).toBe("—");
});

test("day and hour stay two things where a phone parts them by a blank only", () => {
  const format = () => "19\u200f/12\u200f/2026 12:15 ص";
  jest.spyOn(Intl, "DateTimeFormat").mockReturnValue({ format } as unknown as Intl.DateTimeFormat);
  const time = "2026-12-18T21:15:00Z";
  const texts = [taskTime(time, "ar"), formatDateTime("ar", time), formatDateTime("bn", time)];
  jest.restoreAllMocks();
  expect(texts).toEqual(["19/12/2026، 12:15 ص", "19/12/2026، 12:15 ص", "19/12/2026, 12:15 ص"]);
});

test("a visit counts whole minutes, from zero", () => {
  const start = "2026-03-01T21:15:00.000Z";
  expect(visitTiming(start, Date.parse(start) + 3_599_000)).toEqual({ time: "00:15", minutes: 59 });
  expect(visitTiming(start, 0).minutes).toBe(0);
});
