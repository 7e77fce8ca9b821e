package sa.kelto.tracking

/**
 * Decides when positions go to JavaScript: at once while the app is in front, else several together.
 *
 * While the app is out of sight, JavaScript's timers run only for the ten minutes after a batch was handed over, and a
 * new ten minutes begin only once all batches are answered. On a weak network each batch waits for an upload, so a new
 * one would always come before the last was answered. Positions are then held back until JavaScript has caught up.
 *
 * For example, with a position every second and uploads of eight seconds there is always a batch without an answer from
 * 10:00:00 on. So from 10:05:00 no batch is handed over. The last answer comes at 10:05:07, and with the next position
 * all that have waited go to JavaScript, which has its ten minutes again.
 */
class Batches<Item>(private val deferMs: Long) {
  private val waiting = mutableListOf<Item>()
  /** When each batch that JavaScript hasn't answered yet was handed over. */
  private val unanswered = mutableMapOf<Int, Long>()
  private var unansweredSince: Long? = null
  private var handedAt: Long? = null
  private var count = 0

  class Batch<Item>(val number: Int, val items: List<Item>)

  /** Takes in a position and returns the batch that is to be handed over now, if any. All times are elapsed time. */
  @Synchronized
  fun add(item: Item, now: Long, inFront: Boolean): Batch<Item>? {
    waiting += item
    unanswered.values.removeAll { now - it >= LOST_MS }
    if (unanswered.isEmpty()) unansweredSince = null
    if (!inFront && (isCatchingUp(now) || isEarly(now))) return null
    count += 1
    unanswered[count] = now
    unansweredSince = unansweredSince ?: now
    handedAt = now
    return Batch(count, waiting.toList()).also { waiting.clear() }
  }

  @Synchronized
  fun answered(number: Int) {
    unanswered.remove(number)
    if (unanswered.isEmpty()) unansweredSince = null
  }

  private fun isCatchingUp(now: Long): Boolean {
    val since = unansweredSince ?: return false
    if (now - since >= OVERLAP_MS + CATCH_UP_MS) unansweredSince = now
    else if (now - since >= OVERLAP_MS) return true
    return false
  }

  private fun isEarly(now: Long) = handedAt.let { it != null && now - it < deferMs - SLACK_MS }

  private companion object {
    const val OVERLAP_MS = 5 * 60_000L
    const val CATCH_UP_MS = 4 * 60_000L
    const val LOST_MS = 10 * 60_000L

    /** A position that is a moment early shall not wait for the next one. */
    const val SLACK_MS = 1000L
  }
}
