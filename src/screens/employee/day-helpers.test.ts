import { type WorkMessage } from "@tarvo/domain/people/work-tasks";
import { followUpLink, planDate, taskTime, visitTiming } from "./day-helpers";
import { mergeMessages } from "./task-rules";
import { buildCapture, emptyForm, followUpDate } from "./visit-capture";
import { noLocation } from "./visit-location";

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

test("a follow-up leads to the sales workspace, where there is one", () => {
  const quote = { source: "onyx", id: "7" } as const;
  expect(followUpLink("https://sales.test/rep", quote)).toBe("https://sales.test/rep?followUp=big-onyx-7");
  expect(followUpLink(null, quote)).toBeNull();
});

test("messages of two pages appear once, in their order", () => {
  const message = (id: string, createdAt: string, text = "") => ({ id, createdAt, text }) as WorkMessage;
  const merged = mergeMessages(
    [message("b", "2"), message("a", "2", "old")],
    [message("a", "2", "new"), message("c", "1")],
  );
  expect(merged.map(({ id, text }) => id + text)).toEqual(["c", "anew", "b"]);
});

describe("the capture of a visit", () => {
  const arrival = {
    clientId: "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e",
    customerNo: "C-1",
    startedAt: "2026-12-17T22:00:00.000Z",
    ...noLocation("skipped"),
  };
  const end = "2026-12-17T22:30:00.000Z";
  const form = { ...emptyForm, outcome: "Order", nextAction: "Call", nextActionDate: "٢٠٢٦–١٢–١٨ " };

  test("reads digits and dashes of any keyboard", () => {
    expect(buildCapture(arrival, { ...form, quotationNo: " Q-١٢ " }, end).data).toMatchObject({
      quotationNo: "Q-12",
      nextActionDate: "2026-12-18",
    });
    expect(buildCapture(arrival, { ...form, quotationNo: "  " }, end).data?.quotationNo).toBeNull();
  });

  test("takes no follow-up before the Saudi day of its end, and none at all where none is wanted", () => {
    const late = { ...form, nextActionDate: "2026-12-17" };
    expect(buildCapture(arrival, late, end).success).toBe(false);
    expect(buildCapture(arrival, { ...late, noFollowUp: true }, end).data).toMatchObject({
      nextAction: "none",
      nextActionDate: null,
    });
    expect(followUpDate(1, Date.parse(end))).toBe("2026-12-19");
  });
});
