package sa.kelto.tracking

import android.content.Context
import android.annotation.SuppressLint
import android.content.ActivityNotFoundException
import android.content.Intent
import android.hardware.Sensor
import android.hardware.SensorManager
import android.net.Uri
import android.provider.Settings
import android.view.WindowManager
import expo.modules.kotlin.Promise
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

private const val GRAVITY = 9.80665

/** The watchdog over tracking, and what only Android itself can tell or show. */
class SensorRangeModule : Module() {
  private val context: Context get() = checkNotNull(appContext.reactContext) { "The app is closing" }
  private val ownPackage get() = Uri.fromParts("package", context.packageName, null)

  private val tell = { sendEvent("onTrackingInterrupted") }

  // Expo runs the asynchronous functions of all modules one after another: a clear never overtakes an arm.
  override fun definition() = ModuleDefinition {
    Name("TarvoSensorRange")
    Events("onTrackingInterrupted")

    OnCreate { Watcher.onInterruption = tell }
    // Only if the listener is still this module's own: after a reload the next module may already have set another.
    OnDestroy { if (Watcher.onInterruption === tell) Watcher.onInterruption = null }
    OnActivityEntersForeground { Watcher.cameToFront(context) }
    OnActivityEntersBackground { Watcher.wentOutOfSight(context) }

    AsyncFunction("hasTripServiceNotice") { task: String, promise: Promise ->
      if (PositionService.task == task) PositionService.awaitNotice(context) { promise.resolve(it) }
      else promise.resolve(false)
    }
    Function("batteryState") { batteryState(context) }
    Function("backgroundSettings") { backgroundSettings(context) }
    AsyncFunction("accelerometerMaxG") {
      val sensor = context.service<SensorManager>().getDefaultSensor(Sensor.TYPE_ACCELEROMETER)
      sensor?.let { it.maximumRange / GRAVITY }
    }

    AsyncFunction("requestBatteryExemption") { requestBatteryExemption() }
    AsyncFunction("openBatterySettings") { open(Intent(Settings.ACTION_IGNORE_BATTERY_OPTIMIZATION_SETTINGS)) }
    AsyncFunction("openPowerSettings") { screen: String ->
      when (screen) {
        "batterySaver" -> open(Intent(Settings.ACTION_BATTERY_SAVER_SETTINGS))
        "appBattery" -> open(Intent("android.settings.VIEW_ADVANCED_POWER_USAGE_DETAIL", ownPackage)) ||
          open(Intent(Settings.ACTION_APPLICATION_DETAILS_SETTINGS, ownPackage))
        else -> false
      }
    }
    AsyncFunction("keepScreenOn") { on: Boolean -> keepScreenOn(on) }
    AsyncFunction("openDialer") { link: String ->
      link.startsWith("tel:") && open(Intent(Intent.ACTION_DIAL, Uri.parse(link)))
    }

    AsyncFunction("armWatchdog") {
      subject: String, consentId: String, expiresAt: Long, tripId: String?, dutyId: String?, _: String,
      texts: Map<String, String>,
      ->
      keep { arm(subject, consentId, expiresAt, tripId, dutyId, texts, it) }
    }
    AsyncFunction("inspectWatchdog") { subject: String -> keep { inspect(subject, it) } }
    AsyncFunction("clearWatchdog") { subject: String? -> keep { clear(subject, it) } }
    AsyncFunction("suspendWatchdog") { subject: String -> keep { suspend(subject, it) } }
    AsyncFunction("clearOrphanedWatchdog") { keep { clearOrphaned() } }
    AsyncFunction("retryEndedWatchdog") { subject: String, dutyId: String?, consentId: String? ->
      keep { clearEnded(subject, dutyId, consentId) }
    }
    AsyncFunction("purgeWatchdogEvents") { subject: String -> keep { purge(subject) } }
    AsyncFunction("acknowledgeInterruption") { subject: String, id: String -> keep { acknowledge(subject, id) } }

    AsyncFunction("watchdogNeedsForegroundAfterReboot") { subject: String, consentId: String ->
      Watcher.read(context).needsForeground(subject, consentId, Watcher.phone(context))
    }
    AsyncFunction("currentWatchdogReason") { subject: String, dutyId: String ->
      Watcher.read(context).watches[subject]?.takeIf { it.dutyId == dutyId }?.reason?.id
    }
    AsyncFunction("readInterruption") { subject: String ->
      Watcher.read(context).interruptions.find { it.subject == subject }?.toMap()
    }
    AsyncFunction("watchdogFix") { _: String, _: Double -> Watcher.alive() }
  }

  /** Changes the watchdog. Fails if the change couldn't be stored, since it would be lost with the process. */
  private fun keep(step: Watchdog.(PhoneState) -> Watchdog) =
    check(Watcher.step(context, step)) { "The phone's storage is full" }

  // Lint warns of this request, which is only for apps whose main purpose needs it. This app's does: a shift's
  // recording ends when Android stops the app.
  @SuppressLint("BatteryLife")
  private fun requestBatteryExemption(): Boolean {
    if (backgroundSettings(context)["batteryExempt"] == true) return false
    return open(Intent(Settings.ACTION_REQUEST_IGNORE_BATTERY_OPTIMIZATIONS, ownPackage))
  }

  /** Opens a settings screen; false if the phone has none. Since Android 11 an app can find that out only by trying. */
  private fun open(screen: Intent): Boolean = try {
    (appContext.currentActivity ?: context.also { screen.addFlags(Intent.FLAG_ACTIVITY_NEW_TASK) }).startActivity(screen)
    true
  } catch (_: ActivityNotFoundException) {
    false
  } catch (_: SecurityException) {
    false
  }

  private fun keepScreenOn(on: Boolean): Boolean {
    val activity = appContext.currentActivity ?: return false
    activity.runOnUiThread {
      val window = activity.window
      if (on) window.addFlags(WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON)
      else window.clearFlags(WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON)
    }
    return true
  }
}
