package sa.kelto.tracking

import android.util.Log

/**
 * Logs why recording was refused, ended or interrupted, for `adb logcat -s tracking`; never who is recorded, nor where.
 */
fun warn(reason: String) {
  Log.w("tracking", reason)
}
