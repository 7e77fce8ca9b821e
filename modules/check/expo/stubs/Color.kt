package androidx.core.graphics

import android.graphics.Color

fun String.toColorInt() = Color.parseColor(this)
