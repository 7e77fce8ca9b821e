package sa.kelto.connection

import android.app.Activity
import android.app.ActivityManager
import android.app.ActivityManager.AppTask
import android.app.ActivityManager.RecentTaskInfo
import android.content.Intent
import org.junit.Assert.assertEquals
import org.junit.Test
import org.junit.runner.RunWith
import org.robolectric.Robolectric
import org.robolectric.RobolectricTestRunner
import org.robolectric.Shadows.shadowOf
import org.robolectric.annotation.Config
import org.robolectric.shadows.ShadowAppTask

@RunWith(RobolectricTestRunner::class)
@Config(sdk = [35], manifest = Config.NONE)
class BrowserTest {
  private val screen = Robolectric.buildActivity(Activity::class.java).get()

  private fun taskOf(activity: String): AppTask = ShadowAppTask.newInstance().also {
    shadowOf(it).setTaskInfo(RecentTaskInfo().apply { baseIntent = Intent().setClassName(screen, activity) })
  }

  @Test
  fun `an app that Android has ended behind the browser closes the old page, and no other task`() {
    val closing = object : AppTask(null) {
      override fun getTaskInfo() = throw IllegalArgumentException("Unable to find task ID 7")
    }
    val app = taskOf("sa.kelto.field.MainActivity")
    val browser = taskOf("expo.modules.webbrowser.BrowserProxyActivity")
    shadowOf(screen.getSystemService(ActivityManager::class.java)).setAppTasks(listOf(app, closing, browser))
    for (listener in BrowserPackage().createReactActivityLifecycleListeners(screen)) listener.onCreate(screen, null)
    assertEquals(listOf(false, true), listOf(app, browser).map { shadowOf(it).isFinishedAndRemoved })
  }
}
