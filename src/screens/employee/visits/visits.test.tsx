import { stubToken } from "@tarvo/domain/foundation/workspaces";
import { fireEvent, screen } from "@testing-library/react-native";
import { createWholeApp } from "../../../core/testing/whole-app";
import { type Auth, AuthContext, useAuth } from "../../../ui/session/auth-context";
import { doubleTapTime, renderForDriver } from "../../../ui/testing/render";
import { TodayScreen } from "./visits";

test("nobody signs out by one tap while a visit in progress may still be on its way from the phone's storage", async () => {
  const signOut = jest.fn(async () => undefined);
  const session: Auth["session"] = {
    mode: "stub",
    accessToken: stubToken("salesman"),
    roles: ["salesman"],
    subject: null,
  };
  function Representative() {
    return (
      <AuthContext.Provider value={{ ...useAuth(), session, signOut }}>
        <TodayScreen />
      </AuthContext.Provider>
    );
  }
  const { loadApp, phone } = createWholeApp();
  const core = loadApp({ ...phone.restart(), openDatabase: () => new Promise(() => {}) });
  await renderForDriver(<Representative />, { core });
  await doubleTapTime();
  fireEvent.press(screen.getByText("Sign out"));
  expect(signOut).not.toHaveBeenCalled();
  screen.getByText("Stay");
});
