package sa.kelto.tracking

import android.Manifest.permission
import android.app.ActivityManager
import android.app.usage.UsageStatsManager
import android.content.Context
import android.content.SharedPreferences
import android.content.pm.PackageManager
import android.location.LocationManager
import android.os.BatteryManager
import android.os.Build
import android.os.PowerManager
import android.os.SystemClock
import android.provider.Settings

fun moment() = Moment(System.currentTimeMillis(), SystemClock.elapsedRealtime())

inline fun <reified Service> Context.service(): Service = checkNotNull(getSystemService(Service::class.java))

/** Where the module keeps what must outlive the process. */
fun preferences(context: Context): SharedPreferences = context.getSharedPreferences("tracking", Context.MODE_PRIVATE)

fun phoneState(context: Context, aliveAt: Long) = PhoneState(
  now = moment(),
  boot = bootCount(context),
  location = locationAccess(context),
  backgroundLocation = Build.VERSION.SDK_INT < 29 || has(context, permission.ACCESS_BACKGROUND_LOCATION),
  notifications = Notices.allowed(context),
  locationOn = isLocationOn(context),
  restricted = Build.VERSION.SDK_INT >= 28 && activities(context).isBackgroundRestricted,
  serviceRuns = PositionService.isOn,
  noticeShows = PositionService.noticeShows(context),
  aliveAt = aliveAt,
  fixesDueSince = PositionService.fixesDueSince,
).let { if (!it.locationOn && isOffWithScreen(context)) it.copy(locationOn = true, restricted = true) else it }

/**
 * Whether the battery saver has switched location off together with the screen, as it may up to Android 11. A driver who
 * is told that location is off would find it on when he looks.
 */
private fun isOffWithScreen(context: Context): Boolean {
  val power = context.service<PowerManager>()
  if (Build.VERSION.SDK_INT < 28 || power.isInteractive) return false
  return power.locationPowerSaveMode == PowerManager.LOCATION_MODE_ALL_DISABLED_WHEN_SCREEN_OFF
}

fun bootCount(context: Context) = Settings.Global.getInt(context.contentResolver, Settings.Global.BOOT_COUNT, 0)

fun locationAccess(context: Context) = when {
  has(context, permission.ACCESS_FINE_LOCATION) -> LocationAccess.PRECISE
  has(context, permission.ACCESS_COARSE_LOCATION) -> LocationAccess.APPROXIMATE
  else -> LocationAccess.NONE
}

/** The battery's level and whether it is charging; null for what a phone doesn't tell. */
fun batteryState(context: Context): Map<String, Any?> {
  val battery = context.service<BatteryManager>()
  val level = battery.getIntProperty(BatteryManager.BATTERY_PROPERTY_CAPACITY)
  return mapOf("batteryPct" to level.takeIf { it in 0..100 }, "charging" to battery.isCharging)
}

/**
 * The settings that decide whether Android lets the app work out of sight. What an older phone doesn't know is left
 * out, since null would read as an answer.
 */
fun backgroundSettings(context: Context): Map<String, Any?> {
  val power = context.service<PowerManager>()
  val settings = mutableMapOf<String, Any?>(
    "appBuild" to appBuild(context),
    "batteryExempt" to power.isIgnoringBatteryOptimizations(context.packageName),
    "powerSaveMode" to power.isPowerSaveMode,
    "manufacturer" to Build.MANUFACTURER,
    "brand" to Build.BRAND,
  )
  if (Build.VERSION.SDK_INT >= 28) {
    settings["backgroundRestricted"] = activities(context).isBackgroundRestricted
    settings["locationPowerSaveMode"] = power.locationPowerSaveMode
    context.getSystemService(UsageStatsManager::class.java)?.let { settings["standbyBucket"] = it.appStandbyBucket }
  }
  return settings
}

private fun appBuild(context: Context): Long {
  val app = context.packageManager.getPackageInfo(context.packageName, 0)
  @Suppress("DEPRECATION")
  return if (Build.VERSION.SDK_INT >= 28) app.longVersionCode else app.versionCode.toLong()
}

fun isLocationOn(context: Context): Boolean {
  val manager = context.service<LocationManager>()
  if (Build.VERSION.SDK_INT >= 28) return manager.isLocationEnabled
  return PROVIDERS.any(manager::isProviderEnabled)
}

private fun activities(context: Context) = context.service<ActivityManager>()

private fun has(context: Context, permission: String) =
  context.checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED
