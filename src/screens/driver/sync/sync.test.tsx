import { id } from "@tarvo/domain/delivery/testing/trip";
import { fireEvent, screen } from "@testing-library/react-native";
import { imran } from "../../../../standin/testing/open-platform";
import { makeEvent } from "../../../driver/steps";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { SyncScreen } from "./sync";

test("a refused step whose stop has left the phone goes by its date, also in the question before it is deleted", async () => {
  const { open, pass } = createAppOnScreen(imran);
  const { core } = await open(SyncScreen);
  const runtime = core.driver.driverRuntime(imran.sub);
  // Already the 26th in Saudi Arabia.
  const takenAt = Date.parse("2026-02-25T21:10:00Z");
  const arrival = { type: "stop.arrived", tripId: id(1), stopId: id(2) } as const;
  const body = makeEvent(arrival, null, takenAt, runtime.newId);
  void runtime.enqueue({ events: [{ body, holdUntil: null }] });
  await pass(2_000);
  screen.getByText(/26 February$/);
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  screen.getByText(/Arrival · 26 February.* is deleted/);
});
