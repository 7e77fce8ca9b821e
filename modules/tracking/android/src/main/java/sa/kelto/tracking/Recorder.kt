package sa.kelto.tracking

import android.content.Context
import android.location.Location
import android.location.LocationManager
import android.os.SystemClock

/**
 * Takes positions from Android and hands them to JavaScript. It uses those from the satellites, and those from the
 * network while the satellites are silent, so that a truck in a hall still shows life. Neither needs Google's services.
 *
 * `replacesOther`: until now another recorder was running, with other options.
 */
class Recorder(
  private val context: Context,
  private val options: RecordingOptions,
  private val replacesOther: Boolean,
) {
  private val manager = context.service<LocationManager>()
  private val listeners = PROVIDERS.map(::Listener)
  private val batches = Batches<Fix>(options.deferMs)
  private val wake = MotionWake(context) { adapt { it.wake() } }
  private var satelliteAt: Long? = null
  private var lastAt = 0L
  private var lookedAt: Long? = null

  /** Decides how often to record; null unless the phone itself is to record less while parked. */
  val dutyRequest = options.parkedIntervalMs?.let { DutyRequest(options.intervalMs, it, wake, moment()) }

  /**
   * Since when positions must come, by elapsed time; null while the truck is parked or the phone in deep sleep, since
   * few or none come then.
   */
  @Volatile
  var fixesDueSince: Long? = SystemClock.elapsedRealtime()
    private set

  var phoneSleeps = false
    set(value) {
      field = value
      judgeSilence()
    }

  init {
    if (options.traceScope != null) Traces.open(context, options.traceScope, options.traceExpiresAt)
    request(if (replacesOther) "options_changed" else null)
  }

  fun stop(isLast: Boolean) {
    listeners.forEach(manager::removeUpdates)
    wake.cancel()
    if (isLast) trace { removed(it) }
  }

  private fun request(reason: String? = null) {
    val intervalMs = dutyRequest?.intervalMs ?: options.intervalMs
    val taken = listeners.count { listener ->
      // The network is asked less often, since its positions count only once the satellites have been silent for a
      // while.
      val everyMs = if (listener.isSatellite) intervalMs else maxOf(intervalMs, SATELLITE_SILENCE_MS)
      manager.request(listener.provider, everyMs, listener)
    }
    if (dutyRequest == null) return
    trace { requested(dutyRequest.parked, reason ?: dutyRequest.reason, taken > 0, it) }
    dutyRequest.requested(taken > 0, moment())
  }

  private fun hear(location: Location, isSatellite: Boolean) {
    val now = SystemClock.elapsedRealtime()
    if (isSatellite) satelliteAt = now else if (hasSatellites(now)) return
    val wasParked = dutyRequest?.parked == true
    val seen = location.toFix()
    // Some phones report a position twice, so the second one is dropped.
    if (seen.at <= lastAt) return
    // After a tunnel, positions are due only from now on, since there were none that JavaScript could have taken in.
    if (seen.at - lastAt >= TUNNEL_MS && fixesDueSince != null) fixesDueSince = now
    lastAt = seen.at
    // A network position loses its accuracy here, so that it doesn't count as a sign that the truck moves or stands:
    // such positions jump about in a hall.
    adapt { it.see(if (isSatellite) seen else seen.copy(accuracy = null), moment()) }
    val fix = seen.copy(parked = wasParked && dutyRequest?.parked == true)
    trace { seen(fix.accuracy, it) }
    batches.add(fix, now, Watcher.inFront)?.let(::hand)
    if (lookedAt.let { it == null || now - it >= LOOK_EVERY_MS }) {
      lookedAt = now
      Watcher.inspect(context)
    }
  }

  private fun trace(step: GpsTrace.(Moment) -> GpsTrace) {
    if (options.traceScope != null) Traces.change(context, step)
  }

  private fun hand(batch: Batches.Batch<Fix>) = PositionTask.hand(context, batch.items) { taken ->
    batches.answered(batch.number)
    if (taken) Watcher.alive()
  }

  private fun adapt(step: (DutyRequest) -> Unit) {
    if (dutyRequest == null) return
    step(dutyRequest)
    if (dutyRequest.due) request()
    Awake.parked(context, dutyRequest.parked)
    judgeSilence()
  }

  private fun judgeSilence() {
    val isDue = !phoneSleeps && dutyRequest?.parked != true
    fixesDueSince = if (isDue) fixesDueSince ?: SystemClock.elapsedRealtime() else null
  }

  private fun hasSatellites(now: Long): Boolean {
    val silence = now - (satelliteAt ?: return false)
    return silence < maxOf(SATELLITE_SILENCE_MS, 3 * (dutyRequest?.intervalMs ?: options.intervalMs))
  }

  /** Listens to one provider of positions: the satellites or the network. */
  private inner class Listener(val provider: String) : ProviderListener() {
    val isSatellite = provider == LocationManager.GPS_PROVIDER

    override fun onLocationChanged(location: Location) = hear(location, isSatellite)

    override fun onProviderEnabled(provider: String) {
      lookedAt = null
    }

    override fun onProviderDisabled(provider: String) {
      Watcher.inspect(context)
    }
  }

  private companion object {
    const val SATELLITE_SILENCE_MS = 10_000L
    const val LOOK_EVERY_MS = 60_000L
    const val TUNNEL_MS = 5 * 60_000L
  }
}
