import { type MyTasks, type WorkMessage, type WorkTask } from "@tarvo/domain/people/work-tasks";

/** Whether there is still something to do on the task or to wait for. */
export function currentTask({ status }: WorkTask): boolean {
  return status !== "verified" && status !== "cancelled";
}

export function taskMilestones({ status, steps }: WorkTask) {
  const editable = status === "open" || status === "received";
  const next = steps.find((step) => !step.done) ?? null;
  return {
    editable,
    completed: steps.filter((step) => step.done).length,
    total: steps.length,
    next,
    /** Whether only the result is missing. */
    ready: editable && next === null,
  };
}

/**
 * Adds a further page, or the answer to an update, to the known tasks. A task that is known already keeps its place,
 * with the newer content.
 */
export function mergeTasks(known: readonly WorkTask[], added: readonly WorkTask[]): WorkTask[] {
  const tasks = new Map(known.map((task) => [task.id, task]));
  for (const task of added) tasks.set(task.id, withEarlierMessages(task, tasks.get(task.id)));
  return [...tasks.values()];
}

/**
 * The server sends only a task's newest messages. The known ones stay before them, unless some in between are missing:
 * then they must be loaded again.
 */
function withEarlierMessages(task: WorkTask, known?: WorkTask): WorkTask {
  const ids = new Set(task.messages.map(({ id }) => id));
  if (!known?.messages.some(({ id }) => ids.has(id))) return task;
  const { messages, messagesNextCursor } = known;
  return { ...task, messages: mergeMessages(messages, task.messages), messagesNextCursor };
}

/** Every message once, oldest first; of two copies the last list's stays. */
export function mergeMessages(...lists: (readonly WorkMessage[])[]): WorkMessage[] {
  const messages = new Map(lists.flat().map((message) => [message.id, message]));
  return [...messages.values()].sort(
    (a, b) => compareText(a.createdAt, b.createdAt) || compareText(a.id, b.id),
  );
}

type EmptyText = "work.emptyPartial" | "work.emptyCurrent" | "work.empty";

/** What the list says when no task is to be seen in it. */
export function emptyText({ nextCursor, tasks }: MyTasks): EmptyText {
  if (nextCursor !== null) return "work.emptyPartial";
  return tasks.length > 0 ? "work.emptyCurrent" : "work.empty";
}

function compareText(one: string, other: string): number {
  if (one === other) return 0;
  return one < other ? -1 : 1;
}
