package sa.kelto.tracking

import java.util.Random
import org.junit.jupiter.api.Assertions.assertEquals
import org.junit.jupiter.api.Assertions.assertTrue
import org.junit.jupiter.api.DynamicTest.dynamicTest
import org.junit.jupiter.api.Test
import org.junit.jupiter.api.TestFactory

/** A sensor like Android's: it fires once each time it is armed, and refuses to be armed while it waits. */
private class Sensor(override val kind: String = "significant_motion", var works: Boolean = true) : WakeSensor {
  var waits = false

  override fun arm(): Boolean {
    if (waits || !works) return false
    waits = true
    return true
  }
}

/** A truck on a straight road, and the service that records it. */
private class Ride(val sensor: Sensor = Sensor(), fastIntervalMs: Long = 5_000) {
  var now = Moment(wall = 1_790_000_000_000, elapsed = 3_600_000)
  var place = 0.0
  var accepts = true
  var requests = 0
  private var lastFixAt = now.elapsed
  val request = DutyRequest(fastIntervalMs, 30_000, sensor, now)

  init {
    ask()
  }

  fun wait(seconds: Int) {
    now = Moment(now.wall + seconds * 1000L, now.elapsed + seconds * 1000L)
  }

  fun fix(accuracy: Double? = 5.0, speed: Double? = 0.0, at: Double = place) {
    request.see(Fix(now.elapsed, 24.64 + at / 111_195, 46.77, accuracy = accuracy, speed = speed), now)
    ask()
  }

  /** Drives or stands for some seconds; `see` is called whenever a position is due. */
  fun go(seconds: Int, mps: Double = 0.0, see: () -> Unit = { fix(speed = mps) }) = repeat(seconds) {
    wait(1)
    place += mps
    if (now.elapsed - lastFixAt < request.intervalMs) return@repeat
    lastFixAt = now.elapsed
    see()
  }

  fun fireSensor() {
    if (!sensor.waits) return
    sensor.waits = false
    request.wake()
    ask()
  }

  fun state() = request.toMap().let { "${it["mode"]}, ${it["reason"]}, ${it["fastReason"]}" }

  private fun ask() {
    if (!request.due) return
    requests += 1
    request.requested(accepts, now)
  }
}

class DutyRequestTest {
  private class Case(val name: String, val state: String, val sensor: Sensor = Sensor(), val ride: Ride.() -> Unit)

  private fun parked(name: String, state: String, ride: Ride.() -> Unit) = Case("parked, $name", state) {
    go(125)
    assertTrue(request.parked)
    ride()
  }

  private val cases = listOf(
    Case("no position yet", "fast, registered, collecting_evidence") {},
    Case("stands for less than two minutes", "fast, registered, collecting_evidence") { go(120) },
    Case("stands for two minutes", "parked, stationary, null") { go(125) },
    Case("a poor position", "fast, registered, inaccurate_fix") { fix(accuracy = 26.0) },
    Case("a position from the network", "fast, registered, inaccurate_fix") { fix(accuracy = null) },
    Case("poor positions while it stands", "parked, stationary, null") {
      go(60)
      repeat(3) { fix(accuracy = 60.0, at = 300.0) }
      go(65)
    },
    Case("a gap", "fast, registered, fix_gap") {
      go(60)
      wait(61)
      fix()
    },
    Case("a tunnel of 100 s between two stops", "fast, registered, collecting_evidence") {
      go(60)
      wait(100)
      go(60)
    },
    Case("drives", "fast, registered, movement") { go(300, mps = 14.0) },
    Case("an hour in a queue", "fast, registered, collecting_evidence") { go(3600, mps = 0.6) },
    Case("seems to move when two minutes are over", "fast, registered, collecting_evidence") {
      go(120)
      wait(5)
      fix(speed = 9.0)
    },
    Case("moves slowly to another place", "fast, registered, movement") {
      go(100)
      repeat(2) { fix(speed = null, at = 31.0) }
    },
    Case("wanders within its error", "parked, stationary, null") {
      go(125) { fix(accuracy = 24.0, speed = null, at = now.elapsed / 5000 % 2 * 45.0) }
    },
    Case("no sensor", "fast, registered, wake_unavailable", Sensor("gps_only", works = false)) { go(200) },
    Case("the sensor refuses", "fast, registered, wake_not_armed", Sensor(works = false)) { go(200) },
    Case("the sensor refuses at first", "parked, stationary, null", Sensor(works = false)) {
      go(200)
      sensor.works = true
      go(5)
    },
    Case("Android refuses", "unknown, request_failed, request_failed") {
      accepts = false
      go(125)
    },
    Case("Android refuses at first", "parked, stationary, null") {
      accepts = false
      go(125)
      accepts = true
      go(30)
    },
    parked("the sensor fires", "fast, motion_wake, movement") { fireSensor() },
    parked("the sensor fires before the truck leaves", "fast, motion_wake, collecting_evidence") {
      fireSensor()
      go(100)
    },
    parked("one position shows distance and speed", "fast, gps_wake, movement") { go(30, mps = 5.0) },
    parked("two positions show distance", "fast, gps_wake, movement") { repeat(2) { fix(speed = null, at = 80.0) } },
    parked("a wrong place, then a wrong speed, each among good ones", "parked, stationary, null") {
      fix(at = 400.0)
      fix()
      fix(speed = 9.0)
      fix(accuracy = 80.0, speed = 9.0, at = 400.0)
      fix()
    },
    parked("hours without a position", "parked, stationary, null") {
      wait(5 * 3600)
      fix()
    },
  )

  @TestFactory
  fun `what it does, and what it says`() = cases.map {
    dynamicTest(it.name) { assertEquals(it.state, Ride(it.sensor).apply(it.ride).state()) }
  }

  @Test
  fun `woken by a position and parked again, it still has the sensor's first order`() {
    val ride = Ride()
    ride.go(125)
    ride.go(60, mps = 10.0)
    assertEquals("fast, gps_wake, movement", ride.state())
    ride.go(125)
    assertEquals("parked, stationary, null", ride.state())
    ride.fireSensor()
    assertEquals(false, ride.request.toMap()["wakeArmed"])
    ride.go(130)
    assertEquals(true, ride.request.toMap()["wakeArmed"])
  }

  /** A truck in a yard between houses: places wander, and some are plainly wrong. */
  @Test
  fun `a night is one stay`() {
    val ride = Ride()
    val random = Random(7)
    var positions = 0
    ride.go(10 * 3600) {
      positions += 1
      val accuracy = 4 + random.nextDouble() * 16
      val wander = random.nextGaussian() * accuracy / 3
      when {
        positions % 40 == 0 -> ride.fix(accuracy, speed = 0.1, at = 250.0)
        positions % 40 == 20 -> ride.fix(accuracy, speed = 4.0, at = wander)
        positions % 40 == 30 -> ride.fix(accuracy = 90.0, speed = 4.0, at = 250.0)
        else -> ride.fix(accuracy, speed = random.nextDouble() * 0.4, at = wander)
      }
    }
    assertEquals("parked, stationary, null", ride.state())
    assertEquals(2, ride.requests)
    assertTrue(positions < 1250, "$positions positions")
  }

  private class Leg(val name: String, val seconds: Int, val mps: Double = 0.0, val parks: Boolean = false)

  private val jam = List(20) { listOf(Leg("jam", 55), Leg("jam, a few metres on", 12, mps = 3.0)) }.flatten()
  private val day = listOf(
    Leg("loading", 25 * 60, parks = true),
    Leg("to town", 20 * 60, mps = 17.0),
    Leg("red light", 100),
    Leg("on", 5 * 60, mps = 11.0),
  ) + jam + listOf(
    Leg("queue at the gate", 15 * 60, mps = 0.7),
    Leg("first site", 40 * 60, parks = true),
    Leg("across the site", 90, mps = 2.5),
    Leg("unloading", 12 * 60, parks = true),
    Leg("out of town", 45 * 60, mps = 24.0),
    Leg("fuel", 4 * 60, parks = true),
    Leg("home", 30 * 60, mps = 20.0),
    Leg("yard", 60 * 60, parks = true),
  )

  @TestFactory
  fun `a delivery day is fast on the road and seldom at its stops`() = listOf(1_000L, 5_000L).flatMap { interval ->
    listOf(true, false).map { feels ->
      dynamicTest("every $interval ms, the sensor ${if (feels) "fires" else "sleeps"}") { drive(interval, feels) }
    }
  }

  private fun drive(fastIntervalMs: Long, feels: Boolean) {
    val ride = Ride(fastIntervalMs = fastIntervalMs)
    val random = Random(11)
    for (leg in day) {
      val knownAfter = if (leg.parks) 130 else if (leg.mps == 0.0) 0 else if (feels) 10 else 60
      for (second in 1..leg.seconds) {
        ride.go(1, leg.mps) {
          val speed = (leg.mps + random.nextGaussian() * 0.2).coerceAtLeast(0.0)
          ride.fix(3 + random.nextDouble() * 9, speed, ride.place + random.nextGaussian() * 2)
        }
        if (feels && leg.mps > 0 && second == 10) ride.fireSensor()
        if (second > knownAfter) assertEquals(leg.parks, ride.request.parked, "${leg.name}, second $second")
      }
    }
  }

  @Test
  fun `the app can read its state`() {
    val registering = DutyRequest(5_000, 30_000, Sensor(), Ride().now).toMap()
    val states = cases.filter { it.name in SHOWN }.associate { it.name to Ride(it.sensor).apply(it.ride).request.toMap() }
    assertContract("duty-request", mapOf("not registered yet" to registering) + states)
  }

  private companion object {
    val SHOWN = setOf(
      "no position yet",
      "stands for two minutes",
      "no sensor",
      "Android refuses",
      "parked, one position shows distance and speed",
    )
  }
}
