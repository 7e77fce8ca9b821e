package sa.kelto.tracking

import android.util.Log

/** For `adb logcat -s tracking`: why recording was refused, ended or interrupted. Never who is recorded, nor where. */
fun warn(reason: String) {
  Log.w("tracking", reason)
}
