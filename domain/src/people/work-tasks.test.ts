import { WorkTaskCreateSchema } from "./work-board.ts";
import { WorkDraftRequestSchema } from "./work-drafts.ts";
import { MyTasksSchema } from "./work-tasks.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";

test("a new task needs only an employee and a title", () => {
  const task = { employeeId: id, title: " Count the pipes " };
  expect(WorkTaskCreateSchema.parse(task)).toEqual({
    employeeId: id,
    title: "Count the pipes",
    detail: "",
    steps: [],
  });
  expect(WorkTaskCreateSchema.safeParse({ ...task, title: "  " }).success).toBe(false);
});

test("a meeting action needs its meeting", () => {
  const task = { employeeId: id, title: "Count the pipes", meetingActionItemId: id };
  expect(WorkTaskCreateSchema.safeParse(task).error?.issues).toMatchObject([
    { message: "A meeting action needs its meeting" },
  ]);
  expect(WorkTaskCreateSchema.safeParse({ ...task, meetingId: id }).success).toBe(true);
});

test("an empty preferred employee is none", () => {
  const request = WorkDraftRequestSchema.parse({ instruction: "Count", preferredEmployeeId: "" });
  expect(request).toEqual({ instruction: "Count", language: "ar" });
  expect(WorkDraftRequestSchema.safeParse({ instruction: "Count", preferredEmployeeId: "x" }).success).toBe(
    false,
  );
});

test("a task page carries quotation reminders without the quote's amounts", () => {
  const reminder = { source: "onyx", id, number: "1-5521", nextFollowUp: "2026-03-05", overdue: false };
  const page = { total: 0, nextCursor: null, tasks: [], employeeLinked: true };
  expect(MyTasksSchema.parse(page)).toEqual(page);
  expect(MyTasksSchema.parse({ ...page, quoteFollowUps: [{ ...reminder, amount: 90_000 }] })).toEqual({
    ...page,
    quoteFollowUps: [reminder],
  });
});
