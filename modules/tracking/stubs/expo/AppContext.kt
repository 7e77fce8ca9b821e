package expo.modules.kotlin

import android.app.Activity
import android.content.Context

/** What the module uses of Expo's class of this name, so that it compiles without React Native. */
class AppContext(val reactContext: Context?, val currentActivity: Activity? = null, val legacy: List<Any> = emptyList()) {
  inline fun <reified Module> legacyModule(): Module? = legacy.filterIsInstance<Module>().firstOrNull()
}
