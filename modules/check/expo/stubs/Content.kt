package androidx.core.content

import android.content.Context
import android.content.SharedPreferences

object ContextCompat {
  @JvmStatic
  fun checkSelfPermission(context: Context, permission: String) = context.checkSelfPermission(permission)
}

inline fun SharedPreferences.edit(commit: Boolean = false, action: SharedPreferences.Editor.() -> Unit) {
  val editor = edit().apply(action)
  if (commit) editor.commit() else editor.apply()
}
