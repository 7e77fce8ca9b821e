package sa.kelto.tracking

/** A position as Android gave it; what the phone doesn't know is null. */
data class Fix(
  /**
   * When the phone was here, by elapsed time, since satellites have a time of their own and people can set the phone's
   * clock.
   */
  val at: Long,
  val latitude: Double,
  val longitude: Double,
  val accuracy: Double? = null,
  val altitude: Double? = null,
  val speed: Double? = null,
  val heading: Double? = null,
  val speedAccuracy: Double? = null,
  val parked: Boolean = false,
) {
  /**
   * The position as JavaScript gets it. To be called only when it is handed over, since somebody may have set the clock
   * while the position waited.
   */
  fun toMap(now: Moment): Map<String, Any?> = mapOf(
    "timestamp" to now.wall - (now.elapsed - at),
    "coords" to mapOf(
      "latitude" to latitude,
      "longitude" to longitude,
      "accuracy" to accuracy,
      "altitude" to altitude,
      "speed" to speed,
      "heading" to heading,
      "speedAccuracy" to speedAccuracy,
      "tarvoDutyParked" to parked,
    ),
  )
}
