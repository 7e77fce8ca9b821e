import {
  MyTasksSchema,
  QuoteReminderSchema,
  WorkMessageSchema,
  type WorkTaskUpdate,
  WorkTaskMessagesSchema,
  WorkTaskSchema,
} from "@tarvo/domain/people/work-tasks";
import { type ApiClient } from "../../../services/platform/api-client";
import { parseAnswer, readableRows } from "../../../services/platform/read-answer";

const WORK_TIMEOUT_MS = 15_000;

/** What an employee may do with a task. The other actions belong to the manager. */
const EMPLOYEE_ACTIONS: readonly WorkTaskUpdate["action"][] = ["received", "done", "comment", "step"];

/**
 * May come out empty, since unreadable messages would hide their task or the older messages, and have a reply that was
 * saved look unsent.
 */
const messages = readableRows(WorkMessageSchema).catch([]);

/** A task in a state that came after this build counts as received, so that the employee still sees it. */
const TaskSchema = WorkTaskSchema.extend({
  status: WorkTaskSchema.shape.status.catch("received"),
  messages,
});

const TasksSchema = MyTasksSchema.extend({
  tasks: readableRows(TaskSchema),
  // Unreadable follow-ups would hide all tasks.
  quoteFollowUps: readableRows(QuoteReminderSchema).optional().catch(undefined),
});

/** May come out empty, since unreadable tasks would hide the pages behind them. */
const FurtherTasksSchema = TasksSchema.extend({ tasks: TasksSchema.shape.tasks.catch([]) });

const MessagesSchema = WorkTaskMessagesSchema.extend({ messages });

export type WorkApi = ReturnType<typeof createWorkApi>;

/** The signed-in employee's tasks, as the server has them. */
export function createWorkApi(client: ApiClient) {
  const send = (path: string, json?: WorkTaskUpdate) =>
    client.request(path, { timeoutMs: WORK_TIMEOUT_MS, ...(json && { method: "POST", json }) });
  const taskPath = (id: string) => `/v1/me/tasks/${encodeURIComponent(id)}`;
  const cursorQuery = (cursor: string) => `cursor=${encodeURIComponent(cursor)}`;

  return {
    tasks: async (cursor?: string) => {
      const path = "/v1/me/tasks?limit=10";
      if (cursor === undefined) return parseAnswer(TasksSchema, await send(path));
      return parseAnswer(FurtherTasksSchema, await send(`${path}&${cursorQuery(cursor)}`));
    },
    update: async (taskId: string, action: WorkTaskUpdate) => {
      if (!EMPLOYEE_ACTIONS.includes(action.action)) throw new Error("Employee action required");
      const task = parseAnswer(TaskSchema, await send(`${taskPath(taskId)}/update`, action));
      if (task.id !== taskId) throw new Error("Task confirmation did not match the instruction");
      return task;
    },
    messages: async (taskId: string, cursor: string) =>
      parseAnswer(MessagesSchema, await send(`${taskPath(taskId)}/messages?${cursorQuery(cursor)}`)),
  };
}
