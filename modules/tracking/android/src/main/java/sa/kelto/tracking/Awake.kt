package sa.kelto.tracking

import android.annotation.SuppressLint
import android.content.Context
import android.os.PowerManager

/**
 * Keeps the processor awake while positions are recorded on the road and JavaScript listens to the motion sensors,
 * since a sleeping phone's sensors are silent and a crash would go unnoticed. A parked truck's phone may sleep.
 */
object Awake {
  private var lock: PowerManager.WakeLock? = null
  private var recording = false
  private var parked = false
  private var listening = false

  /** Each recording starts as if on the road. */
  @Synchronized
  fun recording(context: Context, on: Boolean) {
    recording = on
    parked = false
    apply(context)
  }

  @Synchronized
  fun parked(context: Context, on: Boolean) {
    parked = on
    apply(context)
  }

  @Synchronized
  fun listening(context: Context, on: Boolean) {
    listening = on
    apply(context)
  }

  // The lock has no time limit, since it ends with the shift or with the process.
  @SuppressLint("WakelockTimeout")
  private fun apply(context: Context) {
    val needed = recording && !parked && listening
    if (needed == (lock?.isHeld ?: false)) return
    if (!needed) lock?.release()
    else lock = (lock ?: newLock(context)).also { it.acquire() }
  }

  private fun newLock(context: Context) =
    context.service<PowerManager>().newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "tracking:motion")
}
