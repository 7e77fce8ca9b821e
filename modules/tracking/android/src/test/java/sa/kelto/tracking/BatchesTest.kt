package sa.kelto.tracking

import org.junit.jupiter.api.Assertions.assertEquals
import org.junit.jupiter.api.Assertions.assertNotNull
import org.junit.jupiter.api.Assertions.assertNull
import org.junit.jupiter.api.Assertions.assertTrue
import org.junit.jupiter.api.Test

private const val SECOND = 1000L
private const val MINUTE = 60 * SECOND

class BatchesTest {
  @Test
  fun `positions wait for each other out of sight only`() {
    val batches = Batches<Int>(15 * SECOND)
    val sizes = { inFront: Boolean, seconds: IntRange ->
      seconds.mapNotNull { second ->
        // Every other position comes a little early, since the phone is never quite on time.
        batches.add(second, second * SECOND - second % 2 * 40, inFront)?.also { batches.answered(it.number) }?.items?.size
      }
    }
    assertEquals(listOf(1, 1, 1), sizes(true, 1..3))
    assertEquals(listOf(14, 14), sizes(false, 4..31))
  }

  @Test
  fun `on a weak network JavaScript gets moments without a batch, and every position in the end`() {
    val batches = Batches<Long>(0)
    val open = mutableListOf<Pair<Int, Long>>()
    val handed = mutableListOf<Long>()
    var lastPause = 0L
    for (now in 0 until 60 * MINUTE step SECOND) {
      // Each upload takes eight seconds.
      open.removeAll { (number, at) -> (now - at >= 8 * SECOND).also { if (it) batches.answered(number) } }
      if (open.isEmpty()) lastPause = now
      assertTrue(now - lastPause < 9 * MINUTE, "JavaScript's timers have stopped at $now")
      batches.add(now, now, inFront = false)?.let { open += it.number to now; handed += it.items }
    }
    assertEquals((0 until 60 * MINUTE step SECOND).toList(), handed)
  }

  @Test
  fun `an answer that is lost holds positions back for four minutes at most`() {
    val batches = Batches<Long>(0)
    val handed = (0 until 30 * MINUTE step SECOND).filter { now ->
      // The second one never gets an answer.
      batches.add(now, now, inFront = false)?.also { if (it.number != 2) batches.answered(it.number) } != null
    }
    val longest = handed.zipWithNext { one, next -> next - one }.max()
    assertTrue(longest <= 4 * MINUTE + SECOND, "$longest")
    assertNotNull(batches.add(0, 31 * MINUTE, inFront = true))
    assertNull(Batches<Int>(15 * SECOND).run { add(1, 0, false); add(2, SECOND, false) })
  }
}
