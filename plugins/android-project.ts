import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withGradleProperties,
  withMainActivity,
} from "expo/config-plugins";

/** What the generated Android project needs beside what Expo puts there. */
const withAndroidProject: ConfigPlugin = (config) =>
  withEnoughMemory(withSettingsInBundle(withTheme(withoutLeftPicture(withLastingScreen(config)))));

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

const SCREEN_MADE = "super.onCreate(null)";
/**
 * Has Android 12 and 13 take the start picture away themselves. Otherwise they hand it to expo-splash-screen, which no
 * longer waits for it once somebody has left the starting app, and the picture would stay over the pages.
 */
const PICTURE_TO_ANDROID = `
    if (Build.VERSION.SDK_INT in 31..33) splashScreen.clearOnExitAnimationListener()`;

const withoutLeftPicture: ConfigPlugin = (config) =>
  withMainActivity(config, (mod) => {
    const { contents } = mod.modResults;
    // The project may be generated over an earlier one.
    if (!contents.includes(PICTURE_TO_ANDROID))
      mod.modResults.contents = contents.replace(SCREEN_MADE, SCREEN_MADE + PICTURE_TO_ANDROID);
    return mod;
  });

/** What Android does to pages and texts unless the theme forbids it. */
const FORBIDDEN = [
  // Some makers, Xiaomi among them, have the phone turn light pages dark by itself.
  "forceDarkAllowed",
  // Android 15 and later break lines by the letters' ink, which may be wider than what React Native has measured: the
  // last word would be cut off.
  "useBoundsForWidth",
  // With a phone in Arabic or Urdu they also give a field's lines more height than was measured, which would hide the
  // first of them.
  "useLocalePreferredLineHeightForMinimum",
];

const withTheme: ConfigPlugin = (config) =>
  withAndroidStyles(config, (mod) => {
    for (const name of FORBIDDEN) {
      mod.modResults = AndroidConfig.Styles.assignStylesValue(mod.modResults, {
        add: true,
        parent: AndroidConfig.Styles.getAppThemeGroup(),
        name: `android:${name}`,
        value: "false",
      });
    }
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
