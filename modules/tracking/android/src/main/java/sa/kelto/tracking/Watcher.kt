package sa.kelto.tracking

import android.app.AlarmManager
import android.app.NotificationManager
import android.app.PendingIntent
import android.content.Context
import android.content.Intent
import android.os.Build
import android.os.Handler
import android.os.Looper
import android.os.SystemClock

/**
 * Lets the watchdog's rules act on the phone, one step at a time: it reads the state, changes and stores it, tells the
 * driver and sets the next alarm.
 */
object Watcher {
  /**
   * How long a notice waits while the app is in front, since JavaScript may be starting the recording again, which
   * takes up to 12 s.
   */
  private const val REPAIR_MS = 20_000L

  private val main by lazy { Handler(Looper.getMainLooper()) }

  /** The drivers whose notice waits because the app is in front. */
  private val waiting = mutableSetOf<String>()

  @Volatile
  var inFront = false
    private set

  /** When JavaScript last worked through a batch of positions, by elapsed time. */
  @Volatile
  private var aliveAt = 0L

  @Volatile
  var onInterruption: (() -> Unit)? = null

  fun alive() {
    aliveAt = SystemClock.elapsedRealtime()
  }

  fun inspect(context: Context) = step(context) { inspect(it) }

  /** Shows the notices again that an update of the app has taken away. */
  fun updated(context: Context) = step(context) { shown(watches.keys, boot = null).inspect(it) }

  fun read(context: Context): Watchdog = watchdogOf(preferences(context).getString(KEY, null))

  fun phone(context: Context) = phoneState(context, aliveAt)

  /**
   * Changes the watchdog's state. Returns false if the phone couldn't store it, so that it is lost with the process.
   */
  @Synchronized
  fun step(context: Context, change: Watchdog.(PhoneState) -> Watchdog): Boolean {
    val before = read(context)
    val phone = phone(context)
    val after = before.change(phone)
    val kept = after == before || save(context, after)
    show(context, before, after)
    setAlarm(context, after.nextLook(phone))
    val news = after.interruptions - before.interruptions.toSet()
    for (interruption in news) warn("Recording is interrupted: ${interruption.reason.id}")
    if (news.isNotEmpty()) onInterruption?.invoke()
    return kept
  }

  @Synchronized
  fun cameToFront(context: Context) {
    inFront = true
    PositionService.cameToFront()
    step(context) { seen(it) }
  }

  /** The app has gone out of sight. Notices that wait are shown at once, since Android may soon freeze the process. */
  @Synchronized
  fun wentOutOfSight(context: Context) {
    inFront = false
    inspect(context)
    tellWaiting(context)
  }

  @Synchronized
  private fun tellWaiting(context: Context) {
    if (waiting.isEmpty()) return
    val watchdog = read(context)
    for (subject in waiting) {
      val watch = watchdog.watches[subject] ?: continue
      val reason = watch.reason ?: continue
      // If notifications are on again, the driver is told that the service stopped, since only that is still true.
      val isOver = reason == Reason.NOTIFICATIONS && Notices.allowed(context)
      Notices.tell(context, subject, watch.texts, if (isOver) Reason.SERVICE else reason)
    }
    save(context, watchdog.shown(waiting, bootCount(context)))
    waiting.clear()
  }

  private fun show(context: Context, before: Watchdog, after: Watchdog) {
    for ((subject, watch) in before.watches) {
      if (watch.reason == null || after.watches[subject]?.reason != null) continue
      waiting -= subject
      Notices.withdraw(context, subject)
    }
    val boot = bootCount(context)
    val news = after.watches.filter { (subject, watch) ->
      watch.reason != null && watch.shownIn != boot && subject !in waiting
    }
    // What can't be shown now is told once notifications are on again.
    if (news.isEmpty() || !context.service<NotificationManager>().areNotificationsEnabled()) return
    waiting += news.keys
    val app = context.applicationContext
    if (inFront) main.postDelayed({ tellUnlessRepaired(app) }, REPAIR_MS) else tellWaiting(app)
  }

  private fun tellUnlessRepaired(context: Context) {
    inspect(context)
    tellWaiting(context)
  }

  private fun setAlarm(context: Context, at: Long?) {
    val alarms = context.service<AlarmManager>()
    val flags = PendingIntent.FLAG_UPDATE_CURRENT or PendingIntent.FLAG_IMMUTABLE
    val look = PendingIntent.getBroadcast(context, 0, Intent(context, WatchdogReceiver::class.java), flags)
    if (at == null) return alarms.cancel(look)
    val exact = Build.VERSION.SDK_INT < 31 || alarms.canScheduleExactAlarms()
    if (exact) alarms.setExactAndAllowWhileIdle(AlarmManager.ELAPSED_REALTIME_WAKEUP, at, look)
    else alarms.setAndAllowWhileIdle(AlarmManager.ELAPSED_REALTIME_WAKEUP, at, look)
  }

  private fun save(context: Context, watchdog: Watchdog) =
    preferences(context).edit().putString(KEY, watchdog.toText()).commit()

  private const val KEY = "watchdog"
}
