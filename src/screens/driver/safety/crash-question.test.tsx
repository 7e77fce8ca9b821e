import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { createWholeApp } from "../../../core/testing/whole-app";
import { type CrashRow } from "../../../tracking/base/safety-views";
import { isReadOut, renderForDriver } from "../../../ui/testing/render";
import { Room } from "./crash-question";
import { SafetyPrompt } from "./safety-prompt";

test("the space above the question no longer grows once it has been measured, and never gets lower", () => {
  render(
    <Room style={{ flexGrow: 1 }}>
      <Text>Are you OK?</Text>
    </Room>,
  );
  const room = screen.getByText("Are you OK?").parent!.parent!;
  expect(room).toHaveStyle({ flexGrow: 1 });
  fireEvent(room, "layout", { nativeEvent: { layout: { height: 120 } } });
  expect(room).toHaveStyle({ flexGrow: 0, minHeight: 120 });
});

test("the screen reader says what became of the answer", async () => {
  const core = createWholeApp().startApp();
  const answered: CrashRow = {
    id: "crash",
    subject: "dev:driver",
    trip: "trip",
    payload: "{}",
    deadline: core.phone.clock.now(),
    answer: "ok",
    ack: 0,
    late: 0,
    dismissed: 0,
    attempts: 0,
    retry: 0,
    last_result: null,
    unreadable_since: null,
    latest: "ok",
    pending: 1,
  };
  const tracking = { ...core.tracking, recentCrashes: async () => [answered] };
  await renderForDriver(<SafetyPrompt subject="dev:driver" />, { core: { ...core, tracking } });
  expect(isReadOut(screen.getByText("Answer saved · not sent yet"))).toBe(true);
});
