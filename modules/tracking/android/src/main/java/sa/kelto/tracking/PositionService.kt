package sa.kelto.tracking

import android.app.NotificationManager
import android.app.Service
import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.content.pm.ServiceInfo
import android.os.Build
import android.os.Handler
import android.os.IBinder
import android.os.Looper
import android.os.PowerManager

/** Records positions with a notice that shows, so that Android lets it go on while the app is out of sight. */
class PositionService : Service() {
  private var order: Order? = null
  private var recorder: Recorder? = null
  private var isForeground = false

  /**
   * Tells the recorder when the phone is in deep sleep, since Android then gives no new positions. Android tells this
   * only to a receiver made in code, not to one in the manifest.
   */
  private val sleep = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) {
      recorder?.asleep = context.service<PowerManager>().isDeviceIdleMode
    }
  }

  override fun onCreate() {
    registerReceiver(sleep, IntentFilter(PowerManager.ACTION_DEVICE_IDLE_MODE_CHANGED))
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    val order = intent?.getStringExtra(ORDER)?.let(::Order)
    // Without an order Android has revived a service that it had killed. That one ends and the driver is told, since
    // only the app may start recording anew.
    if (order == null || !show(order)) {
      end(if (order == null) "Android had killed the app" else "refused")
      return START_NOT_STICKY
    }
    val former = recorder
    former?.stop(isLast = false)
    recorder = Recorder(this, order, follows = former != null)
    // Set only now, since JavaScript asks what is recorded as soon as this is set.
    running = this
    Awake.recording(this, true)
    return START_STICKY
  }

  /** The app's own screen was swiped away. Android calls it for a page in the browser as well, once that is closed. */
  override fun onTaskRemoved(rootIntent: Intent?) {
    val closed = rootIntent?.component
    if (closed == null || closed == packageManager.getLaunchIntentForPackage(packageName)?.component) {
      end("the app was swiped away")
    }
  }

  override fun onDestroy() {
    unregisterReceiver(sleep)
    recorder?.stop(isLast = true)
    recorder = null
    Awake.recording(this, false)
    // A notice that was put back after Android had taken it away would otherwise stay for good.
    service<NotificationManager>().cancel(Notices.SERVICE_ID)
    if (running !== this) return
    running = null
    // Still on: Android has ended the service by itself, for instance because the driver restricted the app. The
    // watchdog looks at once, since for a restricted app no alarm rings either.
    if (isOn) end("Android ended the service")
  }

  override fun onBind(intent: Intent?): IBinder? = null

  /** False when Android refuses: the permission has gone, or the app has left too soon. */
  private fun show(order: Order): Boolean {
    this.order = order
    if (isForeground && !Watcher.inFront) {
      // Only the notice is renewed: after a second start out of sight, Android 11 would give no more positions.
      post()
      return true
    }
    val notice = Notices.ofService(this, order.title, order.body)
    isForeground = try {
      if (Build.VERSION.SDK_INT >= 29) startForeground(Notices.SERVICE_ID, notice, ServiceInfo.FOREGROUND_SERVICE_TYPE_LOCATION)
      else startForeground(Notices.SERVICE_ID, notice)
      true
    } catch (error: RuntimeException) {
      if (error !is SecurityException && error !is IllegalStateException) throw error
      warn("Android refuses the service: $error")
      false
    }
    return isForeground
  }

  private fun post() {
    val order = order ?: return
    val notice = Notices.ofService(this, order.title, order.body)
    service<NotificationManager>().notify(Notices.SERVICE_ID, notice)
  }

  private fun end(reason: String) {
    warn("Recording ends: $reason")
    task = null
    stopSelf()
    Watcher.inspect(this)
  }

  companion object {
    private const val ORDER = "order"
    private const val LAST_LOOK_MS = 2560L

    @Volatile
    private var running: PositionService? = null

    /**
     * The name of the JavaScript task that the service records for, also while Android is still starting the service.
     */
    @Volatile
    var task: String? = null
      private set

    val isOn get() = task != null
    val fixesDueSince get() = running?.recorder?.fixesDueSince

    /** What the adaptive recording does; null where none runs. */
    fun dutyRequest(): Map<String, Any?>? = running?.recorder?.duty?.toMap()

    /**
     * Starts as an ordinary service that makes itself a foreground service, since Android kills the process of one that
     * was started as such and is then refused.
     */
    fun start(context: Context, order: Order) {
      task = order.task
      try {
        context.startService(Intent(context, PositionService::class.java).putExtra(ORDER, order.text))
      } catch (error: RuntimeException) {
        warn("Android refuses to start the service: $error")
        task = null
        throw error
      }
    }

    fun stop(context: Context) {
      if (isOn) warn("Recording ends: JavaScript stops it")
      task = null
      running = null
      context.stopService(Intent(context, PositionService::class.java))
    }

    /** Makes the service a foreground service again: if the driver restricted the app, Android took that right away. */
    fun cameToFront() {
      running?.run { order?.let(::show) }
    }

    fun putNoticeBack() {
      if (isOn) running?.post()
    }

    /** Whether the notice shows. Waits for a notice that was put back, but no longer than the main thread can. */
    fun noticeShows(context: Context): Boolean {
      repeat(3) {
        findNotice(context)?.let { return it }
        Thread.sleep(100)
      }
      return Notices.showsService(context)
    }

    /**
     * Gives Android five seconds to take a notice back in: a busy phone needs them, and a no ends the shift's recording.
     * The thread that asks goes on meanwhile.
     */
    fun awaitNotice(context: Context, lookAgainMs: Long = 160, answer: (Boolean) -> Unit) {
      // JavaScript asks again after a no; an error would end the recording at once.
      val found = try {
        findNotice(context)
      } catch (_: RuntimeException) {
        false
      }
      if (found != null || lookAgainMs > LAST_LOOK_MS) return answer(found ?: false)
      Handler(checkNotNull(Looper.myLooper())).postDelayed({ awaitNotice(context, 2 * lookAgainMs, answer) }, lookAgainMs)
    }

    /** Null when it wasn't there and has been put back: Android takes a moment for that. */
    private fun findNotice(context: Context): Boolean? = when {
      running == null || !isOn -> false
      Notices.showsService(context) -> true
      !Notices.allowed(context) -> false
      else -> null.also { putNoticeBack() }
    }
  }
}
