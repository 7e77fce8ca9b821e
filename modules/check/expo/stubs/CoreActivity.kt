@file:Suppress("UNUSED_PARAMETER")

package androidx.core.app

import android.app.Activity
import android.content.Intent
import android.content.IntentSender
import android.os.Bundle
import androidx.lifecycle.Lifecycle
import androidx.lifecycle.LifecycleOwner

open class ComponentActivity : Activity(), LifecycleOwner {
  override val lifecycle: Lifecycle get() = throw UnsupportedOperationException()
}

object ActivityCompat {
  @JvmStatic
  fun requestPermissions(activity: Activity, permissions: Array<String?>, code: Int) =
    activity.requestPermissions(permissions, code)

  @JvmStatic
  fun shouldShowRequestPermissionRationale(activity: Activity, permission: String) =
    activity.shouldShowRequestPermissionRationale(permission)

  @JvmStatic
  fun startActivityForResult(activity: Activity, intent: Intent, code: Int, options: Bundle?) =
    activity.startActivityForResult(intent, code, options)

  @JvmStatic
  fun startIntentSenderForResult(
    activity: Activity, sender: IntentSender, code: Int, fillIn: Intent?, mask: Int, values: Int, extra: Int, options: Bundle?,
  ) = activity.startIntentSenderForResult(sender, code, fillIn, mask, values, extra, options)
}
