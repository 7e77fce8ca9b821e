import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withGradleProperties,
} from "expo/config-plugins";

/** What the generated Android project needs beside what Expo puts there. */
const withAndroidProject: ConfigPlugin = (config) =>
  withEnoughMemory(withSettingsInBundle(withoutForcedDark(withLastingScreen(config))));

export default withAndroidProject;

/**
 * Android makes the app's screen anew after each change that isn't named here, and the new one has lost its way to
 * the camera.
 */
const OUTLASTED = [
  "locale",
  "layoutDirection",
  "fontScale",
  "density",
  "fontWeightAdjustment",
  "colorMode",
  "navigation",
  "touchscreen",
  "mcc",
  "mnc",
  "grammaticalGender",
];

const withLastingScreen: ConfigPlugin = (config) =>
  withAndroidManifest(config, (mod) => {
    const { $: screen } = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
    const named = screen["android:configChanges"]?.split("|") ?? [];
    screen["android:configChanges"] = [...new Set([...named, ...OUTLASTED])].join("|");
    return mod;
  });

/** Some makers, Xiaomi among them, have the phone turn light pages dark by itself unless the app forbids it. */
const withoutForcedDark: ConfigPlugin = (config) =>
  withAndroidStyles(config, (mod) => {
    mod.modResults = AndroidConfig.Styles.assignStylesValue(mod.modResults, {
      add: true,
      parent: AndroidConfig.Styles.getAppThemeGroup(),
      name: "android:forceDarkAllowed",
      value: "false",
    });
    return mod;
  });

/** Has Gradle bundle the app anew after a change of settings, libraries, fonts or pictures, not only of the code. */
const BUNDLE_INPUTS = `
tasks.configureEach { task ->
    if (task.name == "createBundleReleaseJsAndAssets") {
        task.inputs.files(fileTree(dir: projectRoot, includes: [".env*", "package-lock.json", "assets/**"]))
    }
}
`;

const withSettingsInBundle: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (mod) => {
    const { contents } = mod.modResults;
    // The project may be generated over an earlier one.
    if (!contents.includes(BUNDLE_INPUTS)) mod.modResults.contents = contents + BUNDLE_INPUTS;
    return mod;
  });

/** Gives Gradle twice the usual memory, since the usual amount runs out while a release of this size is checked. */
const withEnoughMemory: ConfigPlugin = (config) =>
  withGradleProperties(config, (mod) => {
    for (const item of mod.modResults) {
      if (item.type === "property" && item.key === "org.gradle.jvmargs")
        item.value = "-Xmx4g -XX:MaxMetaspaceSize=1g";
    }
    return mod;
  });
