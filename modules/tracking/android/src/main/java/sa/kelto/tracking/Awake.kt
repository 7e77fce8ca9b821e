package sa.kelto.tracking

import android.annotation.SuppressLint
import android.content.Context
import android.os.PowerManager

/**
 * Keeps the processor awake while positions are recorded and JavaScript listens to the motion sensors: they are silent
 * on a sleeping phone, and a crash would go unnoticed.
 */
object Awake {
  private var lock: PowerManager.WakeLock? = null
  private var recording = false
  private var listening = false

  @Synchronized
  fun recording(context: Context, on: Boolean) {
    recording = on
    apply(context)
  }

  @Synchronized
  fun listening(context: Context, on: Boolean) {
    listening = on
    apply(context)
  }

  // It ends with the shift, or with the process.
  @SuppressLint("WakelockTimeout")
  private fun apply(context: Context) {
    val needed = recording && listening
    if (needed == (lock != null)) return
    lock?.release()
    lock = if (!needed) null else context.service<PowerManager>()
      .newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "tracking:motion")
      .also { it.acquire() }
  }
}
