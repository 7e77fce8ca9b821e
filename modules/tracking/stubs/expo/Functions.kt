package expo.modules.kotlin.functions

enum class Queues { MAIN, DEFAULT }

class BaseAsyncFunctionComponent {
  fun runOnQueue(@Suppress("UNUSED_PARAMETER") queue: Queues) = this
}
