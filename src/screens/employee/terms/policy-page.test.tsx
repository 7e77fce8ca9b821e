/*
 * Renders the terms over a small router whose other page counts its own mounts, then presses the
 * back button and expects the first mount to be showing again.
 */
import { fireEvent } from "@testing-library/react-native";
import { router, Stack, Tabs } from "expo-router";
import { act, renderRouter, screen } from "expo-router/testing-library";
import { createRef, useState } from "react";
import { Text } from "react-native";
import { policyLabels } from "../../../ui/frame/policy-labels";
import { AppOfDriver } from "../../../ui/testing/render";
import { Home } from "../../shell/redirects";
import { PolicyPage } from "./policy-page";

test("the way back from the terms leads to the page under them, not to a second one that keeps the same work", async () => {
  let pages = 0;
  function Deliveries() {
    // The initializer runs once per mount, so a second copy of the page would call itself "Page
    // 2".
    const [number] = useState(() => (pages += 1));
    return <Text>{`Page ${number}`}</Text>;
  }
  const layout = () => (
    <AppOfDriver>
      <Stack />
    </AppOfDriver>
  );
  const terms = () => (
    <PolicyPage page={createRef()} manage switchLanguage={() => undefined}>
      {null}
    </PolicyPage>
  );
  renderRouter({
    _layout: layout,
    index: Home,
    "(tabs)/_layout": () => <Tabs />,
    "(tabs)/deliveries": Deliveries,
    "workplace-policy": terms,
  });
  await act(async () => router.navigate("/workplace-policy"));
  // No provider sets the language here, so the button bears the label of the context's default,
  // Arabic.
  await act(async () => fireEvent.press(screen.getByText(policyLabels.ar.back)));
  screen.getByText("Page 1");
  expect(pages).toBe(1);
});
