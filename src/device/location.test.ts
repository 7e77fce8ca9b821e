import { getCurrentPositionAsync } from "expo-location";
import { location } from "./location";

const coords = { latitude: 24.7, longitude: 46.7, accuracy: 8, altitude: null, speed: 0, heading: 90 };
const fromAndroid = { timestamp: 1, coords };

jest.mock("expo-location", () => ({ Accuracy: {}, getCurrentPositionAsync: jest.fn() }));
jest.mock("./app-state", () => ({}));
jest.mock("expo-task-manager", () => ({}));
jest.mock("./position-module", () => ({ positionModule: { current: async () => fromAndroid } }));

test("asks Android itself for a position where Google's services are missing", async () => {
  const google = jest.mocked(getCurrentPositionAsync);
  google.mockResolvedValueOnce({ timestamp: 2, coords: { ...coords, altitudeAccuracy: null } });
  expect((await location.current()).timestamp).toBe(2);
  google.mockRejectedValueOnce(new Error("API: LocationServices.API is not available on this device"));
  expect(await location.current()).toBe(fromAndroid);
});
