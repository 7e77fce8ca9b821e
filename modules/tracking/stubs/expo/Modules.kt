@file:Suppress("FunctionName")

package expo.modules.kotlin.modules

import android.os.Bundle
import expo.modules.kotlin.AppContext
import expo.modules.kotlin.Promise
import expo.modules.kotlin.functions.BaseAsyncFunctionComponent

// The part of Expo's module language that the modules here are written in, with its signatures. It keeps what a module
// defines, so that a test can call it by name. Compare it with expo-modules-core when Expo is upgraded.

abstract class Module {
  lateinit var appContext: AppContext
  val sent = mutableListOf<Pair<String, Map<String, Any?>>>()

  fun sendEvent(name: String, body: Bundle? = Bundle.EMPTY) {
    sent += name to body?.keySet().orEmpty().associateWith { null }
  }

  fun sendEvent(name: String, body: Map<String, Any?>) {
    sent += name to body
  }

  abstract fun definition(): ModuleDefinitionData
}

class ModuleDefinitionData(
  val name: String,
  val functions: Map<String, (List<Any?>) -> Any?>,
  val events: Map<String, () -> Unit>,
)

inline fun Module.ModuleDefinition(crossinline block: ModuleDefinitionBuilder.() -> Unit): ModuleDefinitionData =
  ModuleDefinitionBuilder().also(block).build()

class ModuleDefinitionBuilder {
  private var name = ""
  val functions = mutableMapOf<String, (List<Any?>) -> Any?>()
  val listeners = mutableMapOf<String, () -> Unit>()

  fun build() = ModuleDefinitionData(name, functions, listeners)

  fun Name(name: String) {
    this.name = name
  }

  fun Events(vararg events: String) = Unit

  inline fun OnCreate(crossinline body: () -> Unit) = listeners.set("create") { body() }

  inline fun OnDestroy(crossinline body: () -> Unit) = listeners.set("destroy") { body() }

  inline fun OnActivityEntersForeground(crossinline body: () -> Unit) = listeners.set("foreground") { body() }

  inline fun OnActivityEntersBackground(crossinline body: () -> Unit) = listeners.set("background") { body() }

  @JvmName("FunctionWithoutArgs")
  inline fun Function(name: String, crossinline body: () -> Any?) = functions.set(name) { body() }

  @JvmName("AsyncFunctionWithoutArgs")
  inline fun AsyncFunction(name: String, crossinline body: () -> Any?) = functions.set(name) { body() }

  inline fun <reified R, reified P0> AsyncFunction(name: String, crossinline body: (p0: P0) -> R) =
    functions.set(name) { (p0) -> body(p0 as P0) }

  @JvmName("AsyncFunctionWithPromise")
  inline fun <reified R, reified P0> AsyncFunction(
    name: String,
    crossinline body: (p0: P0, p1: Promise) -> R,
  ): BaseAsyncFunctionComponent {
    functions[name] = { (p0, promise) -> body(p0 as P0, promise as Promise) }
    return BaseAsyncFunctionComponent()
  }

  inline fun <reified R, reified P0, reified P1> AsyncFunction(
    name: String,
    crossinline body: (p0: P0, p1: P1) -> R,
  ) = functions.set(name) { (p0, p1) -> body(p0 as P0, p1 as P1) }

  inline fun <reified R, reified P0, reified P1, reified P2> AsyncFunction(
    name: String,
    crossinline body: (p0: P0, p1: P1, p2: P2) -> R,
  ) = functions.set(name) { (p0, p1, p2) -> body(p0 as P0, p1 as P1, p2 as P2) }

  inline fun <
    reified R, reified P0, reified P1, reified P2, reified P3, reified P4, reified P5, reified P6,
    > AsyncFunction(
    name: String,
    crossinline body: (p0: P0, p1: P1, p2: P2, p3: P3, p4: P4, p5: P5, p6: P6) -> R,
  ) = functions.set(name) { args ->
    body(
      args[0] as P0, args[1] as P1, args[2] as P2, args[3] as P3, args[4] as P4, args[5] as P5, args[6] as P6,
    )
  }
}
