import { type ExpoConfig } from "expo/config";

const config: ExpoConfig = {
  name: "Tarvo",
  slug: "tarvo-field",
  version: "1.0.0",
  scheme: "kelto",
  orientation: "portrait",
  userInterfaceStyle: "automatic",
  icon: "./assets/icon.png",
  android: {
    package: "sa.kelto.field",
    versionCode: 1,
    allowBackup: false,
    adaptiveIcon: { foregroundImage: "./assets/icon-foreground.png", backgroundColor: "#0f3d3e" },
    permissions: [
      "android.permission.CAMERA",
      "android.permission.POST_NOTIFICATIONS",
      "android.permission.VIBRATE",
    ],
    blockedPermissions: [
      "android.permission.SYSTEM_ALERT_WINDOW",
      "android.permission.READ_EXTERNAL_STORAGE",
      "android.permission.RECORD_AUDIO",
    ],
  },
  web: { output: "single", bundler: "metro", favicon: "./assets/icon.png" },
  plugins: [
    ["expo-router", { root: "./src/app", sitemap: false }],
    "expo-secure-store",
    "expo-sqlite",
    [
      "expo-font",
      {
        // Android finds bold letters only as a file of this name, and one file here has the whole font taken for loaded.
        fonts: [
          "./assets/fonts/notonaskharabic/NotoNaskhArabic.ttf",
          "./assets/fonts/notonaskharabic/NotoNaskhArabic_bold.ttf",
          "./assets/fonts/notosansbengali/NotoSansBengali.ttf",
          "./assets/fonts/notosansbengali/NotoSansBengali_bold.ttf",
        ],
      },
    ],
    [
      "expo-location",
      {
        isAndroidBackgroundLocationEnabled: true,
        isAndroidForegroundServiceEnabled: true,
        isIosBackgroundLocationEnabled: false,
      },
    ],
    ["expo-image-picker", { microphonePermission: false }],
    // Android draws the small icon of a notice from its shape alone: the app's own icon would be a white square.
    ["expo-notifications", { icon: "./assets/notification-icon.png", color: "#0f3d3e" }],
    [
      "expo-splash-screen",
      { image: "./assets/icon-foreground.png", imageWidth: 288, backgroundColor: "#0f3d3e" },
    ],
    "expo-web-browser",
    "./plugins/android-project",
  ],
};

export default config;
