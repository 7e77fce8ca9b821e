package sa.kelto.tracking

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent

/** Hears the alarm, a restart of the phone, an update of the app and switched-off notices; each is a reason to look. */
class WatchdogReceiver : BroadcastReceiver() {
  override fun onReceive(context: Context, intent: Intent) {
    // Looking at the notice puts it back.
    Watcher.inspect(context.applicationContext)
  }

  companion object {
    const val NOTICE_REMOVED = "sa.kelto.tracking.NOTICE_REMOVED"
  }
}
