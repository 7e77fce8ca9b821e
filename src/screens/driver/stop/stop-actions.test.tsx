import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { Linking } from "react-native";
import { createWholeApp, type WholeApp } from "../../../core/testing/whole-app";
import { type SimulatedPhone } from "../../../device/simulated/phone";
import { type EnqueueRequest } from "../../../driver/queue";
import { doubleTapTime, renderForDriver } from "../../../ui/testing/render";
import { site } from "../testing/site";
import { useStopActions } from "./use-stop-actions";

const pinned = site({ lat: 24.7, lng: 46.7 });
const openMap = jest.spyOn(Linking, "openURL").mockResolvedValue(true);
const onError = jest.fn();
let stored: TripEventInput[] = [];
let storageFull = false;
let phone: SimulatedPhone;
let core: WholeApp;

const runtime = {
  newId: () => id(77),
  enqueue: async ({ events }: EnqueueRequest) => {
    if (storageFull) throw new Error("disk full");
    stored.push(...events.map(({ body }) => body));
  },
};

function Buttons({ at }: { at: TripStop }) {
  const options = { runtime, trip: trip({ status: "in_progress" }), stop: at, onError };
  const { primary, secondary } = useStopActions({ ...options, onDeliver: jest.fn(), onFail: jest.fn() });
  return (
    <>
      {primary}
      {secondary}
    </>
  );
}

const pass = (ms: number) => act(async () => new Promise((resolve) => setTimeout(resolve, ms)));
const press = async (name: string) => {
  fireEvent.press(screen.getByRole("button", { name }));
  await pass(20);
};

const show = async (at: TripStop) => {
  await renderForDriver(<Buttons at={at} />, { core });
  await doubleTapTime();
};

beforeEach(() => {
  stored = [];
  storageFull = false;
  jest.clearAllMocks();
  const world = createWholeApp();
  phone = world.phone;
  phone.permissions.location = "refused";
  core = world.startApp();
});

test("the departure is stored before the map opens", async () => {
  await show(stop(1, { site: pinned }));
  openMap.mockImplementationOnce(async () => expect(stored).toHaveLength(1));
  await press("Navigate");
  expect(stored).toMatchObject([{ type: "stop.en_route", stopId: id(1), lat: null }]);
  expect(openMap).toHaveBeenCalledTimes(1);
  expect(onError).not.toHaveBeenCalled();
});

test("a departure that could not be stored opens no map", async () => {
  storageFull = true;
  await show(stop(1, { site: pinned }));
  await press("Navigate");
  expect(onError).toHaveBeenCalledWith("save");
  expect(openMap).not.toHaveBeenCalled();
});

test("without an exact position the saved pin stays, and the arrival can be recorded all the same", async () => {
  await show(stop(1, { status: "en_route", site: pinned }));
  await press("I have arrived");
  // What the second of two quick taps hits.
  await press("Record arrival only");
  expect(stored).toEqual([]);
  await doubleTapTime();
  await press("Use my position at the door");
  screen.getByText(/^Stand at the door/);
  expect(stored).toEqual([]);
  await press("Record arrival only");
  expect(stored).toHaveLength(1);
  expect(stored[0]).not.toHaveProperty("siteCheck");
  screen.getByRole("button", { name: "I have arrived" });
});

test("a stop without a site has no pin to ask about", async () => {
  await show(stop(1));
  expect(screen.queryByText("Navigate")).toBeNull();
  await press("I have arrived");
  expect(stored).toMatchObject([{ type: "stop.arrived" }]);
});

test("an arrival counts when the phone is put away while it looks for the door", async () => {
  phone.permissions.location = "granted";
  phone.faults.set("current", "hang");
  await show(stop(1, { status: "en_route", site: pinned }));
  await press("I have arrived");
  await doubleTapTime();
  await press("Use my position at the door");
  expect(stored).toEqual([]);
  act(() => phone.setActive(false));
  await pass(20);
  expect(stored).toMatchObject([{ type: "stop.arrived" }]);
  expect(stored[0]).not.toHaveProperty("siteCheck");
});
