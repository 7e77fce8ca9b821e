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
  await open(MyDayRoute, { changed: (same) => (phone.setOnline(false), same) });
  screen.getByText(/^Not loaded/);
  expect(screen.queryByText(/list may be old/)).toBeNull();
  await refresh(true);
  await refresh(false);
  screen.getByText(/list may be old/);
  expect(screen.queryByText(/^Not loaded/)).toBeNull();
});
