package sa.kelto.tracking

import android.content.Context
import android.location.Location
import android.location.LocationManager
import android.os.Handler
import android.os.Looper

/**
 * Finds one position without Google's services. It takes one from the satellites at once, and one from the network only
 * if the satellites stay silent for some seconds. Everything here runs on the main thread.
 */
class OneFix(context: Context, private val answer: (Fix?) -> Unit) : ProviderListener() {
  private val manager = context.service<LocationManager>()
  private val main = Handler(Looper.getMainLooper())
  private var rough: Location? = null
  private var takesRough = false

  init {
    val isHeard = PROVIDERS.count { manager.request(it, 0, this) } > 0
    main.postDelayed(::takeRough, SATELLITES_MS)
    main.postDelayed({ finish(null) }, if (isHeard) LONGEST_MS else 0)
  }

  override fun onLocationChanged(location: Location) {
    if (takesRough || location.provider == LocationManager.GPS_PROVIDER) finish(location) else rough = location
  }

  private fun takeRough() {
    takesRough = true
    rough?.let(::finish)
  }

  private fun finish(location: Location?) {
    manager.removeUpdates(this)
    main.removeCallbacksAndMessages(null)
    answer(location?.toFix())
  }

  private companion object {
    const val SATELLITES_MS = 5_000L
    /** JavaScript waits no longer than this for a position. */
    const val LONGEST_MS = 15_000L
  }
}
