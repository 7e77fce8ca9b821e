// Generates the Android project in a copy and reads what the system and Gradle will be told about the app.
import { execFileSync } from "node:child_process";
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join, resolve } from "node:path";

const copy = mkdtempSync(join(tmpdir(), "field-app-android-"));
try {
  for (const path of [
    "app.config.ts",
    "package.json",
    "assets",
    "index.ts",
    "modules",
    "plugins",
    "tsconfig.json",
    "src",
    "domain",
  ]) {
    // Leaves out what is built, since other checks may be writing it meanwhile.
    const built = (from: string) => ["target", "dist"].includes(basename(from));
    cpSync(path, join(copy, path), { recursive: true, filter: (from) => !built(from) });
  }
  symlinkSync(resolve("node_modules"), join(copy, "node_modules"));
  execFileSync("npx", ["expo", "prebuild", "--platform", "android", "--no-install"], {
    cwd: copy,
    env: { ...process.env, EXPO_OFFLINE: "1", CI: "1", EXPO_NO_GIT_STATUS: "1" },
    stdio: ["ignore", "ignore", "inherit"],
  });
  const read = (path: string) => readFileSync(join(copy, "android", path), "utf8");
  const problems = [
    ...manifestProblems(read("app/src/main/AndroidManifest.xml")),
    ...themeProblems(read("app/src/main/res/values/styles.xml")),
    ...screenProblems(read("app/src/main/java/sa/kelto/field/MainActivity.kt")),
    ...buildProblems(read("app/build.gradle"), read("gradle.properties")),
  ];
  if (problems.length > 0) throw new Error(`The Android project: ${problems.join("; ")}`);
  console.log("The Android project asks for what the app uses");
} finally {
  rmSync(copy, { recursive: true, force: true });
}

function manifestProblems(manifest: string): string[] {
  // The manifests of the libraries, which Gradle merges in later.
  const libraries = ["node_modules/expo-location", "node_modules/expo-notifications", "modules/tracking"]
    .map((folder) => readFileSync(`${folder}/android/src/main/AndroidManifest.xml`, "utf8"))
    .join("\n");
  const asked = (permission: string, text: string) =>
    text
      .split("<")
      .some((tag) => tag.includes(`"android.permission.${permission}"`) && !tag.includes('"remove"'));
  const needed = [
    "ACCESS_FINE_LOCATION",
    "ACCESS_COARSE_LOCATION",
    "ACCESS_BACKGROUND_LOCATION",
    "FOREGROUND_SERVICE",
    "FOREGROUND_SERVICE_LOCATION",
    "POST_NOTIFICATIONS",
    "RECEIVE_BOOT_COMPLETED",
    "REQUEST_IGNORE_BATTERY_OPTIMIZATIONS",
    "WAKE_LOCK",
    "CAMERA",
    // Needed for photos, since up to Android 9 the camera opens only for an app with this permission.
    "WRITE_EXTERNAL_STORAGE",
    "VIBRATE",
    "INTERNET",
  ];
  const unwanted = ["SYSTEM_ALERT_WINDOW", "READ_EXTERNAL_STORAGE", "RECORD_AUDIO", "ACTIVITY_RECOGNITION"];
  const lasting = /android:configChanges="([^"]*)"/.exec(manifest)?.[1]?.split("|") ?? [];
  const changes = ["locale", "fontScale", "density", "fontWeightAdjustment"];
  return [
    ...needed.filter((name) => !asked(name, manifest + libraries)).map((name) => `${name} is missing`),
    ...unwanted.filter((name) => asked(name, manifest)).map((name) => `${name} is asked for`),
    ...changes
      .filter((name) => !lasting.includes(name))
      .map((name) => `the camera is lost when the phone's ${name} changes`),
    ...(manifest.includes('android:allowBackup="false"') ? [] : ["backups of the app's data are allowed"]),
    ...(manifest.includes('android:scheme="kelto"') ? [] : ["the sign-in can't return to the app"]),
    ...(manifest.includes("@drawable/notification_icon") ? [] : ["notices have no icon of their own"]),
  ];
}

function themeProblems(styles: string): string[] {
  const forbidden = {
    forceDarkAllowed: "some phones turn light pages dark",
    useBoundsForWidth: "texts lose their last word from Android 15 on",
    useLocalePreferredLineHeightForMinimum: "fields of several lines hide the first ones from Android 15 on",
  };
  return Object.entries(forbidden).flatMap(([name, harm]) =>
    styles.includes(`"android:${name}">false<`) ? [] : [harm],
  );
}

function screenProblems(activity: string): string[] {
  return /super\.onCreate\(null\)\s+if \(.*\) splashScreen\.clearOnExitAnimationListener\(\)/.test(activity)
    ? []
    : ["the start picture may stay over the pages"];
}

function buildProblems(gradle: string, properties: string): string[] {
  // Looks for the task in React Native's sources, since Gradle says nothing about a task that isn't there.
  const tasks = readFileSync(
    "node_modules/@react-native/gradle-plugin/react-native-gradle-plugin/src/main/kotlin/com/facebook/react/TaskConfiguration.kt",
    "utf8",
  );
  const followsSettings =
    tasks.includes('"createBundle${targetName}JsAndAssets"') &&
    /"createBundleReleaseJsAndAssets"\) \{\s*task\.inputs\.files\(.*"\.env\*"/.test(gradle);
  return [
    ...(followsSettings ? [] : ["a changed .env doesn't reach the next release"]),
    ...(/^org\.gradle\.jvmargs=.*MaxMetaspaceSize=1g$/m.test(properties)
      ? []
      : ["Gradle has too little memory for a release"]),
  ];
}
