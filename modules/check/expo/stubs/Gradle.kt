package expo.modules

/** What Gradle writes from Expo's `build.gradle`. */
object BuildConfig {
  const val DEBUG = true
  const val IS_NEW_ARCHITECTURE_ENABLED = true
  const val EXPO_MODULES_CORE_VERSION = "test"
}
