import { getCurrentPositionAsync } from "expo-location";
import { location } from "./location";
import { positionModule } from "./position-module";

const coords = { latitude: 24.7, longitude: 46.7, accuracy: 8, altitude: null, speed: 0, heading: 90 };

jest.mock("expo-location", () => ({ Accuracy: {}, getCurrentPositionAsync: jest.fn() }));
jest.mock("./app-state", () => ({}));
jest.mock("expo-task-manager", () => ({}));
jest.mock("./position-module", () => ({ positionModule: { current: jest.fn() } }));

/** Answers after some seconds: with a position, or with an error where there is none. */
const answer = (seconds: number, timestamp: number | null) => async () => {
  await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
  if (timestamp === null) throw new Error("No position");
  return { timestamp, coords: { ...coords, altitudeAccuracy: null } };
};
const google = 1;
const android = 2;

test.each([
  { says: "answers in time", asked: answer(1, google), found: google, after: 1 },
  { says: "is missing", asked: answer(0, null), found: android, after: 3 },
  { says: "stays silent", asked: answer(999, null), found: android, after: 5 },
  { says: "answers late, yet first", asked: answer(4, google), found: google, after: 4 },
  { says: "alone finds one", asked: answer(9, google), own: answer(3, null), found: google, after: 9 },
])("a position where Google's service $says", async ({ asked, own = answer(3, android), found, after }) => {
  jest.useFakeTimers({ now: 0 });
  jest.mocked(getCurrentPositionAsync).mockImplementation(asked);
  jest.mocked(positionModule!.current).mockImplementation(own);
  let position: unknown = null;
  void location.current().then(({ timestamp }) => {
    position = { found: timestamp, after: Date.now() / 1000 };
  });
  await jest.advanceTimersByTimeAsync(20_000);
  expect(position).toEqual({ found, after });
});
