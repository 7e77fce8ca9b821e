package sa.kelto.tracking

import android.os.Handler
import android.os.Looper
import android.os.SystemClock

/**
 * Timers for JavaScript, whose own ones stand still on some phones while the screen is off. They don't keep the phone
 * awake: one that ends during deep sleep rings with the next position. Everything here runs on the main thread.
 */
object Sleeps {
  private class Sleep(val until: Long, val ring: () -> Unit)

  private val main by lazy { Handler(Looper.getMainLooper()) }
  private val sleeps = mutableListOf<Sleep>()

  fun start(ms: Long, ring: () -> Unit) {
    val sleep = Sleep(SystemClock.elapsedRealtime() + ms, ring)
    sleeps += sleep
    main.postDelayed({ end(sleep) }, ms)
  }

  /** Rings every timer whose time is over, since Android's handlers don't count the time in deep sleep. */
  fun catchUp() {
    val now = SystemClock.elapsedRealtime()
    sleeps.filter { it.until <= now }.forEach(::end)
  }

  private fun end(sleep: Sleep) {
    if (sleeps.remove(sleep)) sleep.ring()
  }
}
