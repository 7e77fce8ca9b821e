package sa.kelto.tracking

import org.junit.jupiter.api.Assertions.assertEquals
import org.junit.jupiter.api.Assertions.assertNull
import org.junit.jupiter.api.Test
import org.junit.jupiter.api.assertAll

private const val MINUTE = 60_000L
private const val HOUR = 60 * MINUTE
private const val MORNING = 1_790_000_000_000L
private const val DRIVER = "driver-1"
private val TEXTS = mapOf("channel" to "Interruptions", "title" to "Tracking interrupted") + Reason.entries.associate { it.id to it.id }

/** A driver's phone on which tracking runs, with a clock that only this test moves. */
private class Shift(onDuty: Boolean = true) {
  var phone = PhoneState(now = Moment(MORNING, HOUR), boot = 7, fixesDueSince = HOUR, aliveAt = HOUR)
  var watchdog = Watchdog()
  val duty = "duty-1".takeIf { onDuty }

  init {
    arm()
  }

  fun arm(consent: String = "consent-1", hours: Int = 14) {
    watchdog = watchdog.arm(DRIVER, consent, phone.now.wall + hours * HOUR, "trip-1", duty, TEXTS, phone)
  }

  fun wait(ms: Long, clockSetBy: Long = 0, alive: Boolean = true) {
    val now = phone.now.let { Moment(it.wall + ms + clockSetBy, it.elapsed + ms) }
    phone = phone.copy(now = now, aliveAt = if (alive) now.elapsed else phone.aliveAt)
  }

  fun restartPhone() {
    phone = phone.copy(
      now = Moment(phone.now.wall + MINUTE, 5000), boot = phone.boot + 1,
      serviceRuns = false, noticeShows = false, aliveAt = 0, fixesDueSince = null,
    )
  }

  fun look(change: PhoneState.() -> PhoneState = { this }): String? {
    phone = phone.change()
    watchdog = watchdog.inspect(phone)
    return told()
  }

  fun suspend() {
    watchdog = watchdog.suspend(DRIVER, phone)
  }

  fun open() {
    watchdog = watchdog.seen(phone)
  }

  fun told() = watchdog.watches[DRIVER]?.reason?.id
  fun recorded() = watchdog.interruptions.map { it.reason.id }
}

class WatchdogTest {
  @Test
  fun `names the gravest trouble, and for a trip only what a trip needs`() {
    val nothing: PhoneState.() -> PhoneState = { this }
    val service: PhoneState.() -> PhoneState = { copy(serviceRuns = false, noticeShows = false) }
    val cases = listOf<Triple<String?, String?, PhoneState.() -> PhoneState>>(
      Triple(null, null, nothing),
      Triple("service_stopped", "service_stopped", service),
      Triple("foreground_notice_missing", "foreground_notice_missing") { copy(noticeShows = false) },
      Triple("background_restricted", "background_restricted") { service().copy(restricted = true) },
      Triple("location_disabled", "location_disabled") { copy(locationOn = false) },
      Triple("notification_disabled", "notification_disabled") { copy(notifications = false, noticeShows = false) },
      Triple("approximate_location", null) { copy(location = LocationAccess.APPROXIMATE) },
      Triple("permission_revoked", null) { copy(backgroundLocation = false) },
      Triple("permission_revoked", "permission_revoked") { copy(location = LocationAccess.NONE, locationOn = false) },
    )
    assertAll(
      cases.flatMap { (duty, trip, change) ->
        listOf(true to duty, false to trip).map { (onDuty, expected) ->
          { assertEquals(expected, Shift(onDuty).look(change)) }
        }
      },
    )
  }

  @Test
  fun `tells a trouble once, takes the notice away when it is over, and tells the next`() {
    val shift = Shift()
    repeat(3) { shift.look { copy(locationOn = false) } }
    assertEquals(listOf("location_disabled"), shift.recorded())
    assertNull(shift.look { copy(locationOn = true) })
    shift.look { copy(restricted = true) }
    assertEquals(listOf("location_disabled", "background_restricted"), shift.recorded())
  }

  @Test
  fun `a stay or a night in deep sleep is no stall, nor are the first metres after it`() {
    val shift = Shift()
    shift.phone = shift.phone.copy(fixesDueSince = null)
    shift.wait(10 * HOUR, alive = false)
    assertNull(shift.look())
    shift.phone = shift.phone.copy(fixesDueSince = shift.phone.now.elapsed)
    assertNull(shift.look())
    shift.wait(10 * MINUTE, alive = false)
    assertEquals("updates_stale", shift.look())
  }

  @Test
  fun `a restart of the phone is told once, also when the driver is faster than the phone's word of it`() {
    for (openedFirst in listOf(true, false)) {
      val shift = Shift()
      shift.restartPhone()
      if (openedFirst) shift.open()
      shift.look()
      shift.open()
      shift.look()
      assertEquals(listOf("rebooted"), shift.recorded())
      assertEquals("rebooted", shift.told())
      shift.arm("consent-2")
      assertNull(shift.told())
    }
  }

  @Test
  fun `background recording waits after a restart until the driver has opened the app`() {
    val shift = Shift()
    val asks = { consent: String -> shift.watchdog.needsForeground(DRIVER, consent, shift.phone) }
    assertEquals(false, asks("consent-1"))
    shift.restartPhone()
    assertEquals(listOf(true, false), listOf(asks("consent-1"), asks("another")))
    shift.open()
    assertEquals(false, asks("consent-1"))
  }

  @Test
  fun `what the app itself stopped after a trouble is no second one, but a new cause is`() {
    val shift = Shift()
    shift.look { copy(locationOn = false) }
    shift.look { copy(locationOn = true, serviceRuns = false) }
    shift.suspend()
    shift.look { copy(noticeShows = false) }
    assertEquals(listOf("location_disabled", "service_stopped"), shift.recorded())

    val second = Shift()
    second.look { copy(locationOn = false) }
    second.phone = second.phone.copy(location = LocationAccess.NONE)
    second.suspend()
    assertEquals(listOf("location_disabled", "permission_revoked"), second.recorded())

    val silent = Shift()
    silent.suspend()
    assertEquals("service_stopped", silent.told())
  }

  @Test
  fun `ends at its time by either clock, with its notice`() {
    for (setBy in listOf(-24 * HOUR, 0, 24 * HOUR)) {
      val shift = Shift()
      shift.look { copy(locationOn = false) }
      shift.suspend()
      assertEquals(shift.phone.now.elapsed + 14 * HOUR, shift.watchdog.nextLook(shift.phone))
      shift.wait(14 * HOUR, clockSetBy = setBy)
      shift.look()
      assertEquals(emptyMap<String, Watch>(), shift.watchdog.watches)
      assertNull(shift.watchdog.nextLook(shift.phone))
    }
  }

  @Test
  fun `tells who still has time left that a clock set forward has ended the shift, until it is cleared again`() {
    for ((passed, setBy, told) in listOf(
      Triple(HOUR, 20 * HOUR, "service_stopped"),
      Triple(HOUR, 0L, null),
      Triple(14 * HOUR - MINUTE, 2 * MINUTE, null),
    )) {
      val shift = Shift()
      shift.wait(passed, clockSetBy = setBy)
      shift.look()
      shift.watchdog = shift.watchdog.clear(DRIVER, shift.phone)
      assertEquals(told, shift.look { copy(serviceRuns = false) })
      assertEquals(0, shift.watchdog.clear(DRIVER, shift.phone).watches.size)
    }
  }

  @Test
  fun `lasts no longer after a restart with an empty clock`() {
    val shift = Shift()
    shift.restartPhone()
    shift.phone = shift.phone.copy(now = Moment(0, 5000))
    assertEquals("rebooted", shift.look())
    shift.wait(14 * HOUR)
    assertNull(shift.look())
    assertEquals(0, shift.watchdog.watches.size)
  }

  @Test
  fun `looks every quarter of an hour, and no later than it ends`() {
    val shift = Shift()
    assertEquals(shift.phone.now.elapsed + 15 * MINUTE, shift.watchdog.nextLook(shift.phone))
    shift.wait(14 * HOUR - 4 * MINUTE)
    assertEquals(shift.phone.now.elapsed + 4 * MINUTE, shift.watchdog.nextLook(shift.phone))
  }

  @Test
  fun `an ended watch is cleared by its consent or its duty, never a later one`() {
    val cases = listOf(
      Triple("duty-1", "consent-1", 0),
      Triple("duty-1", "consent-0", 1),
      Triple("duty-1", null, 0),
      Triple("duty-0", null, 1),
      Triple(null, "consent-1", 0),
      Triple(null, null, 1),
    )
    for ((duty, consent, left) in cases) {
      assertEquals(left, Shift().watchdog.clearEnded(DRIVER, duty, consent).watches.size, "$duty, $consent")
    }
    assertEquals(1, Shift(onDuty = false).watchdog.clearEnded(DRIVER, null, null).watches.size)
  }

  @Test
  fun `without a grant only what was interrupted keeps its notice`() {
    val shift = Shift()
    assertEquals(0, shift.watchdog.clearOrphaned().watches.size)
    shift.suspend()
    assertEquals(1, shift.watchdog.clearOrphaned().watches.size)
    assertEquals(0, shift.watchdog.clear(null, shift.phone).watches.size)
  }

  @Test
  fun `outlives the process, but a damaged text watches nothing`() {
    val shift = Shift()
    shift.look { copy(locationOn = false) }
    shift.suspend()
    shift.watchdog = shift.watchdog.shown(setOf(DRIVER), boot = 7)
    Shift(onDuty = false).watchdog.watches.getValue(DRIVER).let { trip ->
      shift.watchdog = shift.watchdog.copy(watches = shift.watchdog.watches + ("driver-2" to trip))
    }
    assertEquals(shift.watchdog, watchdogOf(shift.watchdog.toText()))
    for (text in listOf(null, "", "{", "{}", shift.watchdog.toText().replace("location_disabled", "other"))) {
      assertEquals(Watchdog(), watchdogOf(text))
    }
  }

  @Test
  fun `keeps the newest fifty interruptions, each until its driver's app has taken it`() {
    val shift = Shift()
    repeat(60) { shift.look { copy(locationOn = !locationOn) } }
    repeat(60) { shift.look { copy(restricted = !restricted) } }
    assertEquals(50, shift.recorded().size)
    assertEquals("background_restricted", shift.recorded().last())
    val oldest = shift.watchdog.interruptions.first()
    assertEquals(50, shift.watchdog.acknowledge("driver-2", oldest.id).interruptions.size)
    assertEquals(49, shift.watchdog.acknowledge(DRIVER, oldest.id).interruptions.size)
    assertEquals(0, shift.watchdog.purge(DRIVER).interruptions.size)
  }

  @Test
  fun `interruptions read as JavaScript expects them`() {
    val id = "0b5f2c1e-4a4f-4a5e-9a53-0d7f6f6f7a11"
    val told = { duty: String?, trip: String? -> Interruption(DRIVER, id, MORNING, Reason.LOCATION, duty, trip).toMap() }
    assertContract("interruption", mapOf("on duty" to told(id, null), "on a shared trip" to told(null, id)))
  }
}
