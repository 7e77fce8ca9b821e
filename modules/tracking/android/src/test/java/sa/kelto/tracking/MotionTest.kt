package sa.kelto.tracking

import android.app.Application
import android.hardware.Sensor
import android.hardware.SensorManager
import android.hardware.SystemSensorManager
import android.hardware.TriggerEventListener
import android.location.Location
import android.location.LocationManager
import android.os.Looper
import android.os.SystemClock
import org.junit.Assert.assertEquals
import org.junit.Test
import org.junit.runner.RunWith
import org.robolectric.RobolectricTestRunner
import org.robolectric.RuntimeEnvironment
import org.robolectric.Shadows.shadowOf
import org.robolectric.annotation.Config
import org.robolectric.annotation.Implementation
import org.robolectric.annotation.Implements
import org.robolectric.shadow.api.Shadow
import org.robolectric.shadows.ShadowPowerManager
import org.robolectric.shadows.ShadowSensor
import org.robolectric.shadows.ShadowSensorManager

/** The motion sensors and what depends on them, on Android's own code. */
@RunWith(RobolectricTestRunner::class)
@Config(sdk = [24, 35], manifest = Config.NONE, shadows = [OneShotSensors::class])
class MotionTest {
  private val app: Application = RuntimeEnvironment.getApplication()
  private val sensors = app.service<SensorManager>()
  private val places = shadowOf(app.service<LocationManager>())
  private var way = 0.0

  private fun addSensor(type: Int, wakes: Boolean) =
    shadowOf(sensors).addSensor(ShadowSensor.newInstance(type).also { shadowOf(it).setWakeUpFlag(wakes) })

  private fun fireSensor() = Shadow.extract<OneShotSensors>(sensors).fire()

  private fun pass(minutes: Int, speed: Double = 0.0) = repeat(12 * minutes) {
    SystemClock.sleep(5000)
    way += 5 * speed
    val place = Location(LocationManager.GPS_PROVIDER)
    place.latitude = 24.7 + way / 111_195
    place.accuracy = 5f
    place.speed = speed.toFloat()
    place.elapsedRealtimeNanos = SystemClock.elapsedRealtimeNanos()
    places.simulateLocation(place)
    shadowOf(Looper.getMainLooper()).idle()
  }

  @Test
  fun `JavaScript gets readings at the rate it asked for, however many come`() {
    for ((everyMs, expected) in listOf(5.0 to 25, 20.0 to 25, 16.7 to 20, 38.6 to 26, 41.6 to 25)) {
      val pace = Pace(intervalMs = 40)
      val given = generateSequence(0.0) { it + everyMs }.takeWhile { it < 1000 }.count { pace.takes((it * 1e6).toLong()) }
      assertEquals("every $everyMs ms", expected, given)
    }
  }

  @Test
  fun `of two sensors of a kind the one that wakes the phone counts`() {
    assertEquals("gps_only", MotionWake(app) {}.kind)
    for (wakes in listOf(false, true)) addSensor(Sensor.TYPE_MOTION_DETECT, wakes)
    assertEquals("motion_detect", MotionWake(app) {}.kind)
  }

  @Test
  fun `a parked truck lets the processor sleep until it moves`() {
    places.setProviderEnabled(LocationManager.GPS_PROVIDER, true)
    addSensor(Sensor.TYPE_SIGNIFICANT_MOTION, wakes = true)
    val options = mapOf(
      "timeIntervalMs" to 5000, "tarvoAdaptiveDuty" to true, "tarvoParkedIntervalMs" to 30_000,
      "notice" to mapOf("notificationTitle" to "", "notificationBody" to ""),
    )
    val recorder = Recorder(app, RecordingOptions.of("positions", options), replacesOther = false)
    Awake.recording(app, true)
    Awake.listening(app, true)
    val lock = ShadowPowerManager.getLatestWakeLock()
    val held = mutableListOf<Boolean>()
    for (moves in listOf({ pass(minutes = 1, speed = 12.0) }, ::fireSensor)) {
      pass(minutes = 3)
      held += lock.isHeld
      moves()
      held += lock.isHeld
    }
    recorder.stop(isLast = true)
    Awake.recording(app, false)
    assertEquals(listOf(false, true, false, true, false), held + lock.isHeld)
  }
}

/** Sensors that fire once, which Robolectric lacks. */
@Implements(SystemSensorManager::class, isInAndroidSdk = false)
class OneShotSensors : ShadowSensorManager() {
  private val waiting = mutableSetOf<TriggerEventListener>()

  @Implementation
  fun requestTriggerSensorImpl(listener: TriggerEventListener, @Suppress("UNUSED_PARAMETER") sensor: Sensor) = waiting.add(listener)

  @Implementation
  fun cancelTriggerSensorImpl(listener: TriggerEventListener, sensor: Sensor?, disable: Boolean) = waiting.remove(listener)

  fun fire() = waiting.toList().also { waiting.clear() }.forEach { it.onTrigger(null) }
}
