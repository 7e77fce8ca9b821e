/*
 * Builds a set of tasks in memory from the plans and applies employees' changes to them. A caller
 * finds a task with `taskOf`, which matches it to its employee, and hands that same object to
 * `update`. The change is made in place, so it shows in the shared `tasks` list. Whatever cannot
 * be done is thrown as a `Refusal` carrying an HTTP status.
 */
import { type WorkMessage, type WorkTask, type WorkTaskUpdate } from "@tarvo/domain/people/work-tasks";
import { Refusal } from "./answer";
import { type TaskPlan, taskPlans } from "./data/work-plans";
import { namedId } from "./named-id";
import { people } from "./people";

const HOUR_MS = 3_600_000;

/** A task with its whole conversation, oldest message first. */
export type StoredTask = Omit<WorkTask, "messagesNextCursor"> & { employee: string };

const manager = people.find(({ role }) => role === "branch_manager");

/** What the managers have asked of each employee, and what became of it. */
export function openWorkDesk(now: () => number) {
  // Read once, so that the times of all planned tasks count from the same moment; messages added
  // later read the clock afresh.
  const start = now();
  const tasks = taskPlans.map((plan) => giveTask(plan, start));

  function taskOf(employee: string | null, id: string): StoredTask {
    // Another employee's task gets the same 404 as an unknown id, and a null employee matches
    // nothing.
    const task = tasks.find((one) => one.id === id && one.employee === employee);
    if (!task) throw new Refusal(404, "not_found", "No such task of yours");
    return task;
  }

  function update(task: StoredTask, { action, text, stepId, done }: WorkTaskUpdate): void {
    const conflict = (message: string) => new Refusal(409, "conflict", message);
    // Whoever got no answer sends the same text again.
    const last = task.messages.at(-1);
    // Only the newest message counts: the same text sent after a manager's reply is stored again.
    const isRepeated = last?.mine === true && last.text === text;
    const say = () => {
      if (text === undefined) throw new Refusal(400, "bad_request", "A text is missing");
      if (!isRepeated) task.messages.push(message(task.id, task.messages.length, "employee", text, now()));
    };
    const isEditable = task.status === "open" || task.status === "received";

    // Comes before the status check, so a closed task still takes comments.
    if (action === "comment") return say();
    // The first "done" has already closed the task, so its repeat would otherwise end in a 409.
    if (action === "done" && task.status === "done" && isRepeated) return;
    if (!isEditable) throw conflict("This task is closed");
    if (action === "received") task.status = "received";
    else if (action === "step") {
      const step = task.steps.find(({ id }) => id === stepId);
      if (!step || done === undefined) throw new Refusal(400, "bad_request", "No such step");
      step.done = done;
    } else if (action === "done") {
      // Both checks, for open steps and for a missing text, throw before the status changes, so a
      // refused "done" leaves the task open.
      if (task.steps.some((step) => !step.done)) throw conflict("Some steps are still open");
      say();
      task.status = "done";
    } else throw new Refusal(403, "forbidden", "Only a manager may do this");
  }

  return { tasks, taskOf, update };
}

function giveTask(plan: TaskPlan, start: number): StoredTask {
  const { employee, title, detail = "", status = "open", givenHoursAgo, dueInHours, meeting = null } = plan;
  const id = namedId("task", employee, title);
  // Negative hours lie in the past: -2 gives `start` minus 7,200,000 ms.
  const inHours = (hours: number) => new Date(start + hours * HOUR_MS).toISOString();
  // A leading tick marks a finished step: "✓ Call" becomes the text "Call" with `done` true.
  const steps = (plan.steps ?? []).map((text, index) => ({
    id: namedId(id, "step", index),
    text: text.replace("✓ ", ""),
    done: text.startsWith("✓ "),
  }));
  return {
    id,
    employee,
    employeeId: namedId("employee", employee),
    title,
    detail,
    status,
    steps,
    dueAt: dueInHours === undefined ? null : inHours(dueInHours),
    meetingId: meeting && namedId("meeting", meeting),
    meetingActionItemId: meeting && namedId("action", id),
    meetingSummary: meeting,
    messages: (plan.messages ?? []).map(({ by, hoursAgo, text }, index) =>
      message(id, index, by, text, start - hoursAgo * HOUR_MS),
    ),
    createdAt: inHours(-givenHoursAgo),
  };
}

/**
 * `number` is the message's position in its task, so after planned messages 0 to 2 the next one
 * sent gets 3.
 */
function message(
  taskId: string,
  number: number,
  by: "manager" | "employee",
  text: string,
  at: number,
): WorkMessage {
  const mine = by === "employee";
  return {
    id: namedId(taskId, "message", number),
    text,
    authorName: mine ? null : (manager?.nameAr ?? null),
    authorNameEn: mine ? null : manager?.nameEn,
    createdAt: new Date(at).toISOString(),
    mine,
  };
}
