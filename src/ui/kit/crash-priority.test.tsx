import { act, fireEvent, screen } from "@testing-library/react-native";
import { useState } from "react";
import { createWholeApp } from "../../core/testing/whole-app";
import { DriverScreen } from "../frame/driver-screen";
import { doubleTapTime, renderForDriver } from "../testing/render";
import { BottomSheet } from "./bottom-sheet";
import { useCrashCountdownPriority } from "./crash-priority";
import { NoticeStack } from "./notice-stack";

function Countdown({ running }: { running: boolean }) {
  useCrashCountdownPriority(running);
  return null;
}

function Sheet() {
  const [visible, setVisible] = useState(true);
  return <BottomSheet visible={visible} title="Details" onClose={() => setVisible(false)} />;
}

const page = (first: boolean, second: boolean) => (
  <>
    <Countdown running={first} />
    <Countdown running={second} />
    <Sheet />
    <DriverScreen title="Deliveries" />
  </>
);

test("the question after a crash closes every sheet and panel, and they stay closed", async () => {
  const { update } = await renderForDriver(page(false, false));
  screen.getByText("Details");
  fireEvent.press(screen.getByRole("button", { name: "Profile" }));
  screen.getByText("Terms and privacy");

  update(page(true, true));
  expect(screen.queryByText("Details")).toBeNull();
  expect(screen.queryByText("Terms and privacy")).toBeNull();

  update(page(false, true));
  fireEvent.press(screen.getByRole("button", { name: "Profile" }));
  expect(screen.queryByText("Terms and privacy")).toBeNull();

  update(page(false, false));
  expect(screen.queryByText("Details")).toBeNull();
  expect(screen.queryByText("Terms and privacy")).toBeNull();
});

test("the emergency number is dialled, or shown to be dialled by hand when the phone won't", async () => {
  const { phone, startApp } = createWholeApp();
  await renderForDriver(<DriverScreen title="Deliveries" />, { core: startApp() });
  fireEvent.press(screen.getByRole("button", { name: "Emergency contacts" }));
  await doubleTapTime();
  await act(async () => fireEvent.press(screen.getByText(/Call 911/)));
  expect(phone.module.opened).toEqual(["openDialer tel:911"]);
  phone.module.present = false;
  fireEvent.press(screen.getByText(/Call 911/));
  await screen.findByText(/dial \u2068?911/);
});

test("of three or more calm notices all but the first fold, and danger never does", async () => {
  const notices = ["one", "two", "three"].map((label) => ({ key: label, tone: "warning" as const, label }));
  await renderForDriver(
    <NoticeStack notices={[...notices, { key: "!", tone: "danger", label: "danger" }]} />,
  );
  const shown = () => ["one", "two", "three", "danger"].filter((label) => screen.queryByText(label));
  expect(shown()).toEqual(["one", "danger"]);
  fireEvent.press(screen.getByText("+2 more"));
  expect(shown()).toEqual(["one", "two", "three", "danger"]);
  expect(screen.queryByText(/more/)).toBeNull();
});
