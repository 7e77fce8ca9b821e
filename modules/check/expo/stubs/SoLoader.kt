@file:Suppress("UNUSED_PARAMETER")

package com.facebook.soloader

/** The libraries in C++ exist only on a phone. */
object SoLoader {
  @JvmStatic
  fun loadLibrary(name: String) = true
}
