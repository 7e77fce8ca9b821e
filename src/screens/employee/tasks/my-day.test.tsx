/*
 * Opens the whole day screen on a simulated phone and checks the words an employee would read.
 * Where a test needs a special case, it bends the phone through the changed hook: no network, or a
 * rewritten page of tasks.
 */
import { type MyTasks } from "@tarvo/domain/people/work-tasks";
import { fireEvent, screen } from "@testing-library/react-native";
import { salesman } from "../../../../standin/testing/open-platform";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { MyDayRoute } from "./my-day";

test("a list that may be old is named only where there is one", async () => {
  const { open, pass, phone } = createAppOnScreen(salesman);
  const refresh = async (online: boolean) => {
    phone.setOnline(online);
    fireEvent.press(screen.getByText("Refresh"));
    await pass(1_000);
  };
  // Going offline before the phone is handed on makes the first load fail, so there is no list yet
  // that could be called old.
  await open(MyDayRoute, { changed: (same) => (phone.setOnline(false), same) });
  screen.getByText(/^Not loaded/);
  expect(screen.queryByText(/list may be old/)).toBeNull();
  await refresh(true);
  await refresh(false);
  screen.getByText(/list may be old/);
  expect(screen.queryByText(/^Not loaded/)).toBeNull();
});

test("where a task can't be read, the list says that one is missing", async () => {
  const { open } = createAppOnScreen(salesman);
  await open(MyDayRoute, {
    changed: (phone) => ({
      ...phone,
      fetch: async (...request) => {
        const answer = await phone.fetch(...request);
        if (!String(request[0]).includes("/v1/me/tasks?")) return answer;
        const page: MyTasks = await answer.json();
        const [task] = page.tasks;
        // The first copy can't be read because its title is null, and the second is verified and
        // so not current: one of two counts as loaded, and none is shown.
        const tasks = [
          { ...task, title: null },
          { ...task, status: "verified" },
        ];
        return Response.json({ ...page, tasks, total: 2, nextCursor: null, quoteFollowUps: [] });
      },
    }),
  });
  screen.getByText("No current tasks");
  screen.getByText("1 of 2 loaded");
});

test("on an English screen an Arabic step reads from the right, together with its number", async () => {
  await createAppOnScreen(salesman).open(MyDayRoute);
  screen.getByText("Next: \u2068كهرباء الشمال، الملقا\u2069");
  fireEvent.press(screen.getByRole("button", { name: "Details: توزيع قائمة أسعار الكابلات الجديدة" }));
  // The leading mark makes the line run from the right, and the number sits in an isolate of its
  // own.
  screen.getByText("\u200f\u2068\u20661\u2069. كهرباء الشمال، الملقا");
});
