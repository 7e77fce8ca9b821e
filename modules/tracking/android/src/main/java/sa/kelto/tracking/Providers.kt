package sa.kelto.tracking

import android.location.Location
import android.location.LocationListener
import android.location.LocationManager
import android.os.Build
import android.os.Bundle
import android.os.Looper

/** Who gives positions on every phone, also without Google's services. */
val PROVIDERS = listOf(LocationManager.GPS_PROVIDER, LocationManager.NETWORK_PROVIDER)

/** Up to Android 10 the interface has no methods of its own: all must be here. */
abstract class ProviderListener : LocationListener {
  override fun onProviderEnabled(provider: String) = Unit

  override fun onProviderDisabled(provider: String) = Unit

  @Deprecated("Only older phones call it")
  override fun onStatusChanged(provider: String?, status: Int, extras: Bundle?) = Unit
}

/**
 * Android judges each provider by itself: a phone may lack one, or refuse it without a precise position. A request takes
 * the place of the listener's earlier one, which stays where it is refused.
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
