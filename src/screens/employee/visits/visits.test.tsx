import { stubToken } from "@tarvo/domain/foundation/workspaces";
import { fireEvent, screen } from "@testing-library/react-native";
import { faults } from "../../../../standin/misbehaviour";
import { salesman } from "../../../../standin/testing/open-platform";
import { createWholeApp } from "../../../core/testing/whole-app";
import { type Auth, AuthContext, useAuth } from "../../../ui/session/auth-context";
import { doubleTapTime, isReadOut, renderForDriver } from "../../../ui/testing/render";
import { createAppOnScreen } from "../../testing/app-on-screen";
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

test.each([/^Prepare visit/, "Refresh plan", "Sync now"])(
  "on a silent network the pressed button says that it loads: %s",
  async (name) => {
    const { open, pass, platform } = createAppOnScreen(salesman);
    await open(TodayScreen);
    await pass(2_000);
    platform.misbehave(faults.silent);
    const [pressed] = screen.getAllByRole("button", { name });
    fireEvent.press(pressed!);
    await pass(10_000);
    expect(screen.getByRole("button", { name: "Loading…" })).toBeDisabled();
    await pass(25_000);
    expect(screen.queryByText("Loading…")).toBeNull();
  },
);

test("in an ended session a planned customer can be visited, and one outside the plan is said not to open", async () => {
  const { open, pass, platform } = createAppOnScreen(salesman);
  const { core } = await open(TodayScreen);
  await pass(2_000);
  const press = async (name: string | RegExp) => {
    fireEvent.press(screen.getAllByRole("button", { name })[0]!);
    await pass(2_000);
  };
  const saveVisit = async () => {
    fireEvent.changeText(screen.getByLabelText("Outcome (required)"), "Order");
    await press("No follow-up needed");
    await press("Save visit");
  };
  await press(/^Prepare visit/);
  await press("Start without location (skipped)");
  await saveVisit();
  // The customer just visited is next to this one, and no longer in the plan.
  await press("Prepare visit: Tool Corner Stores");
  const { refreshToken } = (await core.services.secure.readTokens())!;
  await core.services.renewal.revoke(refreshToken!);
  platform.misbehave(faults.signedOut);
  await press(/ km/);
  expect(core.session.getState().signInEnded).toBe(true);
  // The page refreshes every 30 seconds, which may be right after the tap.
  await pass(31_000);
  screen.getByText(/^Could not connect/);
  expect(screen.queryByText(/^Saved copy/)).toBeNull();

  await press(/^Prepare visit/);
  screen.getByText(/^Saved copy/);
  await press("Start without location (skipped)");
  await pass(31_000);
  expect(screen.queryByText(/^Saved copy|^Could not connect/)).toBeNull();
  await saveVisit();
  expect(isReadOut(screen.getByText(/^Saved on this device/))).toBe(true);
  screen.getByText("Pending sync: 1");
  screen.getByText(/^Saved copy/);
  // Nothing is sent before the next sign-in.
  expect(screen.queryByText(/^Could not connect|retry automatically/)).toBeNull();
});
