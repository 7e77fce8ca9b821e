package sa.kelto.tracking

import android.location.Location
import android.location.LocationListener
import android.location.LocationManager
import android.os.Build
import android.os.Bundle
import android.os.Looper

/** The sources of positions that phones have of their own, without Google's services. */
val PROVIDERS = listOf(LocationManager.GPS_PROVIDER, LocationManager.NETWORK_PROVIDER)

/** Implements every method of Android's listener, since up to Android 10 the interface has no default ones. */
abstract class ProviderListener : LocationListener {
  override fun onProviderEnabled(provider: String) = Unit

  override fun onProviderDisabled(provider: String) = Unit

  @Deprecated("Only older phones call it")
  override fun onStatusChanged(provider: String?, status: Int, extras: Bundle?) = Unit
}

/**
 * Asks a provider for positions. False if Android refuses because the phone lacks the provider, or the app the
 * permission that the provider needs. A request replaces the listener's earlier one, which stays if the new one is
 * refused.
 */
fun LocationManager.request(provider: String, everyMs: Long, listener: ProviderListener): Boolean = try {
  requestLocationUpdates(provider, everyMs, 0f, listener, Looper.getMainLooper())
  true
} catch (error: RuntimeException) {
  if (error !is SecurityException && error !is IllegalArgumentException) throw error
  warn("No positions from $provider: $error")
  false
}

fun Location.toFix() = Fix(
  at = elapsedRealtimeNanos / 1_000_000,
  latitude = latitude,
  longitude = longitude,
  // Android gives 0 for what it doesn't know.
  accuracy = accuracy.toDouble().takeIf { hasAccuracy() && it > 0 },
  altitude = altitude.takeIf { hasAltitude() },
  speed = speed.toDouble().takeIf { hasSpeed() },
  heading = bearing.toDouble().takeIf { hasBearing() },
  speedAccuracy = if (Build.VERSION.SDK_INT >= 26 && hasSpeedAccuracy()) speedAccuracyMetersPerSecond.toDouble() else null,
)
