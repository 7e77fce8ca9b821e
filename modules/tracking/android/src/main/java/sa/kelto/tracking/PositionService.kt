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

/**
 * Records positions and shows a notice meanwhile, since Android lets only such a foreground service go on while the app
 * is out of sight.
 */
class PositionService : Service() {
  private var options: RecordingOptions? = null
  private var recorder: Recorder? = null
  private var isForeground = false

  /**
   * Tells the recorder when the phone is in deep sleep, since Android then gives no new positions. It is registered in
   * code, since Android doesn't tell receivers in the manifest.
   */
  private val deepSleepReceiver = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) {
      recorder?.phoneSleeps = context.service<PowerManager>().isDeviceIdleMode
    }
  }

  override fun onCreate() {
    registerReceiver(deepSleepReceiver, IntentFilter(PowerManager.ACTION_DEVICE_IDLE_MODE_CHANGED))
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    val options = intent?.getStringExtra(OPTIONS)?.let(::RecordingOptions)
    // Without options, this is a service that Android has killed and revived. It ends and the driver is told, since
    // only the app may start recording anew.
    if (options == null || !showNotice(options)) {
      end(if (options == null) "Android had killed the app" else "refused")
      return START_NOT_STICKY
    }
    val former = recorder
    former?.stop(isLast = false)
    recorder = Recorder(this, options, replacesOther = former != null)
    // Set only once the recorder exists, since JavaScript asks what is recorded as soon as `running` is set.
    running = this
    Awake.recording(this, true)
    return START_STICKY
  }

  /**
   * Ends recording when the driver swipes the app away. Android calls this also when a browser page is closed that the
   * app has opened, after which recording goes on.
   */
  override fun onTaskRemoved(rootIntent: Intent?) {
    val closed = rootIntent?.component
    if (closed == null || closed == packageManager.getLaunchIntentForPackage(packageName)?.component) {
      end("the app was swiped away")
    }
  }

  override fun onDestroy() {
    unregisterReceiver(deepSleepReceiver)
    recorder?.stop(isLast = true)
    recorder = null
    Awake.recording(this, false)
    // A notice that was put back after Android had taken it away would otherwise stay for good.
    service<NotificationManager>().cancel(Notices.SERVICE_ID)
    if (running !== this) return
    running = null
    // If recording was still wanted, Android has ended the service by itself, for instance because the driver
    // restricted the app. The watchdog looks at once, since a restricted app's alarms don't ring.
    if (isOn) end("Android ended the service")
  }

  override fun onBind(intent: Intent?): IBinder? = null

  /**
   * Makes this a foreground service with its notice. False when Android refuses, because the permission has gone or the
   * app was no longer in front.
   */
  private fun showNotice(options: RecordingOptions): Boolean {
    this.options = options
    if (isForeground && !Watcher.inFront) {
      // Only renews the notice: after a second `startForeground` out of sight, Android 11 would give no more positions.
      postNotice()
      return true
    }
    val notice = Notices.ofService(this, options.title, options.body)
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

  private fun postNotice() {
    val options = options ?: return
    val notice = Notices.ofService(this, options.title, options.body)
    service<NotificationManager>().notify(Notices.SERVICE_ID, notice)
  }

  private fun end(reason: String) {
    warn("Recording ends: $reason")
    // Cleared first, or the watchdog would find the service running.
    task = null
    // The driver is told before the service stops, since Android may then kill an app that was swiped away.
    Watcher.inspect(this)
    stopSelf()
  }

  companion object {
    private const val OPTIONS = "options"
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

    /** What `DutyRequest` has decided; null unless the phone itself decides how often to record. */
    fun dutyRequest(): Map<String, Any?>? = running?.recorder?.dutyRequest?.toMap()

    /**
     * Starts an ordinary service, which then makes itself a foreground service. If it were started as a foreground
     * service and then refused, Android would kill the app.
     */
    fun start(context: Context, options: RecordingOptions) {
      task = options.task
      try {
        context.startService(Intent(context, PositionService::class.java).putExtra(OPTIONS, options.text))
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

    /** Makes the service a foreground service again, since it stops being one when the driver restricts the app. */
    fun cameToFront() {
      running?.run { options?.let(::showNotice) }
    }

    fun putNoticeBack() {
      if (isOn) running?.postNotice()
    }

    /**
     * Whether the notice shows. One that is missing is put back and gets 0.3 s to show, no more, since the main thread
     * may be waiting.
     */
    fun noticeShows(context: Context): Boolean {
      repeat(3) {
        findNotice(context)?.let { return it }
        Thread.sleep(100)
      }
      return Notices.showsService(context)
    }

    /**
     * Answers whether the notice shows. One that is missing is put back and gets five seconds to show, since a busy
     * phone needs them and the answer no ends the shift's recording. The thread that asks isn't blocked meanwhile.
     */
    fun awaitNotice(context: Context, lookAgainMs: Long = 160, answer: (Boolean) -> Unit) {
      // An error counts as a no: JavaScript asks again after a no while recording starts, but gives up after an error.
      val found = try {
        findNotice(context)
      } catch (_: RuntimeException) {
        false
      }
      if (found != null || lookAgainMs > LAST_LOOK_MS) return answer(found ?: false)
      Handler(checkNotNull(Looper.myLooper())).postDelayed({ awaitNotice(context, 2 * lookAgainMs, answer) }, lookAgainMs)
    }

    /** Whether the notice shows; null if it was missing and has been put back, which takes Android a moment. */
    private fun findNotice(context: Context): Boolean? = when {
      running == null || !isOn -> false
      Notices.showsService(context) -> true
      !Notices.allowed(context) -> false
      else -> null.also { putNoticeBack() }
    }
  }
}
