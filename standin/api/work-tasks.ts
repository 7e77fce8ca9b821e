import {
  MyTasksSchema,
  type WorkTask,
  WorkTaskMessagesSchema,
  WorkTaskSchema,
  WorkTaskUpdateSchema,
} from "@tarvo/domain/people/work-tasks";
import { Hono } from "hono";
import { type Signed } from "../access";
import { answer, readBody } from "../answer";
import { type Platform } from "../platform-data";
import { type StoredTask } from "../work-desk";

const MESSAGES_AT_ONCE = 3;

/** The tasks of whoever calls, with the conversation about each. */
export function workTasksApi({ data }: Platform) {
  const { work, sales } = data;
  return new Hono<Signed>()
    .get("/v1/me/tasks", (context) => {
      const { employeeCode, role } = context.get("caller").person;
      const mine = work.tasks.filter(({ employee }) => employee === employeeCode);
      const from = Number(context.req.query("cursor") ?? 0);
      const to = from + Number(context.req.query("limit") ?? 20);
      return answer(MyTasksSchema, {
        total: mine.length,
        nextCursor: to < mine.length ? String(to) : null,
        tasks: mine.slice(from, to).map(shownTask),
        employeeLinked: employeeCode !== null,
        ...(role === "salesman" && { quoteFollowUps: sales.dueQuotations() }),
      });
    })
    .post("/v1/me/tasks/:id/update", async (context) => {
      const task = work.taskOf(context.get("caller").person.employeeCode, context.req.param("id"));
      work.update(task, await readBody(context, WorkTaskUpdateSchema));
      return answer(WorkTaskSchema, shownTask(task));
    })
    .get("/v1/me/tasks/:id/messages", (context) => {
      const { messages } = work.taskOf(context.get("caller").person.employeeCode, context.req.param("id"));
      return answer(WorkTaskMessagesSchema, pageBefore(messages, Number(context.req.query("cursor"))));
    });
}

function shownTask(task: StoredTask): WorkTask {
  const { messages, nextCursor } = pageBefore(task.messages, task.messages.length);
  return { ...task, messages, messagesNextCursor: nextCursor };
}

/** The messages before an index, at most one page of them. The cursor is how many messages are older still. */
function pageBefore(messages: StoredTask["messages"], end: number) {
  const from = Math.max(0, end - MESSAGES_AT_ONCE);
  return { messages: messages.slice(from, end), nextCursor: from > 0 ? String(from) : null };
}
