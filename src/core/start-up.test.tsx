import { isTaskDefined } from "expo-task-manager";
import { LOCATION_TASK } from "../tracking/base/keys";

/** Android also starts the app for positions alone, without any screen. */
test("positions have their task as soon as the app's code has loaded", () => {
  jest.requireActual("./index");
  expect(isTaskDefined(LOCATION_TASK)).toBe(true);
});
