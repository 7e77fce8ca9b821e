package sa.kelto.tracking

import android.content.Context
import android.hardware.Sensor
import android.hardware.SensorManager
import android.hardware.TriggerEvent
import android.hardware.TriggerEventListener

/** The phone's own sensor for "it moves", which works while the processor sleeps. It costs next to nothing. */
class MotionWake(context: Context, private val onMotion: () -> Unit) : WakeSensor {
  private val sensors = context.service<SensorManager>()
  private val sensor = listOf(Sensor.TYPE_SIGNIFICANT_MOTION, Sensor.TYPE_MOTION_DETECT)
    .firstNotNullOfOrNull { sensors.getDefaultSensor(it, true) }
  private var waits = false

  private val listener = object : TriggerEventListener() {
    override fun onTrigger(event: TriggerEvent?) {
      waits = false
      onMotion()
    }
  }

  override val kind = when (sensor?.type) {
    Sensor.TYPE_SIGNIFICANT_MOTION -> "significant_motion"
    Sensor.TYPE_MOTION_DETECT -> "motion_detect"
    else -> "gps_only"
  }

  /** Asks Android only if the sensor isn't waiting already, since Android would refuse. */
  override fun arm(): Boolean {
    if (sensor != null && !waits) waits = sensors.requestTriggerSensor(listener, sensor)
    return waits
  }

  fun cancel() {
    if (sensor != null) sensors.cancelTriggerSensor(listener, sensor)
    waits = false
  }
}
