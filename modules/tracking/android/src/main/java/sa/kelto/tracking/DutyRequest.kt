package sa.kelto.tracking

import kotlin.math.cos
import kotlin.math.hypot
import kotlin.math.max

/** The sensor that wakes a parked phone. It fires once each time it is armed. */
interface WakeSensor {
  /** "significant_motion", "motion_detect", or "gps_only" on a phone that has neither. */
  val kind: String

  /** Arms the sensor, unless it is armed already; false if the phone has none or refuses. */
  fun arm(): Boolean
}

/**
 * Decides how often Android is asked for a shift's positions: often on the road, seldom once the truck has stood for
 * two minutes. Synchronized, because JavaScript asks for the state on another thread than positions come on.
 */
class DutyRequest(
  private val fastIntervalMs: Long,
  private val parkedIntervalMs: Long,
  private val wake: WakeSensor,
  now: Moment,
) {
  var parked = false
    private set
  val intervalMs get() = if (parked) parkedIntervalMs else fastIntervalMs

  /** Whether Android took the request for this interval; null until it has answered. */
  private var taken: Boolean? = null

  /** Whether Android is to be asked: for the first time, for another interval, or again after it refused. */
  val due get() = taken != true

  private var cause = "registered"

  /** Why Android is asked. */
  val reason get() = if (taken == false) "request_failed" else cause

  private var changedAt = now.wall
  private var fastReason = "collecting_evidence"
  private var wakeArmed = false
  private var lastFixAt: Long? = null
  private var lastPreciseAt = 0L

  /** The first position of the present standstill. */
  private var standsSince: Fix? = null

  /** Whether the last precise position looked like a movement. */
  private var mayHaveMoved = false

  /**
   * Takes in a position. One from the network must come without its accuracy, since such positions jump about in a
   * hall.
   */
  @Synchronized
  fun see(fix: Fix, now: Moment) {
    lastFixAt = now.wall - (now.elapsed - fix.at)
    if (fix.accuracy == null || fix.accuracy > PRECISE_M) {
      fastReason = "inaccurate_fix"
      return
    }
    val first = standsSince
    val comesLate = fix.at - lastPreciseAt > LONGEST_GAP_MS
    lastPreciseAt = fix.at
    when {
      first == null -> startAnew(fix, "collecting_evidence")
      hasMoved(first, fix) -> {
        if (parked) turn(false, "gps_wake")
        startAnew(fix, "movement")
      }
      parked -> Unit
      comesLate -> startAnew(fix, "fix_gap")
      mayHaveMoved || fix.at - first.at < PARKED_AFTER_MS -> fastReason = "collecting_evidence"
      else -> park()
    }
  }

  /** To be called when the sensor fires: the truck may be moving again. */
  @Synchronized
  fun wake() {
    wakeArmed = false
    standsSince = null
    fastReason = "movement"
    if (parked) turn(false, "motion_wake")
  }

  /** Notes whether Android took the request for `intervalMs`. */
  @Synchronized
  fun requested(applied: Boolean, now: Moment) {
    if (taken != applied) changedAt = now.wall
    taken = applied
  }

  @Synchronized
  fun toMap(): Map<String, Any?> = mapOf(
    "mode" to if (due) "unknown" else if (parked) "parked" else "fast",
    "changedAt" to changedAt,
    "reason" to if (taken == null) "registering" else reason,
    "fastReason" to when (taken) {
      null -> "request_pending"
      false -> "request_failed"
      true -> fastReason.takeUnless { parked }
    },
    "wakeArmed" to wakeArmed,
    "wake" to wake.kind,
    "lastFixAt" to lastFixAt,
    "fastIntervalMs" to fastIntervalMs,
    "parkedIntervalMs" to parkedIntervalMs,
  )

  private fun startAnew(fix: Fix, why: String) {
    standsSince = fix
    fastReason = why
  }

  private fun park() {
    if (!wakeArmed) wakeArmed = wake.arm()
    when {
      wakeArmed -> turn(true, "stationary")
      wake.kind == "gps_only" -> fastReason = "wake_unavailable"
      else -> fastReason = "wake_not_armed"
    }
  }

  /**
   * Whether the truck has moved. That takes two signs, in one position or in two in a row, since among thousands of
   * positions some have a wrong place or speed.
   */
  private fun hasMoved(first: Fix, fix: Fix): Boolean {
    val isAway = isAway(first, fix)
    val isDriving = isDriving(fix)
    val hasMoved = if (mayHaveMoved) isAway || isDriving else isAway && isDriving
    mayHaveMoved = isAway || isDriving
    return hasMoved
  }

  private fun turn(parked: Boolean, why: String) {
    this.parked = parked
    cause = why
    taken = null
  }

  private companion object {
    const val PRECISE_M = 25.0
    const val PARKED_AFTER_MS = 120_000
    const val LONGEST_GAP_MS = 60_000
    const val LEAST_WAY_M = 30.0
    const val DRIVING_MPS = 1.4
    const val EARTH_RADIUS_M = 6_371_000.0

    fun isDriving(fix: Fix) = (fix.speed ?: 0.0) > DRIVING_MPS

    fun isAway(from: Fix, to: Fix): Boolean {
      val north = Math.toRadians(to.latitude - from.latitude)
      val east = Math.toRadians(to.longitude - from.longitude) * cos(Math.toRadians(from.latitude))
      val errors = (from.accuracy ?: 0.0) + (to.accuracy ?: 0.0)
      return EARTH_RADIUS_M * hypot(north, east) > max(LEAST_WAY_M, errors)
    }
  }
}
