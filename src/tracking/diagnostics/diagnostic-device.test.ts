import { createDiagnosticDevice, diagnosticModel } from "./diagnostic-device";

test.each([
  ["samsung", "SM-A155F", "galaxy_a15"],
  ["samsung", "SM-A15", "samsung_galaxy"],
  ["Xiaomi", "Redmi Note 13", "redmi_note_13"],
  ["Xiaomi", "Redmi 12", "xiaomi_redmi"],
  ["Xiaomi", "Redmibook", "xiaomi"],
  ["Google", " Pixel 8 ", "pixel_8"],
  ["Google", "Pixel 7", "pixel"],
  ["Google", "Pixelbook", "other"],
  ["Apple", "iPhone14,6", "iphone_se_3"],
  ["Apple", "iPhone 15", "iphone"],
  ["apple", "iPhone 15", "other"],
  ["constructor", "", "other"],
])("%s %s is reported as %s", (manufacturer, model, expected) => {
  expect(diagnosticModel(manufacturer, model)).toBe(expected);
});

test("versions are told only in plain numbers", () => {
  const about = { appVersion: "1.4.0-beta", osVersion: "14", manufacturer: null, model: null };
  const device = (appBuild: unknown) =>
    createDiagnosticDevice({ about, getAndroidBackgroundSettings: () => ({ appBuild }) })();
  const plain = { os: "android", osVersion: "14", appVersion: "0", model: "other" };
  expect(device(7)).toEqual({ ...plain, appBuild: 7 });
  expect(device(0)).toEqual(plain);
});
