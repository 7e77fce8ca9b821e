import { trip } from "@tarvo/domain/delivery/testing/trip";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import { type DriverRuntime } from "../../../driver/runtime";
import { LargeButton } from "../../../ui/kit";
import { AppOfDriver } from "../../../ui/testing/render";
import { ErrorBanner } from "../driver-notices";
import { useLoadSteps } from "./use-load-steps";

const RETRY = /^Connect and sync/;
const FREE_SPACE = /free up space/;

function Departure({ runtime }: { runtime: DriverRuntime }) {
  const { go, message } = useLoadSteps(runtime, trip());
  return (
    <>
      {message && <ErrorBanner message={message} />}
      <LargeButton title="Go" onPress={() => void go("")} />
    </>
  );
}

test.each([
  ["database or disk is full", [RETRY, FREE_SPACE]],
  ["The phone database is not open", [RETRY]],
])("a departure that can't be stored (%s) says what helps", async (error, lines) => {
  const enqueue = () => Promise.reject(new Error(error));
  const runtime = { subject: "driver", newId: () => "1", enqueue } as unknown as DriverRuntime;
  renderRouter({
    index: () => (
      <AppOfDriver>
        <Departure runtime={runtime} />
      </AppOfDriver>
    ),
  });
  await act(() => jest.advanceTimersByTimeAsync(50));
  fireEvent.press(screen.getByRole("button", { name: "Go" }));
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect([RETRY, FREE_SPACE].filter((line) => screen.queryByText(line))).toEqual(lines);
});
