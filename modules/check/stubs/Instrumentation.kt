package androidx.test.platform.app

import android.app.Instrumentation
import android.os.Bundle

/** Robolectric keeps its instrumentation here. The original comes from a repository that the tests do without. */
object InstrumentationRegistry {
  private var instance: Instrumentation? = null

  @JvmStatic
  fun registerInstance(instrumentation: Instrumentation?, @Suppress("UNUSED_PARAMETER") arguments: Bundle?) {
    instance = instrumentation
  }

  @JvmStatic
  fun getInstrumentation(): Instrumentation = checkNotNull(instance)
}
