package sa.kelto.tracking

import android.content.Context
import android.location.Location
import android.location.LocationManager
import android.os.SystemClock

/**
 * Takes positions from Android and hands them to JavaScript. It listens to the satellites, and to the network where
 * they are silent: a truck in a hall still shows life, also on phones without Google's services.
 *
 * `follows`: it takes the place of one that recorded with other options.
 */
class Recorder(private val context: Context, private val order: Order, private val follows: Boolean) {
  private val manager = context.service<LocationManager>()
  private val ears = PROVIDERS.map(::Ear)
  private val batches = Batches<Fix>(order.deferMs)
  private val wake = MotionWake(context) { follow { it.wake() } }
  private var satelliteAt: Long? = null
  private var lastAt = 0L
  private var lookedAt: Long? = null

  /** Null unless the phone itself records less while parked. */
  val duty = order.parkedIntervalMs?.let { DutyRequest(order.intervalMs, it, wake, moment()) }

  /** Since when positions must come, by elapsed time; null while few or none do. */
  @Volatile
  var fixesDueSince: Long? = SystemClock.elapsedRealtime()
    private set

  var asleep = false
    set(value) {
      field = value
      judgeSilence()
    }

  init {
    if (order.traceScope != null) Traces.open(context, order.traceScope, order.traceExpiresAt)
    request(if (follows) "options_changed" else null)
  }

  fun stop(isLast: Boolean) {
    ears.forEach(manager::removeUpdates)
    wake.cancel()
    if (isLast) trace { removed(it) }
  }

  private fun request(reason: String? = null) {
    val intervalMs = duty?.intervalMs ?: order.intervalMs
    val taken = ears.count { ear ->
      // The network only counts once the satellites have been silent for a while.
      manager.request(ear.provider, if (ear.isSatellite) intervalMs else maxOf(intervalMs, SATELLITE_SILENCE_MS), ear)
    }
    if (duty == null) return
    trace { requested(duty.parked, reason ?: duty.reason, taken > 0, it) }
    duty.requested(taken > 0, moment())
  }

  private fun hear(location: Location, isSatellite: Boolean) {
    val now = SystemClock.elapsedRealtime()
    if (isSatellite) satelliteAt = now else if (hasSatellites(now)) return
    val wasParked = duty?.parked == true
    val seen = location.toFix()
    // Some phones report a position twice.
    if (seen.at <= lastAt) return
    // After a tunnel, positions are due only from now on: in it there were none that JavaScript could have taken in.
    if (seen.at - lastAt >= TUNNEL_MS && fixesDueSince != null) fixesDueSince = now
    lastAt = seen.at
    // A network position jumps about in a hall: it is no sign that the truck moves or stands.
    follow { it.see(if (isSatellite) seen else seen.copy(accuracy = null), moment()) }
    val fix = seen.copy(parked = wasParked && duty?.parked == true)
    trace { seen(fix.accuracy, it) }
    batches.add(fix, now, Watcher.inFront)?.let(::hand)
    if (lookedAt.let { it == null || now - it >= LOOK_EVERY_MS }) {
      lookedAt = now
      Watcher.inspect(context)
    }
  }

  private fun trace(step: DutyTrace.(Moment) -> DutyTrace) {
    if (order.traceScope != null) Traces.change(context, step)
  }

  private fun hand(batch: Batches.Batch<Fix>) = PositionTask.hand(context, batch.items) { taken ->
    batches.answered(batch.number)
    if (taken) Watcher.alive()
  }

  private fun follow(step: (DutyRequest) -> Unit) {
    if (duty == null) return
    step(duty)
    if (duty.due) request()
    Awake.parked(context, duty.parked)
    judgeSilence()
  }

  private fun judgeSilence() {
    val isDue = !asleep && duty?.parked != true
    fixesDueSince = if (isDue) fixesDueSince ?: SystemClock.elapsedRealtime() else null
  }

  private fun hasSatellites(now: Long): Boolean {
    val silence = now - (satelliteAt ?: return false)
    return silence < maxOf(SATELLITE_SILENCE_MS, 3 * (duty?.intervalMs ?: order.intervalMs))
  }

  /** Listens to one provider of positions: the satellites or the network. */
  private inner class Ear(val provider: String) : ProviderListener() {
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
