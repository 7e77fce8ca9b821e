package sa.kelto.tracking

import org.junit.jupiter.api.Assertions.assertEquals
import org.junit.jupiter.api.Assertions.assertNull
import org.junit.jupiter.api.Test

class GpsTraceTest {
  private val now = Moment(wall = 1_790_000_000_000, elapsed = 3_600_000)
  private val later = Moment(now.wall + 60_000, now.elapsed + 60_000)
  private val empty = startGpsTrace("5c09e", later.wall, kept = null)

  private fun GpsTrace.asNewProcess() = startGpsTrace(scope, expiresAt, gpsTraceOf(toText()))

  @Test
  fun `of many requests the latest stay, and numbers go on in a new process`() {
    var trace = empty
    repeat(40) { number ->
      trace = trace.seen(accuracy = 5.0, now).seen(accuracy = 25.1, now).seen(accuracy = null, later)
      trace = trace.requested(number % 2 == 1, "stationary", applied = true, now)
      if (number == 20) trace = trace.asNewProcess()
    }
    assertEquals((9..40).toList(), trace.events.map { it.request })
    assertEquals(FixCounts(within25 = 40, over25 = 40, unknownAccuracy = 40, lastFixAt = later.wall), trace.counts)
    assertEquals(trace, trace.asNewProcess())
  }

  @Test
  fun `it is open for its own shift only, and until that ends`() {
    val trace = empty.seen(accuracy = 5.0, now)
    assertEquals(listOf(true, false, false), listOf(trace.isOpen("5c09e", now), trace.isOpen("other", now), trace.isOpen("5c09e", later)))
    assertEquals(GpsTrace("other", later.wall), startGpsTrace("other", later.wall, trace))
    assertEquals(later.wall + 1, startGpsTrace("5c09e", later.wall + 1, trace).expiresAt)
  }

  @Test
  fun `a damaged text is no trace`() {
    val text = empty.seen(accuracy = 5.0, now).requested(false, "registered", applied = true, now).toText()
    for (damaged in listOf(null, "", "null", "[]", text.dropLast(9), text.replace("request", "x"))) assertNull(gpsTraceOf(damaged))
  }

  @Test
  fun `the app can read it`() {
    val shift = empty
      .requested(false, "registered", applied = true, now)
      .seen(accuracy = 4.5, now)
      .requested(true, "stationary", applied = false, now)
      .seen(accuracy = 31.0, later)
      .requested(true, "request_failed", applied = true, later)
      .seen(accuracy = null, later)
      .requested(false, "motion_wake", applied = true, later)
      .requested(true, "stationary", applied = true, later)
      .requested(false, "gps_wake", applied = true, later)
      .requested(false, "options_changed", applied = true, later)
      .removed(later)
    assertContract("gps-trace", mapOf("nothing yet" to empty.toMap(), "a shift" to shift.toMap()))
  }
}
