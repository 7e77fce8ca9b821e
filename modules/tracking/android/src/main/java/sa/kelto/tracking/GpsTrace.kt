package sa.kelto.tracking

import org.json.JSONException
import org.json.JSONObject

/** How many positions came, counted by their accuracy in metres. */
data class FixCounts(
  val within25: Int = 0,
  val over25: Int = 0,
  val unknownAccuracy: Int = 0,
  val lastFixAt: Long? = null,
) {
  fun plus(accuracy: Double?, at: Long) = when {
    accuracy == null -> copy(unknownAccuracy = unknownAccuracy + 1, lastFixAt = at)
    accuracy <= 25 -> copy(within25 = within25 + 1, lastFixAt = at)
    else -> copy(over25 = over25 + 1, lastFixAt = at)
  }

  fun toMap(): Map<String, Any?> = mapOf(
    "fixes" to within25 + over25 + unknownAccuracy,
    "within25" to within25,
    "over25" to over25,
    "unknownAccuracy" to unknownAccuracy,
    "lastFixAt" to lastFixAt,
  )
}

/** One request to Android for positions, or its end, with the positions counted until then. */
data class RequestEvent(
  val at: Long,
  val request: Int,
  val action: String,
  val outcome: String,
  val mode: String,
  val reason: String,
  val counts: FixCounts,
) {
  fun toMap(): Map<String, Any?> = counts.toMap() + mapOf(
    "at" to at,
    "request" to request,
    "action" to action,
    "outcome" to outcome,
    "mode" to mode,
    "reason" to reason,
  )
}

/**
 * A short trace of one shift's requests to Android for positions. Each change returns a new object, so any thread may
 * read the trace.
 */
data class GpsTrace(
  /** Tells whose trace this is by a hash, which names neither the driver nor the shift. */
  val scope: String,
  val expiresAt: Long,
  val counts: FixCounts = FixCounts(),
  val events: List<RequestEvent> = emptyList(),
) {
  fun seen(accuracy: Double?, now: Moment): GpsTrace = copy(counts = counts.plus(accuracy, now.wall))

  /** `reason` is `DutyRequest.reason`, or "options_changed". */
  fun requested(parked: Boolean, reason: String, applied: Boolean, now: Moment): GpsTrace {
    val outcome = if (applied) "applied" else "failed"
    val mode = if (parked) "parked" else "fast"
    return plus(RequestEvent(now.wall, lastRequest + 1, "register", outcome, mode, reason, counts))
  }

  fun removed(now: Moment): GpsTrace =
    plus(RequestEvent(now.wall, lastRequest, "remove", "applied", "none", "unregistered", counts))

  /** Whether somebody who asks for this scope may see the trace. */
  fun isOpen(scope: String, now: Moment) = scope == this.scope && now.wall < expiresAt

  /** What JavaScript reads. */
  fun toMap(): Map<String, Any?> = counts.toMap() + ("events" to events.map { it.toMap() })

  fun toText(): String = JSONObject(toMap() + mapOf("scope" to scope, "expiresAt" to expiresAt)).toString()

  private val lastRequest get() = events.lastOrNull()?.request ?: 0

  private fun plus(event: RequestEvent) = copy(events = (events + event).takeLast(KEPT_EVENTS))

  private companion object {
    const val KEPT_EVENTS = 32
  }
}

/** The trace with which a shift's recording starts: the stored one if it is this shift's, else a new one. */
fun startGpsTrace(scope: String, expiresAt: Long, kept: GpsTrace?): GpsTrace =
  kept?.takeIf { it.scope == scope }?.copy(expiresAt = expiresAt) ?: GpsTrace(scope, expiresAt)

/** Reads a stored trace; null when there is none or the text is damaged. */
fun gpsTraceOf(text: String?): GpsTrace? = try {
  text?.let { traceOf(JSONObject(it)) }
} catch (_: JSONException) {
  null
}

private fun traceOf(json: JSONObject) = GpsTrace(
  scope = json.getString("scope"),
  expiresAt = json.getLong("expiresAt"),
  counts = countsOf(json),
  events = json.getJSONArray("events").objects().map(::eventOf),
)

private fun countsOf(json: JSONObject) = FixCounts(
  within25 = json.getInt("within25"),
  over25 = json.getInt("over25"),
  unknownAccuracy = json.getInt("unknownAccuracy"),
  lastFixAt = if (json.isNull("lastFixAt")) null else json.getLong("lastFixAt"),
)

private fun eventOf(json: JSONObject) = RequestEvent(
  at = json.getLong("at"),
  request = json.getInt("request"),
  action = json.getString("action"),
  outcome = json.getString("outcome"),
  mode = json.getString("mode"),
  reason = json.getString("reason"),
  counts = countsOf(json),
)
