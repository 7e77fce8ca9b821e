import { setImmediate } from "node:timers/promises";
import { PermissionsAndroid } from "react-native";
import { camera } from "./camera";

jest.mock("expo-file-system", () => ({}));
jest.mock("expo-image", () => ({}));
jest.mock("expo-image-manipulator", () => ({}));
/** The library as it is after the app was swiped away with its question open. */
jest.mock("expo-image-picker", () => ({
  getCameraPermissionsAsync: async () => ({ granted: false }),
  requestCameraPermissionsAsync: () => new Promise(() => undefined),
}));
jest.mock("react-native", () => ({
  Platform: { Version: 34 },
  PermissionsAndroid: {
    PERMISSIONS: { CAMERA: "camera" },
    RESULTS: { GRANTED: "granted" },
    request: jest.fn(),
  },
}));

test.each([
  { answer: "granted", mayOpen: true },
  { answer: "denied", mayOpen: false },
] as const)("a camera question that nobody answered keeps no later one waiting: $answer", async (row) => {
  jest.mocked(PermissionsAndroid.request).mockResolvedValue(row.answer);
  const later = setImmediate("waits");
  expect(await Promise.race([camera.requestPermission(), later])).toBe(row.mayOpen);
});
