package sa.kelto.connection

import android.app.Activity
import android.app.ActivityManager
import android.content.Context
import android.os.Bundle
import expo.modules.core.interfaces.Package
import expo.modules.core.interfaces.ReactActivityLifecycleListener

/**
 * Closes the sign-in's page in the browser when Android has ended the app behind it. The next sign-in would show that old
 * page again, whose answer the app refuses.
 *
 * Expo finds this class by the end of its name.
 */
class BrowserPackage : Package {
  override fun createReactActivityLifecycleListeners(activityContext: Context) = listOf(
    object : ReactActivityLifecycleListener {
      override fun onCreate(activity: Activity, savedInstanceState: Bundle?) {
        activity.getSystemService(ActivityManager::class.java)?.appTasks?.forEach(::closeIfBrowser)
      }
    },
  )
}

private fun closeIfBrowser(task: ActivityManager.AppTask) {
  try {
    val first = task.taskInfo.baseIntent.component?.className
    if (first == "expo.modules.webbrowser.BrowserProxyActivity") task.finishAndRemoveTask()
  } catch (_: RuntimeException) {
    // This task is just closing.
  }
}
