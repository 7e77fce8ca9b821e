package sa.kelto.tracking

import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.content.Context
import android.content.Intent
import android.os.Build

/** Android's notifications: the one of the running service, and those that tell a driver why tracking stopped. */
object Notices {
  const val SERVICE_ID = 7101
  private const val INTERRUPTION_ID = 7102

  /** JavaScript knows this name, too: it asks Android whether the driver has switched the channel off. */
  private const val SERVICE_CHANNEL = "tracking"
  private const val INTERRUPTION_CHANNEL = "tracking-interruptions"

  fun ofService(context: Context, title: String, body: String): Notification {
    openChannel(context, SERVICE_CHANNEL, title, NotificationManager.IMPORTANCE_LOW)
    val removed = Intent(context, WatchdogReceiver::class.java).setAction(WatchdogReceiver.NOTICE_REMOVED)
    val notice = builder(context, SERVICE_CHANNEL, title, body)
      .setOngoing(true)
      .setShowWhen(false)
      .setCategory(Notification.CATEGORY_SERVICE)
      // Has the notice put back, since from Android 14 on drivers can swipe it away.
      .setDeleteIntent(PendingIntent.getBroadcast(context, 0, removed, PendingIntent.FLAG_IMMUTABLE))
    // Shown at once: from Android 12 on the notice may otherwise come ten seconds later, and the app waits for it.
    if (Build.VERSION.SDK_INT >= 31) notice.setForegroundServiceBehavior(Notification.FOREGROUND_SERVICE_IMMEDIATE)
    return notice.build()
  }

  fun showsService(context: Context): Boolean {
    val manager = manager(context)
    return allowed(context) && manager.activeNotifications.any { it.id == SERVICE_ID }
  }

  /** Whether the driver lets the app show the service's notice. */
  fun allowed(context: Context): Boolean {
    val manager = manager(context)
    if (!manager.areNotificationsEnabled()) return false
    if (Build.VERSION.SDK_INT < 26) return true
    return manager.getNotificationChannel(SERVICE_CHANNEL)?.importance != NotificationManager.IMPORTANCE_NONE
  }

  fun tell(context: Context, subject: String, texts: Map<String, String>, reason: Reason) {
    val title = texts["title"].orEmpty()
    openChannel(context, INTERRUPTION_CHANNEL, texts["channel"] ?: title, NotificationManager.IMPORTANCE_HIGH)
    val notice = builder(context, INTERRUPTION_CHANNEL, title, texts[reason.id].orEmpty())
      .setCategory(Notification.CATEGORY_ERROR)
      .setOnlyAlertOnce(true)
      .setAutoCancel(true)
      .setShowWhen(true)
      // Shown in full on a locked phone, too, since it names nobody.
      .setVisibility(Notification.VISIBILITY_PUBLIC)
    manager(context).notify(subject, INTERRUPTION_ID, notice.build())
  }

  fun withdraw(context: Context, subject: String) = manager(context).cancel(subject, INTERRUPTION_ID)

  private fun builder(context: Context, channel: String, title: String, body: String): Notification.Builder {
    @Suppress("DEPRECATION")
    val builder = if (Build.VERSION.SDK_INT >= 26) Notification.Builder(context, channel) else Notification.Builder(context)
    val open = context.packageManager.getLaunchIntentForPackage(context.packageName)
    if (open != null) builder.setContentIntent(PendingIntent.getActivity(context, 0, open, PendingIntent.FLAG_IMMUTABLE))
    val color = resource(context, "notification_icon_color", "color")
    if (color != 0) builder.setColor(context.getColor(color))
    return builder
      .setContentTitle(title)
      .setContentText(body)
      .setStyle(Notification.BigTextStyle().bigText(body))
      .setSmallIcon(resource(context, "notification_icon", "drawable").takeIf { it != 0 } ?: context.applicationInfo.icon)
  }

  /** Finds the app's icon and colour by name, since this library is built before the app. */
  private fun resource(context: Context, name: String, type: String) =
    context.resources.getIdentifier(name, type, context.packageName)

  /** Makes the channel. If the channel exists, Android changes only its name. */
  private fun openChannel(context: Context, id: String, name: String, importance: Int) {
    if (Build.VERSION.SDK_INT < 26) return
    val channel = NotificationChannel(id, name, importance)
    // A driver may miss the sound beside a running engine.
    if (id == INTERRUPTION_CHANNEL) channel.enableVibration(true)
    manager(context).createNotificationChannel(channel)
  }

  private fun manager(context: Context) = context.service<NotificationManager>()
}
