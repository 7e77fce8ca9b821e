@file:Suppress("UNUSED_PARAMETER")

package androidx.tracing

/** Nobody measures the tests. */
object Trace {
  @JvmStatic
  fun beginSection(label: String) = Unit

  @JvmStatic
  fun endSection() = Unit

  @JvmStatic
  fun beginAsyncSection(name: String, cookie: Int) = Unit

  @JvmStatic
  fun endAsyncSection(name: String, cookie: Int) = Unit
}

inline fun <Result> trace(label: String, block: () -> Result) = block()
