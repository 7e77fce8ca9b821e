import { fireEvent, render, screen } from "@testing-library/react-native";
import { ScrollView, Text } from "react-native";
import { createWholeApp } from "../../../core/testing/whole-app";
import { type CrashRow } from "../../../tracking/base/safety-views";
import { EmergencyPanel } from "../../../ui/frame/emergency-panel";
import { BottomSheet } from "../../../ui/kit";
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

/** An app whose driver has just answered after a possible crash. */
function appAfterCrash() {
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
  return { ...core, tracking: { ...core.tracking, recentCrashes: async () => [answered] } };
}

test("the screen reader says what became of the answer", async () => {
  await renderForDriver(<SafetyPrompt subject="dev:driver" />, { core: appAfterCrash() });
  expect(isReadOut(screen.getByText("Answer saved · not sent yet"))).toBe(true);
});

test("what opens over a page takes the first tap also while one of the page's fields has the focus", async () => {
  const close = () => undefined;
  await renderForDriver(
    <>
      <SafetyPrompt subject="dev:driver" />
      <EmergencyPanel close={close} />
      <BottomSheet visible title="Terms" onClose={close} />
    </>,
    { core: appAfterCrash() },
  );
  const scrollers = screen.UNSAFE_getAllByType(ScrollView);
  expect(scrollers.map(({ props }) => props.keyboardShouldPersistTaps)).toEqual(Array(4).fill("handled"));
});
