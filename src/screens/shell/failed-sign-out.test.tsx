import { act, fireEvent, screen } from "@testing-library/react-native";
import { imran } from "../../../standin/testing/open-platform";
import { createAppOnScreen } from "../testing/app-on-screen";
import { FailedSignOut } from "./failed-sign-out";

test("each sign-out that a full phone prevents is told, and can be put away", async () => {
  const { open, pass, phone } = createAppOnScreen(imran);
  const { core } = await open(FailedSignOut);
  phone.setKeyStoreFull(true);
  for (let attempt = 0; attempt < 2; attempt += 1) {
    expect(screen.queryByText(/free up space/)).toBeNull();
    act(() => void core.session.signOut());
    await pass(2_000);
    screen.getByText(/free up space/);
    fireEvent.press(screen.getByRole("button", { name: "Close" }));
  }
  expect(core.session.getState().status).toBe("signedIn");
});
