import { fireEvent, screen } from "@testing-library/react-native";
import { imran } from "../../../../standin/testing/open-platform";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { HandoverScreen } from "../handover/handover";
import { TodayScreen } from "../today/today";
import { FinishScreen } from "./finish";

test("a trip can't be finished while its last stop can be taken back, and once it was, only after a question", async () => {
  const { open, pass, platform, serverNow } = createAppOnScreen(imran);
  const { data } = platform;
  // With a single stop, closing it leaves nothing else open, so only the chance to undo can hold
  // the trip back.
  const trip = data.tripsOf(imran.employeeCode!).find(({ stops }) => stops.length === 1)!;
  const at = new Date(serverNow()).toISOString();
  Object.assign(trip, { status: "in_progress", startedAt: at });
  Object.assign(trip.stops[0]!, { status: "arrived", arrivedAt: at });
  const params = { trip: trip.id, stop: trip.stops[0]!.id, mode: "fail" };
  const press = async (name: string | RegExp, role: "button" | "radio" = "button") => {
    fireEvent.press(screen.getByRole(role, { name }));
    await pass(700);
  };

  await open(HandoverScreen, { params });
  await press("Refused", "radio");
  await press("Record not delivered");
  await open(FinishScreen, { params });
  expect(screen.getByRole("button", { name: "Finish trip" })).toBeDisabled();
  await open(TodayScreen);
  await press(/^Undo/);

  await open(FinishScreen, { params });
  await press("Finish trip");
  await pass(10_000);
  // The first press merely opened the question, so even after a long wait nothing has been sent.
  expect(data.events.size).toBe(0);
  screen.getByText(/^Still open: 1/);
  await press("Finish trip");
  await pass(10_000);
  // The list holds the completion alone, which also proves that the undone failure never went out.
  expect([...data.events.values()].map(({ event }) => event.type)).toEqual(["trip.completed"]);
});
