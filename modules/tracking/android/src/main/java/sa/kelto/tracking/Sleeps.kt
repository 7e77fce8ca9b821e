package sa.kelto.tracking

import android.os.Handler
import android.os.Looper
import android.os.SystemClock

/**
 * Waits for JavaScript, whose own timers stand still on some phones while the screen is off. They keep no phone awake:
 * after a deep sleep an overdue one rings within seconds.
 */
class Sleeps {
  private val handler = Handler(Looper.getMainLooper())

  fun start(ms: Long, ring: () -> Unit) = wait(SystemClock.elapsedRealtime() + ms, ring)

  /** None of them rings any more. */
  fun end() = handler.removeCallbacksAndMessages(null)

  /** In steps, because Android's handlers don't count the time in deep sleep. */
  private fun wait(until: Long, ring: () -> Unit) {
    val left = until - SystemClock.elapsedRealtime()
    if (left <= 0) ring() else handler.postDelayed({ wait(until, ring) }, minOf(left, STEP_MS))
  }

  private companion object {
    const val STEP_MS = 5000L
  }
}
