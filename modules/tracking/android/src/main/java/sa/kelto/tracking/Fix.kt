package sa.kelto.tracking

/** A position as Android gave it; what the phone doesn't know is null. */
data class Fix(
  /** By elapsed time: satellites have a time of their own, and the phone's clock can be set. */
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
  /** For JavaScript. To be called when it is handed over: while it waited, somebody may have set the clock. */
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
