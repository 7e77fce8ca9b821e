import { router, Stack } from "expo-router";
import { act, renderRouter, screen } from "expo-router/testing-library";
import { useState } from "react";
import { Text } from "react-native";
import { type Auth, AuthContext } from "../../ui/session/auth-context";
import { AuthRedirect, Home } from "./redirects";

const signedOut = { status: "signedOut", session: null, signInEnded: false } as Auth;

const layout = () => (
  <AuthContext.Provider value={signedOut}>
    <Stack />
  </AuthContext.Provider>
);

test("the way back from the identity service leads to the page that waits for its result", async () => {
  let pages = 0;
  function SignInPage() {
    const [number] = useState(() => (pages += 1));
    return <Text>{number}</Text>;
  }
  renderRouter({ _layout: layout, index: Home, "sign-in": SignInPage, auth: AuthRedirect });
  screen.getByText("1");
  await act(async () => router.navigate("/auth?code=1" as never));
  screen.getByText("1");
  expect(pages).toBe(1);
});
