/*
 * Draws a small router whose two pages share the driver's error boundary, makes one page throw,
 * and checks that the button leads to the deliveries. The two cases cover both branches: the
 * failed page is the home page itself, or another one.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { Stack, Tabs } from "expo-router";
import { renderRouter } from "expo-router/testing-library";
import { Text } from "react-native";
import { AppOfDriver } from "../../ui/testing/render";
import { DriverErrorBoundary } from "./error-boundary";

test.each(["/deliveries", "/driver/trip"])(
  "from %s that could not be drawn, a driver gets back to the deliveries",
  async (failed) => {
    // React logs errors that a boundary catches, so the console is silenced until the end of the
    // test.
    const error = jest.spyOn(console, "error").mockImplementation(() => undefined);
    let fails = true;
    const page = (path: string) => ({
      ErrorBoundary: DriverErrorBoundary,
      default: () => {
        if (fails && path === failed) throw new Error("Could not be drawn");
        return <Text>{path}</Text>;
      },
    });
    renderRouter(
      {
        _layout: () => <Stack />,
        "(tabs)/_layout": () => <Tabs />,
        "(tabs)/deliveries": page("/deliveries"),
        "driver/trip": page("/driver/trip"),
      },
      { initialUrl: failed, wrapper: AppOfDriver },
    );
    const button = await screen.findByText("Back to deliveries");
    // Must come before the press, or the deliveries page would throw again when it is redrawn in
    // the first case.
    fails = false;
    fireEvent.press(button);
    expect(await screen.findByText("/deliveries")).toBeOnTheScreen();
    error.mockRestore();
  },
);
