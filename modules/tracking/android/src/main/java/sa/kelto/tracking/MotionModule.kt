package sa.kelto.tracking

import android.content.Context
import android.hardware.Sensor
import android.hardware.SensorEvent
import android.hardware.SensorEventListener
import android.hardware.SensorManager
import android.os.Handler
import android.os.HandlerThread
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

private val SENSORS = mapOf(
  "accelerometer" to Sensor.TYPE_ACCELEROMETER,
  "gyroscope" to Sensor.TYPE_GYROSCOPE,
  "linearAcceleration" to Sensor.TYPE_LINEAR_ACCELERATION,
)

/**
 * Listens to the motion sensors, also while the app is out of sight, since a crash may happen with a map in front or
 * the screen off.
 */
class MotionModule : Module() {
  private val context: Context by lazy { checkNotNull(appContext.reactContext).applicationContext }
  private val manager by lazy { context.service<SensorManager>() }
  private val thread = HandlerThread("tracking:motion").apply { start() }
  private val listeners = mutableMapOf<String, SensorEventListener>()

  override fun definition() = ModuleDefinition {
    Name("TarvoMotion")
    Events("onMotion")

    OnDestroy {
      listeners.keys.toList().forEach(::stop)
      thread.quitSafely()
    }

    AsyncFunction("hasSensor") { source: String -> sensor(source) != null }
    AsyncFunction("listen") { source: String, intervalMs: Int -> listen(source, intervalMs) }
    AsyncFunction("stop") { source: String -> stop(source) }
  }

  private fun sensor(source: String): Sensor? = SENSORS[source]?.let(manager::getDefaultSensor)

  @Synchronized
  private fun listen(source: String, intervalMs: Int) {
    stop(source)
    val listener = Listener(source, Pace(intervalMs))
    if (!manager.registerListener(listener, sensor(source) ?: return, intervalMs * 1000, Handler(thread.looper))) return
    listeners[source] = listener
    Awake.listening(context, true)
  }

  @Synchronized
  private fun stop(source: String) {
    listeners.remove(source)?.let(manager::unregisterListener)
    Awake.listening(context, listeners.isNotEmpty())
  }

  private inner class Listener(private val source: String, private val pace: Pace) : SensorEventListener {
    override fun onSensorChanged(event: SensorEvent) {
      if (!pace.takes(event.timestamp)) return
      val (x, y, z) = event.values.map(Float::toDouble)
      sendEvent("onMotion", mapOf("source" to source, "x" to x, "y" to y, "z" to z, "timestamp" to event.timestamp / 1e9))
    }

    override fun onAccuracyChanged(sensor: Sensor?, accuracy: Int) = Unit
  }
}

/**
 * Lets through only as many sensor readings as were asked for. Android gives every app as many as the most demanding
 * one wants, up to 200 a second beside a navigation app, and each further reading may make a knock look like a crash.
 */
class Pace(intervalMs: Int) {
  /** The least time between two readings, a tenth less than was asked for, since a sensor is never quite on time. */
  private val leastNs = intervalMs * 900_000L
  private var last: Long? = null

  fun takes(at: Long): Boolean {
    if (last.let { it != null && at - it in 0 until leastNs }) return false
    last = at
    return true
  }
}
