package sa.kelto.tracking

import org.junit.jupiter.api.Test

class FixTest {
  /** The positions are four seconds old when they are handed over. */
  @Test
  fun `positions read as JavaScript expects them`() {
    val now = Moment(wall = 1_790_000_000_000, elapsed = 3_600_000)
    val vague = Fix(at = now.elapsed - 4000, latitude = 24.7136, longitude = 46.6753)
    val full = vague.copy(accuracy = 4.5, altitude = 612.0, speed = 0.0, heading = 91.5, speedAccuracy = 0.3, parked = true)
    assertContract("fix", mapOf("by satellites" to full.toMap(now), "by the network" to vague.toMap(now)))
  }
}
