import {
  type MyTasks,
  type WorkMessage,
  type WorkTask,
  type WorkTaskUpdate,
} from "@tarvo/domain/people/work-tasks";
import { ignore } from "../../../async/ignore";
import { createState } from "../../../async/state";
import { type TaskDrafts, type TaskDraftStore } from "./task-drafts";
import { mergeMessages, mergeTasks } from "./task-rules";
import { type WorkApi } from "./work-api";

export interface MyDayState {
  list: MyTasks | null;
  /** When the list's first page was last read, as ISO text. */
  readAt: string | null;
  busy: boolean;
  /** What kind of step failed last. */
  failure: StepKind | null;
  /** Whether the server has confirmed the last update. */
  confirmed: boolean;
  drafts: TaskDrafts;
  /** Whether the stored drafts have been read, or can't be. */
  draftsReady: boolean;
  draftFailure: boolean;
}

type StepKind = "load" | "update";

export interface MyDayDeps {
  api: WorkApi;
  openDrafts: () => Promise<TaskDraftStore>;
  now: () => number;
}

export type MyDayWork = ReturnType<typeof createMyDayWork>;

/** The task list of one employee: every step waits for the server, only unsent replies are kept here. */
export function createMyDayWork({ api, openDrafts, now }: MyDayDeps) {
  const store = createState<MyDayState>({
    list: null,
    readAt: null,
    busy: false,
    failure: null,
    confirmed: false,
    drafts: {},
    draftsReady: false,
    draftFailure: false,
  });
  let mounted = false;
  let running = false;
  let draftStore: TaskDraftStore | null = null;
  /**
   * Replies to which the server has not answered, by task. They may have arrived all the same, so each is kept with the
   * messages that were known before it.
   */
  const unanswered = new Map<string, { text: string; known: readonly WorkMessage[] }>();

  /** Changes the state, unless the screen has gone. */
  const show = (changes: Partial<MyDayState>) => {
    if (mounted) store.change(changes);
  };

  function mount(): () => void {
    mounted = true;
    void readDrafts();
    return () => void (mounted = false);
  }

  async function readDrafts(): Promise<void> {
    try {
      const opened = await openDrafts();
      const drafts = await opened.load();
      draftStore = opened;
      show({ drafts, draftsReady: true });
    } catch (error) {
      ignore(error);
      show({ draftFailure: true, draftsReady: true });
    }
  }

  /** Runs one step at a time. A step that comes while another runs is dropped, not put off. */
  async function run(kind: StepKind, step: () => Promise<void>): Promise<void> {
    if (running) return;
    running = true;
    show({ busy: true, failure: null, confirmed: false });
    try {
      await step();
    } catch (error) {
      ignore(error);
      show({ failure: kind });
    } finally {
      running = false;
      show({ busy: false });
    }
  }

  const load = () =>
    run("load", async () => {
      const list = await api.tasks();
      show({ list, readAt: new Date(now()).toISOString() });
      findArrived(list.tasks);
    });

  const loadMore = () =>
    run("load", async () => {
      const { list } = store.getState();
      if (!list?.nextCursor) return;
      const page = await api.tasks(list.nextCursor);
      show({ list: { ...list, ...page, tasks: mergeTasks(list.tasks, page.tasks) } });
      findArrived(page.tasks);
    });

  const loadEarlierMessages = (taskId: string) =>
    run("load", async () => {
      const { list } = store.getState();
      const task = list?.tasks.find(({ id }) => id === taskId);
      if (!list || !task?.messagesNextCursor) return;
      const { messages, nextCursor } = await api.messages(taskId, task.messagesNextCursor);
      const longer = {
        ...task,
        messages: mergeMessages(messages, task.messages),
        messagesNextCursor: nextCursor,
      };
      show({ list: { ...list, tasks: list.tasks.map((old) => (old === task ? longer : old)) } });
    });

  const update = (taskId: string, action: WorkTaskUpdate) =>
    run("update", async () => {
      const { text } = action;
      const { list } = store.getState();
      const known = list?.tasks.find(({ id }) => id === taskId)?.messages ?? [];
      if (text !== undefined) unanswered.set(taskId, { text, known });
      const task = await api.update(taskId, action);
      if (list) show({ list: { ...list, tasks: mergeTasks(list.tasks, [task]) } });
      if (text !== undefined) forgetSent(taskId, text);
      show({ confirmed: true });
    });

  function findArrived(tasks: readonly WorkTask[]): void {
    for (const { id: taskId, messages } of tasks) {
      const sent = unanswered.get(taskId);
      const isSent = ({ id, mine, text }: WorkMessage) =>
        mine && text === sent?.text && !sent.known.some((message) => message.id === id);
      if (!sent || !messages.some(isSent)) continue;
      forgetSent(taskId, sent.text);
      show({ confirmed: true });
    }
  }

  function forgetSent(taskId: string, text: string): void {
    unanswered.delete(taskId);
    // Empties the draft, unless its text was changed on the way: then the new text is still to be sent.
    if (store.getState().drafts[taskId]?.trim() === text) editDraft(taskId, "");
  }

  function editDraft(taskId: string, text: string): void {
    const { [taskId]: _old, ...others } = store.getState().drafts;
    const drafts = text === "" ? others : { ...others, [taskId]: text };
    store.change({ drafts });
    if (!draftStore) return show({ draftFailure: true });
    draftStore.save(drafts).then(
      () => show({ draftFailure: false }),
      () => show({ draftFailure: true }),
    );
  }

  const { getState, subscribe } = store;
  return { getState, subscribe, mount, load, loadMore, loadEarlierMessages, update, editDraft };
}
