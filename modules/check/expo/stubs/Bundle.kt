package androidx.core.os

import android.os.Bundle
import java.io.Serializable

fun bundleOf(vararg pairs: Pair<String, Any?>) = Bundle().apply {
  for ((key, value) in pairs) putSerializable(key, value as Serializable?)
}
