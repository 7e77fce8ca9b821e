package sa.kelto.tracking

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent

/** Hears the alarm, a restart of the phone, an update of the app and switched-off notices; each is a reason to look. */
class WatchdogReceiver : BroadcastReceiver() {
  override fun onReceive(context: Context, intent: Intent) {
    // Only put back: Android takes a moment to show the notice again, so the watchdog checks it at its next look.
    if (intent.action == NOTICE_REMOVED) return PositionService.putNoticeBack()
    val app = context.applicationContext
    if (intent.action == Intent.ACTION_MY_PACKAGE_REPLACED) Watcher.updated(app) else Watcher.inspect(app)
    // If nothing is left to watch, the recording's time is over. An empty batch has JavaScript end it, since without
    // positions JavaScript's timers stand still.
    if (PositionService.isOn && Watcher.read(app).watches.isEmpty()) PositionTask.hand(app, emptyList()) {}
  }

  companion object {
    const val NOTICE_REMOVED = "sa.kelto.tracking.NOTICE_REMOVED"
  }
}
